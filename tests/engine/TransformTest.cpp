/*
 * Checks that a parent given a local rotation of four zeros leaves its child's rotation and its
 * own directions as they were, as if it had no rotation.
 */
#include "engine/objects/Transform.h"

#include "support/EngineTest.h"

namespace {

class TransformTest : public EngineTest {};

TEST_F(TransformTest, ARotationOfAllZerosTurnsNothing) {
  Transform& parent = SceneObject::New("parent").GetTransform();
  parent.SetLocalRotation({0, 0, 0, 0});
  Transform& child = SceneObject::New("child").GetTransform();
  Quaternion turned = Quaternion::Euler({0, 90, 0});
  child.SetRotation(turned);
  child.SetParent(parent);
  EXPECT_EQ(child.Rotation(), turned);
  EXPECT_EQ(parent.LocalToWorld().Direction({1, 0, 0}), Vector3(1, 0, 0));
}

}  // namespace
