/*
 * Plays a figure of two parts and checks the mesh it shows, the time it has reached and the events
 * it reports. The skeleton comes from a JSON file with a looping "idle" and a "hit" that is played
 * by hand. Time moves in two ways: directly by Advance or Skip, and with the frames, where
 * timeScale 0 holds the figure still. Most checks follow one corner of the head, whose place
 * depends on the body's movement as well as its own.
 */
#include "engine/animation/SkeletalAnimation.h"

#include <gmock/gmock.h>

#include "engine/content/Assets.h"
#include "engine/objects/SceneObject.h"
#include "engine/world/MeshRenderer.h"
#include "support/EngineTest.h"

namespace {

/// A body of 20 x 10 with a head at its upper right end.
class SkeletalAnimationTest : public EngineTest {
 protected:
  // The head stands before its parent in the list, so parents need not come first. "idle" gives no
  // length and lasts until its last key, at 2, while "hit" states its length. The events of "hit"
  // are not in order of time.
  SkeletalAnimationTest() {
    WriteContent("pictures/wolf.svg",
                 R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"></svg>)");
    WriteContent("skeletons/wolf.json", R"({ "picture": "wolf",
      "parts": [
        {"name": "head", "parent": "body", "area": [0, 10, 10, 10], "pivot": [0, 10],
         "position": [20, 10]},
        {"name": "body", "area": [0, 0, 20, 10]}],
      "animations": {
        "idle": {"parts": {"body": {"y": [[0, 0], [2, 20]]}},
                 "events": [{"at": 0.5, "name": "SFX:breath"}]},
        "hit": {"length": 1, "parts": {"body": {"rotation": [[0, 0], [1, 90]]},
                                       "head": {"scaleX": [[0, 1], [1, 2]], "opacity": [[0, 0.5]]}},
                "events": [{"at": 1, "name": "SFX:howl"}, {"at": 0, "name": "SFX:hit"}]}}})");
    wolf = &SceneObject::New("wolf").Add<SkeletalAnimation>();
    wolf->animation = "idle";
    wolf->skeleton = Assets::Find<Skeleton>("wolf");
  }
  const Mesh& Shown() const { return *wolf->Object().Get<MeshRenderer>()->mesh; }
  /// The corner of the head that is farthest from its joint.
  Vector3 Nose() const { return Shown().vertices.at(2); }
  // The file's units are hundredths in the mesh, and this takes tenths. The head's joint at 20, 10
  // and its size of 10 x 10 put the corner at 30, 20, which is written {3, 2, 0}.
  void ExpectNose(Vector3 at) const { EXPECT_LT((Nose() * 10 - at).Length(), 0.001f) << Nose().x; }

  SkeletalAnimation* wolf;
};

TEST_F(SkeletalAnimationTest, PartsMoveWithTheirParents) {
  ExpectNose({3, 2, 0});
  EXPECT_EQ(wolf->Object().Get<MeshRenderer>()->WorldBounds().Size().y, 0.2f);
  wolf->loops = false;
  wolf->Play("hit");
  // The mesh keeps the order of the list with four corners to a part: the head has 0 to 3, the
  // body starts at 4.
  EXPECT_EQ(Shown().colours.at(0).a, 0.5f);
  EXPECT_EQ(Shown().colours.at(4).a, 1);
  wolf->Advance(5);
  // The step goes past the end, so the last keys count. Scaled to double width, the corner is 20,
  // 10 from the joint. The body's quarter turn takes the joint from 20, 10 to -10, 20 and the
  // corner's offset to -10, 20 as well, in sum -20, 40.
  ExpectNose({-2, 4, 0});
  SceneObject& copy = SceneObject::Clone(wolf->Object());
  EXPECT_NE(copy.Get<MeshRenderer>()->mesh, wolf->Object().Get<MeshRenderer>()->mesh);
  EXPECT_TRUE(copy.Get<MeshRenderer>()->sharedMaterial->texture);
}

// A replay plays an animation once by hand and then gives the figure back to its idle loop.
TEST_F(SkeletalAnimationTest, ItIsSteppedFrozenAndGivenBack) {
  EXPECT_TRUE(wolf->HasAnimation("hit"));
  EXPECT_FALSE(wolf->HasAnimation("special"));
  std::string heard;
  wolf->Happened += {kNoOwner, [&](const std::string& name) { heard += name; }};
  // A step backwards leaves the time at 0 and reports nothing, not even the event at 0. Only the
  // second round is heard, so "SFX:hit" appears once.
  for (float entered : {-1.f, 0.25f}) {
    wolf->loops = false;
    wolf->Play("hit");
    wolf->timeScale = 1;
    wolf->Advance(entered);
    wolf->timeScale = 0;
    Frames(3);
    EXPECT_EQ(wolf->Time(), std::max(entered, 0.f));
  }
  EXPECT_EQ(heard, "SFX:hit");
  // From 0.25 in steps of 0.5, the time runs on past the length of 1, but the event at 1 is
  // reported once.
  for (float now : {0.75f, 1.25f, 1.75f}) {
    wolf->timeScale = 1;
    wolf->Advance(0.5f);
    wolf->timeScale = 0;
    Frames(3);
    EXPECT_EQ(wolf->Time(), now) << "it stays after its end";
  }
  EXPECT_EQ(wolf->Length(), 1);
  EXPECT_EQ(heard, "SFX:hitSFX:howl");

  wolf->animation = "idle";
  wolf->loops = true;
  wolf->timeScale = 2;
  wolf->Reset();
  ExpectNose({3, 2, 0});
  // At double speed this reaches 1, where the body has risen by 10. The next frame adds 1.5, and
  // 2.5 wraps round to 0.5 with a rise of 5. "SFX:breath" at 0.5 is passed in the first frame and
  // met exactly in the second, and both count.
  Frames(1, 0.5);
  ExpectNose({3, 3, 0});
  Frames(1, 0.75);
  ExpectNose({3, 2.5f, 0});
  EXPECT_EQ(heard, "SFX:hitSFX:howlSFX:breathSFX:breath");
}

TEST_F(SkeletalAnimationTest, WhatIsPassedOverIsNotHeard) {
  std::string heard;
  wolf->Happened += {kNoOwner, [&](const std::string& name) { heard += name; }};
  wolf->loops = false;
  wolf->Play("hit");
  wolf->Skip(0);  // nothing is passed over
  wolf->Advance(0.1f);
  EXPECT_EQ(heard, "SFX:hit");
  wolf->Reset();
  // The event at 0 is passed over in silence this time, and the one at 1 is still ahead for the
  // Advance below.
  wolf->Skip(0.5f);
  EXPECT_EQ(wolf->Time(), 0.5f);
  EXPECT_EQ(heard, "SFX:hit");
  wolf->Advance(0.5f);
  EXPECT_EQ(heard, "SFX:hitSFX:howl");
}

TEST_F(SkeletalAnimationTest, MistakesInFilesAreNamed) {
  std::pair<const char*, const char*> cases[] = {
      {R"({"parts": []})", "picture"},
      {R"({"picture": "wolf", "parts": [{"name": "a", "parent": "b"}]})", "no such part"},
      {R"({"picture": "wolf", "parts": [{"name": "a", "parent": "b"}, {"name": "b", "parent": "a"}]})",
       "below itself"},
  };
  for (const auto& [text, mistake] : cases) {
    WriteContent("skeletons/bad.json", text);
    try {
      Assets::Find<Skeleton>("bad");
      ADD_FAILURE() << text;
    } catch (const ContentError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(mistake));
    }
  }
}

}  // namespace
