#include <map>

#include "SessionTest.h"
#include "client/Pages.h"
#include "engine/values/TypeName.h"
#include "net/NetworkReachabilityDetector.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/widgets/UIOrderCanvasWorldSpace.h"

namespace {

class SessionEndsTest : public SessionTest {
 protected:
  using Alive = std::map<std::string, int>;

  /// Whether a short cut is told depends on the machine's speed.
  bool Warns() {
    return Search("connection_status", SceneObject::Inactive::Skipped)->Find("panel")->ActiveSelf();
  }

  /// Every component by its type, and who listens or points to it.
  Alive WhatIsAlive() {
    Frames(100, 0.05);
    // Whoever waits for an answer listens, too.
    EXPECT_TRUE(Until([&] {
      const auto isDone = [](const ServerConnection& connection) {
        return connection.SendQueueSize() == 0 && connection.GetClient().NoofPendingAcks() == 0;
      };
      return !Warns() && isDone(*GameServer4X::Connection()) && isDone(*ChatState::Connection());
    }));
    Alive alive;
    for (const Handle<Component>& component :
         Scenes::FindAll<Component>(SceneObject::Inactive::Included)) {
      // What waits in the city's buildings comes and goes with time.
      if (component->Object().GetInParents<UIOrderCanvasWorldSpace>()) continue;
      const std::string type = TypeName(typeid(*component));
      ++alive[type];
      // What hides now may not have shown since its page was loaded, or it may.
      if (component->ActiveAndEnabled()) {
        alive["listeners of " + type] += int(component->LifeOf()->holders);
      }
    }
    alive["scenes"] = int(Scenes::All().size());
    alive["players"] = int(PlayerState::Players.size());
    alive["waiting messages"] = GameServer4X::Connection()->SendQueueSize();
    return alive;
  }

  /// What there was not before, or what is missing.
  static std::vector<std::string> Compare(const Alive& before, Alive after) {
    std::vector<std::string> differences;
    for (const auto& [what, count] : before) after[what] -= count;
    for (const auto& [what, more] : after) {
      if (more != 0) differences.push_back(what + " " + std::to_string(more));
    }
    return differences;
  }

  void LeaveFor(bool asGuest) {
    Account().ClearTokens({.resetCredentials = true});
    GameSequence::Instance->ManualDisconnect(asGuest);
  }
  /// The same goes for whoever chooses another environment.
  void ChangeWorld() {
    GameServer4X::LastUsedServerURL = "";
    ServerURL::RebootAuthentication();
  }
};

TEST_F(SessionEndsTest, EveryEndLeadsBackIntoTheGameAndLeavesNothingBehind) {
  Start();
  ASSERT_TRUE(EntersGame());
  struct End {
    std::string name;
    std::function<void()> act;
  };
  std::vector<End> ends{{"a cut", [&] { world.game.Cut(); }},
                        {"a cut, and the server has forgotten the session",
                         [&] {
                           world.keepsSessions = false;
                           world.game.Cut();
                         }},
                        {"an hour in the background", [&] { BeAwayFor(TimeSpan::FromHours(1)); }},
                        {"logging out", [&] { LeaveFor(false); }},
                        {"a new game as a guest", [&] { LeaveFor(true); }},
                        {"another world", [&] { ChangeWorld(); }}};
  for (int code = 4000; code <= 4014; ++code) {
    if (code == 4003) continue;  // leads to the login page
    ends.push_back({"code " + std::to_string(code), [&, code] {
                      Hit(Key::Other);  // whoever plays comes back by himself
                      world.game.Close(code);
                    }});
  }
  // The warning has been shown before, so that no end is the first to load what it needs.
  EXPECT_TRUE(Until([&] {
    NetworkReachabilityDetector::NetworkUnreachableTime = 5;  // until the device looks again
    return Warns();
  }));
  NetworkReachabilityDetector::NetworkUnreachableTime = 0;
  OverlaySystem::SuppressPages({Page::s_overlay_city});  // attacks come and go with time
  const auto settles = [&] {
    Frames(60, 0.05);
    const bool isQuiet = Until([&] { return !Warns(); }) && EntersChat();
    Frames(20, 0.05);  // what was said last shows
    return isQuiet;
  };
  ASSERT_TRUE(settles());
  for (int round = 0; round < 2; ++round) {
    for (const End& end : ends) {
      const Alive before = WhatIsAlive();
      const int logins = GameServer4X::Connection()->GetClient().Openings();
      end.act();
      ASSERT_TRUE(Until([&] {
        return GameServer4X::Connection()->GetClient().Openings() > logins;
      })) << end.name;
      ASSERT_TRUE(EntersGame()) << end.name;
      world.keepsSessions = true;
      ASSERT_TRUE(settles()) << end.name;
      if (round == 0) continue;  // that may have loaded what stays
      EXPECT_THAT(Compare(before, WhatIsAlive()), testing::IsEmpty()) << end.name;
    }
  }
}

// What the player was about to do is still there, and the line is not cut.
TEST_F(SessionEndsTest, BehindAnotherWindowTheGameGoesOn) {
  Start();
  ASSERT_TRUE(EntersGame());
  const auto comeBack = [this] {
    MenuSystem::MoveToPage({Page::s_menu_card_inventory_page}, {.replaceCurrent = true});
    ASSERT_TRUE(Reaches(Page::s_menu_card_inventory_page));
    Scenes::SetPaused(false);
    Frames(10, 0.05);
    EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_card_inventory_page);
    EXPECT_TRUE(IsLoggedIn());
  };
  Scenes::SetPaused(true);
  const double since = Clock::Time();
  ASSERT_TRUE(Until([=] { return Clock::Time() - since > 60; }));
  comeBack();
  // Nor is a line that has healed meanwhile.
  world.game.Cut();
  ASSERT_TRUE(Until([] { return GameServer4X::Connection()->Reconnecting(); }));
  Scenes::SetPaused(true);
  ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
  comeBack();
}

