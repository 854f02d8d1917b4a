/*
 * Holds the session-wide events, and runs each shutdown listener in its own Guarded call while
 * keeping it tied to its owner's life.
 */
#include "net/SessionEvents.h"

#include "engine/platform/Log.h"

Global<Event<>> SessionEvents::_onGameEntered;
Global<GuardedEvent> SessionEvents::_onShutdown;
Global<Event<>> SessionEvents::_onApplicationResume;

GuardedEvent& GuardedEvent::operator+=(Callback<void()> listener) {
  event_ += {listener.OwnersLife(),
             [listener] { Guarded([] { return "The end of the session"; }, [&] { listener(); }); }};
  return *this;
}
