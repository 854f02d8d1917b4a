#pragma once

#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "model/PagesTest.h"
#include "support/HearsAnswers.h"
#include "world/game/Stock.h"

/// On a slow line the player gives an order, leaves before the answer, comes back, and gives it
/// again as far as he is let.
///
///   GiveTwice<Server::DonateToMonument>([this] {
///     Open({s_dialog_monument_donate});
///     PressIfLet("give");
///   });
class GivenOnceTest : public PagesTest {
 protected:
  /// Opens what it takes, and presses the buttons as the player does.
  using Order = std::function<void()>;

  GivenOnceTest() { Get(Resources::Gold, 9000); }

  static Resources Item(const char* name) { return Resources(CRCUtils::GenerateInt(name)); }
  void Get(Resources type, int amount, int level = 0) {
    Stock& stock = world.Shared<Stock>();
    stock.Give({{.type = type, .amount = amount, .level = level}});
    server.Push(stock.Changes());
  }
  void Open(const GuiPageData& dialog) {
    DialogSystem::ShowPage(dialog);
    ASSERT_TRUE(Shows(dialog.identifier));
  }
  void PressIfLet(const std::string& name) {
    EXPECT_TRUE(Until([] { return !GuiPageLoader::IsLoading(); }));
    Frames(10, 0.05);  // dialogs grow into their place
    if (Usable(name)) Press(name);
  }

  /// The server hears it once, and `another`, which isn't the same, as well. `Unanswered` may also
  /// be what follows from the order's answer.
  template <class Request, class Unanswered = Request>
  void GiveTwice(const Order& give, const Order& another = {}) {
    world.game.Hold<Unanswered>();
    give();
    EXPECT_TRUE(Until([this] { return world.game.IsHolding(); }));
    for (const Order& order : {give, another}) {
      Leave();
      if (order) order();
    }
    Leave();
    world.game.Release();
    EXPECT_EQ(Given<Request>(), another ? 2 : 1);
  }
  /// Once it is answered, he may mean it a second time.
  template <class Request>
  void GiveAgain(const Order& give) {
    Frames(20, 0.05);
    Leave();  // what the first has brought shows
    give();
    Leave();
    EXPECT_EQ(Given<Request>(), 1);
  }

  template <class Request>
  int Given() {
    EXPECT_TRUE(Until(HearsAnswers()));
    int given = 0;
    while (world.game.Take<Request>()) ++given;
    return given;
  }

 private:
  void Leave() {
    DialogSystem::CloseAllPages(true);
    OpenPage(GuiPageIdentifier::s_menu_city_map);
  }
};
