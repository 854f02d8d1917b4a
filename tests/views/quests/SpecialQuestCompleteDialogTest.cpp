// The player hears that he has done what matters, and takes his reward, by touches.
#include "engine/language/CRCUtils.h"
#include "model/quests/QuestCompleteDialogParameters.h"
#include "model/quests/QuestState.h"
#include "protocol/Quests.h"
#include "session/SessionTest.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageLoader.h"
#include "views/quests/SpecialQuestCompleteDialog.h"

namespace {

class SpecialQuestCompleteDialogTest : public SessionTest {};

TEST_F(SpecialQuestCompleteDialogTest, ItsButtonCollectsTheReward) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The claim is received but gets no answer, so the dialog has to close on the tap alone.
  world.game.On<Server::RequestClaimQuest>([](auto&, const auto&) {});
  constexpr auto kQuest = Quests(CRCUtils::GenerateInt("RoofOverTheMoor"));
  // Both pages carry the same dialog component and must therefore pass the same steps.
  for (const Page page : {Page::s_dialog_special_quest_complete, Page::s_dialog_castle_level_up}) {
    // Each page gets a quest object of its own, so what the first claim leaves on it cannot reach
    // the second pass.
    const auto quest = New<Quest>(Server::Quest{.questId = kQuest, .completed = true});
    DialogSystem::ShowPage({page, QuestCompleteDialogParameters{quest}});
    ASSERT_TRUE(Until([=] { return DialogSystem::CurrentlyOpenPage() == page; }));
    SceneObject& dialog = GuiPageLoader::GetLoadedPage(page)->Object();
    EXPECT_TRUE(dialog.GetInChildren<SpecialQuestCompleteDialog>()->QuestIcon.Value());
    TapOnceThere("collect");
    EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
    EXPECT_TRUE(Until([this] {
      // The claim may arrive only after the dialog has closed; an empty result just means another
      // try.
      const auto claim = world.game.Take<Server::RequestClaimQuest>();
      return claim && claim->quest->questId == kQuest;
    })) << EnumName(page);
  }
}

}  // namespace
