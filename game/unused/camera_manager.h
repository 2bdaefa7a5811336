// The cameras of the game.
#pragma once

#include <string>

#include "engine/graphics/camera.h"

namespace Vantrel::CameraManager {
using namespace engine;

Ref<Camera> MainCamera();
Ref<Camera> UICamera();                             // the same as MainCamera, which also draws the windows
Ref<Camera> CreateCamera(const std::string& name);  // survives changes of scene
void DestroyCamera(const Ref<Camera>& camera);
void ReRenderAll();  // renders every camera once, even disabled ones

}  // namespace Vantrel::CameraManager
