// Steps the running world with the scene that `build` makes, and prints what a frame costs: our own time and memory, and the
// whole frame beside a bare OpenGL ES loop that shows the same.
#pragma once

#include <functional>
#include <vector>

struct FrameCost {
  double own = 0, list = 0;  // seconds: all but the driver's, and of them the walk and the list
  long allocations = 0;
};
FrameCost StepWorld(double seconds);  // a frame of the running world, drawn but not yet shown

double Typical(std::vector<double> times);  // what most take when nobody else needs the processor, in milliseconds
double MemoryInMegabytes();

void PrintFrameTable(const std::function<void()>& build);
