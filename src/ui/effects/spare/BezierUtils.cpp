/*
 * Samples curves with one or two control points by mixing between mixes. Both functions count from
 * 1 to segmentNum, so the start is left out and the end is the last point; with segmentNum at 0
 * the list is empty.
 */
#include "ui/effects/spare/BezierUtils.h"

namespace {

Vec3 PointOf(float share, Vec3 a, Vec3 b, Vec3 c) { return Mix(Mix(a, b, share), Mix(b, c, share), share); }

}  // namespace

std::vector<Vec3> BezierUtils::GetBeizerList(Vec3 startPoint, Vec3 controlPoint, Vec3 endPoint,
                                             int segmentNum) {
    std::vector<Vec3> points;
    // Four segments give the shares 0.25, 0.5, 0.75 and 1.
    for (int i = 1; i <= segmentNum; ++i)
        points.push_back(PointOf(float(i) / float(segmentNum), startPoint, controlPoint, endPoint));
    return points;
}

std::vector<Vec3> BezierUtils::GetBeizerList3(Vec3 startPoint, Vec3 controlPoint1, Vec3 controlPoint2,
                                              Vec3 endPoint, int segmentNum) {
    std::vector<Vec3> points;
    for (int i = 1; i <= segmentNum; ++i) {
        const float share = float(i) / float(segmentNum);
        // A cubic curve is the mix of two quadratic ones that share both control points.
        points.push_back(Mix(PointOf(share, startPoint, controlPoint1, controlPoint2),
                             PointOf(share, controlPoint1, controlPoint2, endPoint), share));
    }
    return points;
}
