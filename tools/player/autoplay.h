// ./play --autoplay: a newcomer plays, before somebody's eyes or without a display, and says what he has done.
#pragma once

namespace engine {
class World;
}

namespace Vantrel {

void Autoplay(engine::World& world);  // in a window until it is closed, else until he knows his second level

}  // namespace Vantrel
