/*
 * Pins down the order and direction of Euler turns and checks that an inverse undoes a placement.
 */
#include "engine/math/Matrix4.h"

#include <gtest/gtest.h>

namespace {

void ExpectNear(Vector3 a, Vector3 b) {
  EXPECT_LT((a - b).Length(), 1e-4f) << a.x << " " << a.y << " " << a.z;
}

TEST(Quaternion, TurnsAboutZThenXThenY) {
  ExpectNear(Quaternion::Euler({90, 0, 0}) * Vector3{0, 0, 1}, {0, -1, 0});  // looks down
  ExpectNear(Quaternion::Euler({0, 90, 0}) * Vector3{0, 0, 1}, {1, 0, 0});
  // Z takes x to y, then X takes y to z; the other way round it would end at (0, 1, 0).
  ExpectNear(Quaternion::Euler({90, 0, 90}) * Vector3{1, 0, 0}, {0, 0, 1});
  ExpectNear(Quaternion::Euler({31, 45, 10}).EulerAngles(), {31, 45, 10});
}

TEST(Matrix4, TheInverseLeadsBack) {
  auto m = Matrix4::Placement({1, 2, 3}, Quaternion::Euler({31, 45, 0}), {2, -1, 0.5f});
  ExpectNear(m.Inverse().Point(m.Point({4, 5, 6})), {4, 5, 6});
}

}  // namespace
