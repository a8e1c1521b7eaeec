#pragma once

#include <vector>

#include "engine/objects/Geometry.h"

// The points of a bow, evenly in time and without its start, for whoever draws or follows it.
class BezierUtils {
public:
    // With one point that it bends towards, or with two.
    static std::vector<Vec3> GetBeizerList(Vec3 startPoint, Vec3 controlPoint, Vec3 endPoint, int segmentNum);
    static std::vector<Vec3> GetBeizerList3(Vec3 startPoint, Vec3 controlPoint1, Vec3 controlPoint2,
                                            Vec3 endPoint, int segmentNum);
};
