#include "engine/animation/curve.h"

namespace engine {

bool ReadInterpolation(std::string_view name, Interpolation& interpolation) {
  // In the order of the enum.
  static constexpr std::string_view kNames[] = {"linear", "step", "in", "out", "inout", "back", "smooth"};
  for (std::size_t i = 0; i < std::size(kNames); ++i)
    if (name == kNames[i]) {
      interpolation = static_cast<Interpolation>(i);
      return true;
    }
  return false;
}

bool InOrder(std::span<const CurveKey> keys, float length) {
  if (keys.empty() || keys.front().time < 0 || keys.back().time > length) return false;
  for (std::size_t i = 1; i < keys.size(); ++i)
    if (keys[i].time <= keys[i - 1].time) return false;
  return true;
}

// The tangents of a Catmull-Rom spline: at each key, the slope between its two neighbours.
static float Tangent(std::span<const CurveKey> keys, std::size_t i, float loopLength) {
  const std::size_t last = keys.size() - 1;
  if (i > 0 && i < last) return (keys[i + 1].value - keys[i - 1].value) / (keys[i + 1].time - keys[i - 1].time);
  if (loopLength == 0) return 0;  // the curve starts and ends flat
  // The first and the last key of a loop are the same point, so they share the slope between the second and the last but one.
  return (keys[1].value - keys[last - 1].value) / (keys[1].time + loopLength - keys[last - 1].time);
}

void AddSegments(std::span<const CurveKey> givenKeys, std::vector<Segment>& segments, float loopLength) {
  auto addConstant = [&](const CurveKey& key, float start) { segments.push_back({start, 0, key.value, 0, 0, 0}); };
  if (givenKeys[0].time > 0) addConstant(givenKeys[0], 0);
  if (givenKeys.size() == 1) return addConstant(givenKeys[0], givenKeys[0].time);

  std::vector<CurveKey> keys(givenKeys.begin(), givenKeys.end());
  const bool returnsToFirstKey = keys.back().time < loopLength;
  if (returnsToFirstKey) keys.push_back({loopLength, keys[0].value});

  for (std::size_t i = 0; i + 1 < keys.size(); ++i) {
    const CurveKey &from = keys[i], &to = keys[i + 1];
    const float seconds = to.time - from.time, delta = to.value - from.value;
    auto add = [&](float b, float c, float d) { segments.push_back({from.time, 1 / seconds, from.value, b, c, d}); };
    switch (from.interpolation) {
      case Interpolation::Linear: add(delta, 0, 0); break;
      case Interpolation::Step: add(0, 0, 0); break;
      case Interpolation::In: add(0, delta, 0); break;
      case Interpolation::Out: add(2 * delta, -delta, 0); break;
      case Interpolation::InOut: add(0, 3 * delta, -2 * delta); break;
      // Back is the polynomial 1 + 2.7 (u - 1)³ + 1.7 (u - 1)², multiplied out.
      case Interpolation::Back: add(4.7f * delta, -6.4f * delta, 2.7f * delta); break;
      case Interpolation::Smooth: {  // a cubic Hermite curve
        const float start = Tangent(keys, i, loopLength) * seconds, end = Tangent(keys, i + 1, loopLength) * seconds;
        add(start, 3 * delta - 2 * start - end, start + end - 2 * delta);
        break;
      }
    }
  }
  if (!returnsToFirstKey) addConstant(keys.back(), keys.back().time);  // keeps the last value
}

}  // namespace engine
