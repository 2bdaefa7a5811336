// Steps the running world, which draws, and prints what a frame costs: our own time and memory, and the whole frame beside a
// bare OpenGL ES loop that shows the same.
#pragma once

void PrintFrameTable();
