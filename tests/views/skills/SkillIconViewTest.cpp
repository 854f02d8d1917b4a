// Skills as badges on cards.
#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/LabelTypes.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "views/skills/SkillIconView.h"

namespace {

class SkillIconViewTest : public StateTest {
 protected:
  /// The first of the player's monsters that has so many skills.
  static Ref<Monster> WithSkills(std::size_t count) {
    using Group = CardInventoryState::Group;
    for (const auto& [id, monster] : CardInventoryState::Instance->GetMonsters(Group::Real)) {
      // The first match is enough. With no match the caller gets an empty Ref, which it has to
      // check before it reads the skills.
      if (monster->Skills.size() == count) return monster;
    }
    return {};
  }
};

TEST_F(SkillIconViewTest, ShowsTheSkillsOfACardByTheirSlots) {
  // The list builds its badges from the template that ViewPrefab names, and it hands its own
  // IsOnCard on to them, which is checked below.
  WriteContent("scenes/icons.json", R"({"objects": [
    {"name": "canvas", "rect": {}, "components": {"Canvas": {}}, "children": [
      {"name": "icons", "rect": {"width": 200, "height": 44}, "components": {
        "SkillIconListView": {"ViewPrefab": {"template": "skill_icon"}, "IsOnCard": true}}}]}]})");
  ASSERT_EQ(Load("icons"), "");
  const Ref<Monster> monster = WithSkills(3);
  ASSERT_TRUE(monster);
  auto& icons = The<SkillIconListView>("icons");
  icons.SetItems(monster->Skills);
  ASSERT_EQ(icons.Views().size(), 3u);
  // The place in the list is the slot: the first badge is the default skill, and the second one
  // has slot 1.
  EXPECT_TRUE(icons.Views()[0].IsDefaultSkill);
  EXPECT_EQ(icons.Views()[1].ActiveSlot, 1);
  EXPECT_TRUE(icons.Views()[1].IsOnCard);
  EXPECT_EQ(icons.Views()[0].CurrentLevel, monster->Skills[0]->Level());

  // What an acquire synthesis would put there.
  monster->Skills[1]->IsSynthesisReady = true;
  // The second skill has to be marked ready before this call. Its badge then takes the name of the
  // skill that is offered, here that of the first, while the first badge stays as it was.
  icons.SetSynthesisAcquireSkill(monster->Skills[0]);
  EXPECT_FALSE(icons.Views()[0].SynthesisToUpdate);
  EXPECT_TRUE(icons.Views()[1].SynthesisToUpdate);
  EXPECT_EQ(*icons.Views()[1].Labels[LabelTypes::Name], *icons.Views()[0].Labels[LabelTypes::Name]);
  // An empty skill takes the offer back, although the second skill is still marked as ready.
  icons.SetSynthesisAcquireSkill({});
  EXPECT_FALSE(icons.Views()[1].SynthesisToUpdate);

  EXPECT_NE(*icons.Views()[0].Labels[LabelTypes::Description], "");
  // A skill whose type is made from the text "SkillSlot" shows no level, even though it is built
  // with numbers like those of the skill after it.
  icons.Views()[0].SetItem(
      New<BattleSkill>(Entities(CRCUtils::GenerateInt("SkillSlot")), 1, 1, 0, true));
  EXPECT_FALSE(icons.Views()[0].HasLevel);
  // This badge had a description at the start, so the empty label shows that no old text stays
  // behind when a badge gets another item.
  icons.Views()[0].SetItem(New<BattleSkill>(Entities::DebrisTower, 1, 1, 0, true));  // has no texts
  EXPECT_EQ(*icons.Views()[0].Labels[LabelTypes::Description], "");
}

}  // namespace
