#pragma once

#include "game/level/scene/map_view.h"  // where it moved to; goes with this folder