// What was meant for one player must not be done as another.
TEST_F(SessionEndsTest, TheNextPlayerSendsNothingOfTheLast) {
  Start();
  ASSERT_TRUE(EntersGame());
  std::vector<int> statuses;
  world.game.Cut();
  Frames(2, 0);
  GameServer4X::Send(Server::LogoutRequest(),
                     {kNoOwner, [&](int, int status) { statuses.push_back(status); }});
  GameSequence::Instance->ManualDisconnect();  // while the connection is to be renewed
  EXPECT_TRUE(Until([&] { return !statuses.empty(); }));
  EXPECT_THAT(statuses, testing::ElementsAre(-1));
  EXPECT_TRUE(EntersGame());
  Frames(10, 0.05);
  EXPECT_FALSE(world.game.Take<Server::LogoutRequest>());
  // Nor does he go on with what the server knows of the last.
  for (int login = 0; login < 2; ++login) {
    const auto request = world.game.Take<Server::RequestInitialData>();
    ASSERT_TRUE(request);
    EXPECT_FALSE(request->reconnect);
  }
}

// Which the states do one after the other, with all that the player has open.
TEST_F(SessionEndsTest, NoPageLooksAtWhatIsBeingForgotten) {
  Start();
  ASSERT_TRUE(EntersGame());
  const std::vector<std::string> cases[] = {
      {"s_overlay_map_tile_info"}, {"s_dialog_monster_details", "s_dialog_bundle_details"}};
  for (const std::vector<std::string>& pages : cases) {
    for (const std::string& page : pages) {
      Pages::Open(page);
      ASSERT_TRUE(Until([] { return !GuiPageLoader::IsLoading(); }));
      Frames(10, 0.05);
    }
    logged.clear();
    world.game.Close(4005);
    ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
    ASSERT_TRUE(EntersGame());
    for (const std::string& line : logged) {
      EXPECT_EQ(line.find("MissingReference"), line.npos) << pages.back() << ": " << line;
    }
  }
}

TEST_F(SessionEndsTest, OneFailingListenerKeepsNobodyFromForgetting) {
  Start();
  ASSERT_TRUE(EntersGame());
  SessionEvents::_onShutdown += {kNoOwner, [] { throw std::runtime_error("broken"); }};
  bool isLastTold = false;
  SessionEvents::_onShutdown += {kNoOwner, [&] { isLastTold = true; }};
  world.game.Close(4005);
  EXPECT_TRUE(Until([&] { return isLastTold; }));
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_loading_page);
  EXPECT_TRUE(LoadingPage::HasError());
  EXPECT_TRUE(EntersGame());
}

}  // namespace
