// The cameras of the game. The hotel and the windows over it share one world, and one camera.
#pragma once

#include <string>

#include "engine/graphics/camera.h"

namespace Vantrel::CameraManager {
using namespace engine;

Ref<Camera> MainCamera();
Ref<Camera> UICamera();
Ref<Camera> CreateCamera(const std::string& name);  // stays through all changes of scene
void DestroyCamera(const Ref<Camera>& camera);
void ReRenderAll();  // also those that are switched off, once

}  // namespace Vantrel::CameraManager
