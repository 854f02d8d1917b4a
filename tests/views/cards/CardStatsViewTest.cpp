/*
 * Checks that an order given twice around a lost connection reaches the server once. The same
 * buttons are pressed while the line is away and again after the login, when the first order is
 * still unanswered, and then the requests that arrived are counted. The holds on the server fix
 * this sequence, so their order matters.
 */
#include "views/cards/CardStatsView.h"

#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Monster.h"
#include "session/SessionTest.h"
#include "support/HearsAnswers.h"
#include "world/game/Cards.h"
#include "world/game/Stock.h"

namespace {

class CardStatsViewTest : public SessionTest {
 protected:
  void Open(Page dialog) {
    const Ref<Monster> stag =
        CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)["m2"];
    DialogSystem::ShowPage({dialog, CardStatBreakdownDialogParameters{stag}});
    ASSERT_TRUE(Shows(dialog));
    Frames(10, 0.05);
    // Without a login no answer can come, so the wait is left out then.
    ASSERT_TRUE(!IsLoggedIn() || Until(HearsAnswers()));  // what the points are spent on
  }
  // A button that is missing or not usable is passed over, since the second round may well find it
  // locked.
  void PressIfLet(const std::string& name) {
    Frames(10, 0.05);
    if (const auto widget = UsableWidget(name)) Tap(*widget);
    Frames(10, 0.05);
  }
  /// He orders while the line is away, and again when it is back, but not answered yet.
  template <class Request>
  int Order(Page dialog, const std::vector<const char*>& buttons) {
    const auto press = [&] {
      for (const char* button : buttons) PressIfLet(button);
    };
    Open(dialog);
    // Holding the login before the cut keeps the client out until the release, so the first
    // presses surely fall into the time without a line.
    world.game.Hold<Server::AuthRequest>();
    world.game.Cut();
    EXPECT_TRUE(Until([this] { return !IsLoggedIn(); }));
    press();
    world.game.Release();
    // Held before the login is through, so that the first order cannot be answered before the
    // second presses.
    world.game.Hold<Request>();
    EXPECT_TRUE(Until([this] { return IsLoggedIn() && world.game.IsHolding(); }));
    DialogSystem::CloseAllPages(true);
    Open(dialog);
    press();
    world.game.Release();
    EXPECT_TRUE(Until(HearsAnswers()));
    DialogSystem::CloseAllPages(true);
    int given = 0;
    while (world.game.Take<Request>()) ++given;
    return given;
  }
};

/// The login tells of the monster as it was: his order looks forgotten.
TEST_F(CardStatsViewTest, WhatIsOrderedWhileTheLineIsAwayGoesOnce) {
  // Nine points and four resets leave enough for a second order, so a count of 1 does not come
  // from running out.
  world.Shared<Cards>().Change("m2").statStatPoints = 9;
  world.Shared<Stock>().Give({{.type = Resources::CardStatsReset, .amount = 4}});
  Start();
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(
      Order<Server::SpendStatPoints>(Page::s_dialog_stat_points, {"attack_points/add", "apply"}),
      1);
  EXPECT_EQ(Order<Server::ResetStatPoints>(Page::s_dialog_reset_stat_points,
                                           {"reset/use", "question/ok"}),
            1);
}

}  // namespace
