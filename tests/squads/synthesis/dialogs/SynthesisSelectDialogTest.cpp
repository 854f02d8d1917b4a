// What the player can do for the skills of a monster.
#include "engine/widgets/Selectable.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/ResearchPageParameters.h"
#include "model/entities/Entity.h"
#include "protocol/Cards.h"
#include "protocol/Resources.h"
#include "ui/pages/DialogSystem.h"
#include "views/entities/EntityDefinitionUpgradeView.h"
#include "views/skills/SkillView.h"
#include "world/game/Cards.h"

namespace {

using Page = GuiPageIdentifier;

// Opens the research dialog on the second skill of monster "m2". The tests then follow the view
// "chosen_skill" while taps and server messages change what it shows.
class SynthesisSelectDialogTest : public StateTest {
 protected:
  SynthesisSelectDialogTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
    DialogSystem::ShowPage(
        {Page::s_dialog_synthesis_research, ResearchPageParameters{stag, stag->Skills[1]}});
    EXPECT_TRUE(Shows(Page::s_dialog_synthesis_research));
  }
  // The answer is settled before the extra 20 frames of 0.05, which give the dialog one second to
  // come to rest before it is tapped.
  bool Shows(Page dialog) {
    const bool shows = Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
    Frames(20, 0.05);
    return shows;
  }

  // Initialized before the constructor's body runs, which already passes it to the page.
  const Ref<Monster> stag =
      CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["m2"];
};

TEST_F(SynthesisSelectDialogTest, ASkillIsChosenAndResearched) {
  auto& list = The<SkillListView>("skills");
  auto& chosen = The<SkillView>("chosen_skill");
  ASSERT_EQ(list.Views().size(), 3u);
  EXPECT_EQ(chosen.Item(), stag->Skills[1]);
  // The chance is not known when the dialog opens and arrives a little later, so this has to be
  // checked before any frames pass.
  EXPECT_FALSE(chosen.ActivationChanceKnown);
  EXPECT_TRUE(Until([&] { return *chosen.ActivationChanceKnown; }));
  EXPECT_GT(chosen.ActivationNextLevelChance, chosen.ActivationChance);

  Tap("research");
  EXPECT_TRUE(Until([&] { return bool(stag->Skills[1]->Entity()->CurrentUpgrade()); }));

  // The row gets a name of its own here, since Tap finds its target by name.
  list.Views()[0].Object().name = "native";
  Tap("native");
  EXPECT_EQ(chosen.Item(), stag->Skills[0]);
  EXPECT_FALSE(chosen.CanAcquire) << "the native skill stays";
  EXPECT_FALSE(chosen.CanResearch) << "it is at its highest level";
}

TEST_F(SynthesisSelectDialogTest, ResearchThatCannotBePaidCannotBeAskedFor) {
  const auto usable = [this] { return The<Selectable>("research").CanBeUsed(); };
  EXPECT_TRUE(usable());
  // One Mana is too little for the research, so the button must go dead while the dialog stays
  // open.
  server.Push(Server::UpdatePlayerResources{.resources = {{.type = Resources::Mana, .amount = 1}}});
  EXPECT_TRUE(Until([&] { return !usable(); }));
  EXPECT_TRUE(Named("lacking").ActiveInHierarchy());
}

TEST_F(SynthesisSelectDialogTest, LeadsToTheSkillThatIsResearched) {
  Tap("research");
  EXPECT_TRUE(Until([&] { return bool(stag->Skills[1]->Entity()->CurrentUpgrade()); }));
  EXPECT_FALSE(Named("under_way").ActiveSelf()) << "it is in sight";
  // Waits until no dialog is left; otherwise Shows could be satisfied by the old dialog, which has
  // the same page identifier.
  DialogSystem::CloseAllPages();
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));

  const Ref<Monster> drake =
      CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["m1"];
  // No skill is given for the drake, so the dialog falls back to its first one.
  DialogSystem::ShowPage({Page::s_dialog_synthesis_research, ResearchPageParameters{drake, {}}});
  EXPECT_TRUE(Shows(Page::s_dialog_synthesis_research));
  EXPECT_EQ(The<SkillView>("chosen_skill").Item(), drake->Skills[0]);
  // The link crosses over to another monster: the dialog was opened for the drake, but the
  // research runs on a skill of the stag.
  Tap("under_way");
  EXPECT_EQ(The<SkillView>("chosen_skill").Item(), stag->Skills[1]);
}

TEST_F(SynthesisSelectDialogTest, FollowsWhatTheServerTells) {
  auto& chosen = The<SkillView>("chosen_skill");
  EXPECT_TRUE(chosen.CanEnhance) << "for another stag";
  // The chance must be known first, or the wait below for it to become unknown could pass without
  // the push having done anything.
  EXPECT_TRUE(Until([&] { return *chosen.ActivationChanceKnown; }));

  // What was told of the chances holds no longer.
  server.Push(Server::UpdateInventoryState{.cardsAdded = {world.Shared<Cards>().At("m2")}});
  EXPECT_TRUE(Until([&] { return !chosen.ActivationChanceKnown; }));
  EXPECT_TRUE(Until([&] { return *chosen.ActivationChanceKnown; }));

  // With "m13" gone, there is nothing left to enhance the stag with.
  server.Push(Server::UpdateInventoryState{.cardsRemoved = {"m13"}});
  EXPECT_TRUE(Until([&] { return !chosen.CanEnhance; }));
}

TEST_F(SynthesisSelectDialogTest, AllLevelsAreCompared) {
  Tap("all_levels");
  ASSERT_TRUE(Shows(Page::s_dialog_skill_reward));
  const auto& levels = The<EntityDefinitionUpgradeListView>("levels");
  EXPECT_EQ(levels.Items().size(), 5u);
  // The row marked as current must also carry the skill's own level; a mark on another row does
  // not count.
  EXPECT_TRUE(levels.FindView([&](const EntityDefinitionUpgradeView& level) {
    return level.IsCurrent && level.Level == stag->Skills[1]->Level();
  }));
  Tap("breakdown/close");
  EXPECT_TRUE(Shows(Page::s_dialog_synthesis_research));
}

}  // namespace
