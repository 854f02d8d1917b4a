#pragma once

#include <atomic>

#include "model/StateTest.h"

/// For what the local world promises and keeps.
class FeatureTest : public StateTest {
 protected:
  /// There features may be used as their answers use them.
  void InWorld(const std::function<void()>& act) {
    std::atomic<bool> isDone = false;
    world.game.After(std::chrono::milliseconds(0), [&] {
      act();
      isDone = true;
    });
    EXPECT_TRUE(TestServer::WaitUntil([&] { return isDone.load(); }));
  }
  static int Owned(Resources type) { return Me().GetResourceCurrentAmount(type); }
};
