/*
 * Checks a single SkillView outside of any dialog: that it gets its activation chances once its
 * object is active, and what it writes for native skills and for places without a skill.
 */
#include "views/skills/SkillView.h"

#include "definitions/EffectDefinitions.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"

namespace {

using SkillViewTest = StateTest;

TEST_F(SkillViewTest, AsksForItsChancesOnceItIsSeen) {
  using Group = CardInventoryState::Group;
  SceneObject& object = SceneObject::New("skill");
  auto& view = object.Add<SkillView>();
  object.SetActive(false);
  view.SetItem(CardInventoryState::Instance->GetMonsters(Group::Real)["m1"]->Skills[0]);
  // The item is set and refreshed while the object is inactive, so switching it on afterwards has
  // to be enough to bring the chances.
  view.Refresh();
  object.SetActive(true);
  EXPECT_TRUE(Until([&] { return *view.ActivationChanceKnown; }));
}

TEST_F(SkillViewTest, APlaceThatIsNotOpenTellsWhenItOpens) {
  using Group = CardInventoryState::Group;
  auto& view = SceneObject::New("skill").Add<SkillView>();
  const Ref<Monster> hare = CardInventoryState::Instance->GetMonsters(Group::Real)["m12"];
  view.SetItem(hare->Skills[1]);
  EXPECT_EQ(*view.Kind, "Opens at level 3 of Pounce");
  EXPECT_EQ(*view.AcquireObstacle, *view.Kind);
  const Ref<Monster> stag = CardInventoryState::Instance->GetMonsters(Group::Real)["m2"];
  // The same view goes from a closed place to an open one and then to a real skill, so each
  // SetItem has to replace what the last one showed.
  view.SetItem(stag->Skills[2]);
  EXPECT_TRUE(view.Effects->empty()) << "an open place is no skill yet";
  view.SetItem(hare->Skills[0]);
  EXPECT_EQ(*view.Kind, "Strike (native)");
}

}  // namespace
