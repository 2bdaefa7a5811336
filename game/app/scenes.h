// What happens when the player enters and leaves each of the game's scenes.
#pragma once

namespace Vantrel {

class SceneFsm;
void AddScenes(SceneFsm& scenes);

}  // namespace Vantrel
