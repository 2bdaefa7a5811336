// Values that run from key to key. Every curve between two keys is a cubic, so one kind of segment holds them all.
#pragma once

#include <cmath>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

// How a value goes to the next key, u from 0 to 1: linear u, step 0, in u², out 1 - (1 - u)², inout u²(3 - 2u), back beyond
// the key and back to it, smooth through the neighbouring keys without a corner.
enum class Bend { Linear, Step, In, Out, InOut, Back, Smooth };
bool ReadBend(std::string_view name, Bend& bend);  // "linear", "inout" ...

struct CurveKey {
  float time, value;
  Bend bend = Bend::Out;
};

struct Segment {
  float start, inverse;  // 1 / its length
  float a, b, c, d;
  float At(float time) const {
    float u = (time - start) * inverse;
    return a + u * (b + u * (c + u * d));
  }
};

// Whether there are keys, one after the other and none beyond the end.
bool InOrder(std::span<const CurveKey> keys, float length);

// Appends the segments of one value; keys of the same times always give the same number. In a loop the last key runs on to
// the first one.
void AddSegments(std::span<const CurveKey> keys, float length, bool loop, std::vector<Segment>& segments);

// Which of them holds at a time. `likely` is where to look first.
inline int SegmentAt(const Segment* segments, int count, float time, int likely) {
  int i = likely < 0 ? 0 : likely < count ? likely : count - 1;
  while (i > 0 && segments[i].start > time) --i;
  while (i + 1 < count && segments[i + 1].start <= time) ++i;
  return i;
}

// Whether a clip that has gone on from one time to another has reached a moment of it: an event, which may lie at its very
// beginning, or its end.
inline bool Reaches(double from, double to, float moment, float length, bool loop) {
  if (from == 0 && to > 0 && moment == 0) return true;
  if (!loop) return from < moment && to >= moment;
  return std::floor((to - moment) / length) > std::floor((from - moment) / length);
}

}  // namespace engine
