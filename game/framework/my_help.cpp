#include "game/framework/my_help.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/base/text.h"

namespace Vantrel::myHelp {

constexpr float kPi = std::numbers::pi_v<float>, kDegrees = 180 / kPi;

float GetAngle(Vec3 start, Vec3 end) {
  float x = end.x - start.x, z = end.z - start.z;
  if (x == 0) return z >= 0 ? 0 : 180;
  return (std::atan(z / x) + (x < 0 ? kPi : 0)) * kDegrees;
}

float GetAngleY(Vec3 a, Vec3 b) {
  if (a.z == b.z) return 90;
  float angle = std::atan((b.x - a.x) / (b.z - a.z)) * kDegrees;
  if (a.z > b.z) return angle + 180;
  return a.x < b.x ? angle : angle + 360;
}

float angleAB(Vec3 a, Vec3 b) {
  float x = b.x - a.x, y = b.y - a.y, z = b.z - a.z;
  float angle = std::acos(z / std::sqrt(x * x + y * y + z * z));
  return b.x < a.x ? 2 * kPi - angle : angle;
}

std::string SplitString(std::string_view text, std::size_t index) {
  for (std::size_t end; index > 0; --index, text = text.substr(end + 1))
    if ((end = text.find('_')) == text.npos) throw std::out_of_range("the text has fewer parts");
  return std::string(text.substr(0, text.find('_')));
}

std::string TimeSpanToString(std::int64_t seconds) {
  std::int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
  return Cat(hours < 10 ? "0" : "", hours, minutes < 10 ? ":0" : ":", minutes);
}

}  // namespace Vantrel::myHelp
