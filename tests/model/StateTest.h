#pragma once

#include <gmock/gmock.h>

#include "core/TimeUtils.h"
#include "engine/widgets/Selectable.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "support/GameTest.h"

/// For the states of features: the server's clock stands still unless the test moves it.
class StateTest : public GameTest {
 protected:
  StateTest() { DateTime::SetUtcNow(DateTime::UtcNow()); }

  /// By the server's clock, as messages count.
  static std::int64_t In(double seconds) {
    return ServerTime::CurrentTimeMS() + std::int64_t(seconds * 1000);
  }
  /// The device sleeps for so long, or its clock is set.
  static void Skip(double seconds) {
    DateTime::SetUtcNow(DateTime::UtcNow() + TimeSpan::FromSeconds(seconds));
  }

  /// Of several buttons with that name, the one that the player can use.
  /// "page/send" stands somewhere in the page.
  static Handle<Selectable> Usable(const std::string& path) {
    const std::size_t slash = path.rfind('/') + 1;  // 0 where there is none
    const auto isMeant = [&](const Handle<Selectable>& one) {
      if (one->Name() != path.substr(slash) || !one->CanBeUsed()) return false;
      if (slash == 0) return true;
      const std::string above = path.substr(0, slash - 1);
      Handle<Transform> at = one->GetTransform().Parent();
      while (at && at->Object().name != above) at = at->Parent();
      return bool(at);
    };
    const auto buttons = Scenes::FindAll<Selectable>(SceneObject::Inactive::Skipped);
    const auto found = std::ranges::find_if(buttons, isMeant);
    return found == buttons.end() ? Handle<Selectable>() : *found;
  }
  void Press(const std::string& name) {
    ASSERT_TRUE(Until([&] { return bool(Usable(name)); })) << name;
    Frames(10, 0.05);  // dialogs grow into their place
    ASSERT_TRUE(Usable(name)) << name;
    Tap(Usable(name)->Object());
    Frames(2);
  }

  /// The line breaks before the answers that the world holds back, and the client comes back.
  void LoseLine() {
    Frames(5);
    world.game.Cut();
    EXPECT_TRUE(Until([] { return !GameServer4X::Connection()->LoginComplete; }));
    world.game.Release();
    EXPECT_TRUE(Until([] { return GameServer4X::Connection()->LoginComplete; }));
  }

  /// The local player's record with changes.
  void PushMe(const std::function<void(Server::Player&)>& change) {
    Server::Player record = world.Read<Server::Player>("player");
    change(record);
    server.Push(Server::UpdatePlayerData{.players = {record}});
  }
  static Player& Me() { return *PlayerState::me; }
};
