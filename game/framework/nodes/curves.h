// Ways that things fly.
#pragma once

#include <vector>

#include "engine/base/math.h"

namespace Vantrel {
using namespace engine;

namespace BezierUtils {
Vec3 CalculateCubicBezierPoint3(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
Vec3 CalculateCubicBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2);  // of one control point
std::vector<Vec3> GetBeizerList3(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, int segments);  // without the start
std::vector<Vec3> GetBeizerList(Vec3 start, Vec3 control, Vec3 end, int segments);
}  // namespace BezierUtils

}  // namespace Vantrel
