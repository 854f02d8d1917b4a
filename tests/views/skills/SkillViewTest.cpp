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
  view.Refresh();
  object.SetActive(true);
  EXPECT_TRUE(Until([&] { return *view.ActivationChanceKnown; }));
}

}  // namespace
