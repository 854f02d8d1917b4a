/*
 * Shows different news in the same dialog and checks that it displays just what belongs to the
 * latest. A test fills a parameter object with a type and its data, hands it to the dialog system
 * through Open, and then reads the bindings or presses a button. Since the dialog object is used
 * again, whatever the new parameters lack must be cleared.
 */
#include "heroes/news/HeroStateDialog.h"

#include "enums/InterstitialTypes.h"
#include "model/PagesTest.h"
#include "model/heroes/HeroInfo.h"
#include "model/interstitials/InterstitialsDialogParameters.h"

namespace {

using enum GuiPageIdentifier;

class HeroStateDialogTest : public PagesTest {
 protected:
  // Waits for this very news and not just for the page, because the news before has the same page
  // identifier and may still be closing.
  HeroStateDialog& Open(const GuiPageParameters& news) {
    DialogSystem::ShowPage({s_dialog_hero_states, news});
    EXPECT_TRUE(
        Until([&] { return DialogSystem::PageIsOpen(news) && !DialogSystem::IsClosing(); }));
    EXPECT_TRUE(Shows(s_dialog_hero_states));
    return The<HeroStateDialog>("news");
  }
};

TEST_F(HeroStateDialogTest, NothingOfTheNewsBeforeStays) {
  SubjugationSuccessInterstitialsDialogParameters success;
  success.type = InterstitialTypes::SubjugationSuccess;
  success.subjugationSuccessData = {
      .vassalName = "Bram", .vassalId = "7", .heroInfo = Server::HeroInfo{.heroLevel = 4}};
  HeroStateDialog& dialog = Open(success);
  EXPECT_TRUE(dialog.IsSubjugationSuccess);
  EXPECT_EQ(dialog.HeroInfo->get()->HeroLevel, 4);
  DialogSystem::CloseCurrentPage();

  PlayerInterstitialsDialogParameters lost;
  lost.type = InterstitialTypes::PlayerSubjugated;
  lost.subjugationData = {.subjugatorName = "Corvane", .subjugatorId = "5", .isPlayer = true};
  // The reference from the first Open is read again below, so both news must arrive in the same
  // dialog object.
  Open(lost);
  EXPECT_FALSE(dialog.IsSubjugationSuccess);
  EXPECT_TRUE(dialog.IsSubjugationInterstitial);
  EXPECT_EQ(*dialog.VassalName, "");
  EXPECT_FALSE(*dialog.HeroInfo);
  // There is no vassal any more, so this must lead nowhere and leave the news open.
  dialog.ViewVassalProfile();
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_hero_states);
  Press("holder");
  ASSERT_TRUE(Shows(s_dialog_player_profile));
  // The profile takes the place of the news and is not stacked on it.
  EXPECT_EQ(DialogSystem::PageCount(), 1);
  EXPECT_EQ(GuiPageLoader::GetLoadedPage(s_dialog_player_profile)
                ->Parameters()
                .As<PlayerPageParameters>()
                ->PlayerId,
            "5");
}

/// The camp stands only where somebody holds the city.
TEST_F(HeroStateDialogTest, WhoeverIsFreeIsNotLedToACamp) {
  PlayerInterstitialsDialogParameters news;
  news.type = InterstitialTypes::AllianceSubjugated;
  for (const bool isHeld : {true, false}) {
    // In the second round nothing is set, so PushMe has to begin from a player without a holder
    // and not from the one pushed before.
    PushMe([=](Server::Player& me) {
      if (isHeld) me.subjugator = Server::Subjugator{.subjugatorId = "5", .isPlayer = true};
    });
    Open(news);
    EXPECT_EQ(Named("buttons/camp").ActiveInHierarchy(), isHeld);
    // Both rounds show the same parameters, and a dialog left open would satisfy the wait in Open
    // at once.
    DialogSystem::CloseAllPages();
    ASSERT_TRUE(Shows(None));
  }
}

}  // namespace
