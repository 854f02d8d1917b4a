// Giving for the alliance's monument, by touches.
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "enums/Resources.h"
#include "model/GivenOnceTest.h"
#include "model/bases/MonumentState.h"
#include "protocol/Monument.h"
#include "protocol/Resources.h"
#include "session/SessionTest.h"
#include "views/bases/DonateMonumentView.h"

namespace {

class MonumentDonateDialogTest : public SessionTest {};

TEST_F(MonumentDonateDialogTest, ClosesWhenTheServerHasTakenTheGiftAndNothingElseDoes) {
  Start();
  ASSERT_TRUE(EntersGame());
  // An ASSERT inside a lambda leaves the lambda alone, so the test goes on after a failed opening.
  // The frames after the wait give the page time to settle before it is touched.
  const auto open = [this] {
    DialogSystem::ShowPage({Page::s_dialog_monument_donate});
    ASSERT_TRUE(
        Until([] { return DialogSystem::CurrentlyOpenPage() == Page::s_dialog_monument_donate; }));
    Frames(10, 0.05);
  };
  open();
  EXPECT_FALSE(UsableWidget("give")) << "nothing is chosen";
  const auto& form = The<DonateMonumentView>("donate");
  // This slider is used again after the dialog has closed and reopened, so the test relies on the
  // page's objects outliving a close.
  Slider& wood = *form.Sliders.front();
  wood.value = 0.5f;
  const std::int64_t given = *form.DonateAmountResources.Find(Resources::Wood);
  // The total is copied before the tap, because the server's answer changes it in place.
  const std::int64_t before = MonumentState::Instance->Monument->ResourceTotals[Resources::Wood];
  ASSERT_GT(given, 0);
  TapOnceThere("give");
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
  EXPECT_EQ(MonumentState::Instance->Monument->ResourceTotals[Resources::Wood], before + given);

  // Meanwhile the player has gone on to another dialog.
  open();
  wood.value = 0.1f;
  // Holding the answer lets it arrive when another dialog is open. If success simply closed the
  // current page, the help dialog would vanish.
  world.game.Hold<Server::DonateToMonument>();
  TapOnceThere("give");
  DialogSystem::CloseCurrentPage();
  DialogSystem::ShowPage({Page::s_dialog_synthesis_help});
  world.game.Release();
  // Nothing is supposed to happen here, so there is no condition to wait for; 40 frames of 0.05
  // give a wrong close time to show.
  Frames(40, 0.05);
  EXPECT_TRUE(DialogSystem::PageIsOpen(Page::s_dialog_synthesis_help));
  DialogSystem::CloseCurrentPage();

  open();
  world.game.Tell(Server::AllianceMonumentUpdate());  // it is lost
  EXPECT_TRUE(Until([] { return DialogSystem::Empty(); }));
}

TEST_F(PagesTest, TheSlidersForTheMonumentEndWithWhatThePlayerHasByNow) {
  // The second round fails if the dialog keeps the limit of its first opening: the row must read
  // "250 of 250", not "100 of 100".
  for (const int owned : {100, 250}) {
    server.Push(
        Server::UpdatePlayerResources{.resources = {{.type = Resources::Wood, .amount = owned}}});
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_monument_donate});
    ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_monument_donate));
    Slider& wood = *The<DonateMonumentView>("donate").Sliders.front();
    // Passing through 0 makes the step to 1 a change even if the slider was left at its end in the
    // round before.
    wood.value = 0;
    wood.value = 1;
    const std::string all = std::to_string(owned);
    const SceneObject& row = wood.GetTransform().Parent()->Object();
    EXPECT_EQ(*row.Find("chosen")->Get<Text>()->text, all + " of " + all);
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Shows(GuiPageIdentifier::None));
  }
}

TEST_F(GivenOnceTest, AGiftForTheMonument) {
  // The whole way is repeated at each call, from opening the dialog to the press, so that the
  // fixture can run it more than once.
  const auto give = [this] {
    Open({GuiPageIdentifier::s_dialog_monument_donate});
    The<DonateMonumentView>("donate").Sliders.front()->value = 0.1f;
    PressIfLet("give");
  };
  GiveTwice<Server::DonateToMonument>(give);
  GiveAgain<Server::DonateToMonument>(give);
}

}  // namespace
