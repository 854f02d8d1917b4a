#pragma once

#include "model/player/PlayerState.h"

/// For what the server tells of the local player's own things. Where it comes before the player's
/// record, it waits for that, all in the order in which it came:
///
///   Listen(GameServer4X::_onAllianceInfo, OnceKnown::Hear(this, &AllianceState::OnAllianceInfo));
class OnceKnown {
 public:
  template <class State, class Message>
  static auto Hear(State* state, void (State::*hear)(const Message&)) {
    return [=](const Message& message) {
      if (PlayerState::me) return (state->*hear)(message);
      waiting_.push_back({state, [=] { (state->*hear)(message); }});
    };
  }

  // For PlayerState.
  static void TellWhatWaits();
  static void Drop() { waiting_.clear(); }

 private:
  static Global<std::vector<Callback<void()>>> waiting_;
};
