/*
 * Follows a skill bookmark from its opening to the info dialog in the loaded GUI scene, and reads
 * there what the view shows.
 */
#include "views/skills/SkillInfoPage.h"

#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/Entity.h"
#include "model/map/BookmarkDataType.h"
#include "ui/pages/DialogSystem.h"
#include "views/skills/SkillView.h"

namespace {

using SkillInfoPageTest = StateTest;

TEST_F(SkillInfoPageTest, ABookmarkShowsItsSkill) {
  EXPECT_EQ(Load("s_gui"), "");
  using Group = CardInventoryState::Group;
  const Ref<Monster> drake = CardInventoryState::Instance->GetMonsters(Group::Real)["m1"];
  // The bookmark gets just the entity type, not the drake's own skill. The page therefore has no
  // owner to go by, and offers neither research nor an activation chance.
  BookmarkDataTypeSkill(drake->Skills[0]->Entity()->Type).ViewBookmark();
  ASSERT_TRUE(Until(
      [] { return DialogSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_dialog_skill_info; }));
  auto& shown = The<SkillView>("skill_detail");
  EXPECT_EQ(*shown.Labels[LabelTypes::Name], "Ember breath");
  EXPECT_FALSE(shown.CanResearch) << "it is nobody's";
  EXPECT_FALSE(shown.ActivationChanceKnown);
}

}  // namespace
