#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// An event that all listeners hear: the error of one is logged. They subscribe once, in OnCreate:
/// `SessionEvents::_onShutdown += {this, &Toasts::Clear};`
class GuardedEvent {
 public:
  GuardedEvent& operator+=(Callback<void()> listener);
  void operator()() const { event_(); }

 private:
  Event<> event_;
};

/// What the session tells the rooms below it.
struct SessionEvents {
  /// The player is in the game: all that the server tells after the login is there.
  static Global<Event<>> _onGameEntered;
  /// The session is over, and what it knew belongs to no one: every state forgets it.
  static Global<GuardedEvent> _onShutdown;
  /// The game goes on after it was in the background.
  static Global<Event<>> _onApplicationResume;
};
