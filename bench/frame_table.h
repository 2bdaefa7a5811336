// Steps the running world with the scene that `build` makes, and prints what a frame costs: our own time and memory, and the
// whole frame beside a bare OpenGL ES loop that shows the same.
#pragma once

#include <functional>

void PrintFrameTable(const std::function<void()>& build);
