/*
 * Subscribes listeners to an event, raises it and reads from a shared log who was called and in
 * what order. The listeners are Trackable, which is how callbacks and handles notice that an owner
 * has died. Subscribing, unsubscribing and dying are tried both between raises and in the middle
 * of one. The last tests do the same for handles and for globals that are reset.
 */
#include "engine/values/Event.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <string>

#include "engine/values/Global.h"
#include "engine/values/Handle.h"
#include "engine/values/Ref.h"

namespace {

// Each listener adds its mark here; SetUp empties it before each test of the fixture.
std::string calls;

struct Listener : Trackable {
  explicit Listener(char name) : name(name) {}
  void Hear() { calls += name; }
  void HearNumber(int n) { calls += name + std::to_string(n); }
  virtual void Other() { calls += "!"; }
  char name;
};

class EventTest : public testing::Test {
 protected:
  void SetUp() override { calls.clear(); }
  Event<int> event;
  Listener a{'a'}, b{'b'};
};

TEST_F(EventTest, CallsInOrderOfSubscriptionAndRemovesTheFirstEqual) {
  // Hear takes no number: a listener may leave out the event's argument.
  event += {&a, &Listener::Hear};
  event += {&b, &Listener::HearNumber};
  event += {&a, &Listener::Hear};
  event(7);
  EXPECT_EQ(calls, "ab7a");
  event -= {&a, &Listener::Hear};
  // Never subscribed, so nothing is removed and b still hears the 8.
  event -= {&b, &Listener::Other};
  event(8);
  EXPECT_EQ(calls, "ab7ab8a");
}

TEST_F(EventTest, ARaiseWalksTheListenersOfItsBeginning) {
  // Changes made in a raise count from the next one: b is still called though just removed, and a
  // waits. The second raise finds a alone.
  Callback<void(int)> lambda{&a, [&] {
                               calls += "x";
                               event -= {&b, &Listener::Hear};
                               event += {&a, &Listener::Hear};
                               event -= lambda;
                             }};
  event += lambda;
  event += {&b, &Listener::Hear};
  event(0);
  EXPECT_EQ(calls, "xb");
  event(0);
  EXPECT_EQ(calls, "xba");
}

TEST_F(EventTest, ListenersOfDeadOwnersAreSilentAndForgotten) {
  auto mortal = std::make_unique<Listener>('m');
  event += {mortal.get(), &Listener::Hear};
  // A lambda with an owner falls silent with it, just like a method.
  event += {mortal.get(), [&] { calls += "lambda"; }};
  EXPECT_TRUE(event.HasListeners());
  mortal.reset();
  event(0);
  EXPECT_EQ(calls, "");
  EXPECT_FALSE(event.HasListeners());
}

TEST_F(EventTest, AnOwnerWhereADeadOneWasCanUnsubscribe) {
  event += {&a, &Listener::Hear};
  event += {&b, &Listener::Hear};
  std::optional<Listener> listener('x');
  event += {&*listener, &Listener::Hear};
  // The new listener lives at the address of the dead one. If the address alone decided, -= could
  // remove the dead entry and y would still be heard.
  listener.emplace('y');
  event += {&*listener, &Listener::Hear};
  event -= {&*listener, &Listener::Hear};
  event(0);
  EXPECT_EQ(calls, "ab");
}

TEST_F(EventTest, AnErrorEndsTheRaise) {
  event += {&a, &Listener::Hear};
  // The error reaches whoever raised the event, and b behind it is not called.
  event += {kNoOwner, [] { throw std::runtime_error("no"); }};
  event += {&b, &Listener::Hear};
  EXPECT_THROW(event(0), std::runtime_error);
  EXPECT_EQ(calls, "a");
}

TEST_F(EventTest, ACallbackMayReplaceItselfWhileItRuns) {
  Callback<int()> callback;
  callback = {kNoOwner, [&callback, text = std::string(100, 'x')] {
                // The running lambda must stay alive until it returns, as it still reads its text
                // after this. Once empty, the callback returns 0.
                callback = nullptr;
                return int(text.size());
              }};
  EXPECT_EQ(callback(), 100);
  EXPECT_EQ(callback(), 0);
}

TEST(Handle, ReadsAsMissingOnceTheThingIsGone) {
  auto thing = std::make_unique<Listener>('a');
  Handle<Listener> handle = thing.get(), none;
  EXPECT_EQ(handle->name, 'a');
  EXPECT_NE(handle, none);
  thing.reset();
  EXPECT_FALSE(handle);
  // A handle whose thing is gone equals one that never had any.
  EXPECT_EQ(handle, none);
  EXPECT_THROW(handle->Hear(), MissingReference);
  EXPECT_THROW(Ref<Listener>()->Hear(), MissingReference);
}

TEST(Global, GoesBackToItsBeginning) {
  static Global<int> number(5);
  static Global<std::string> text("first");
  static Global<Event<>> event;
  number = 6;
  text = "second";
  event += {kNoOwner, [] {}};
  globals::ResetAll();
  // The numbers and texts return to the values they were made with, the event to having no
  // listeners.
  EXPECT_EQ(number, 5);
  EXPECT_EQ(text, "first");
  EXPECT_FALSE(event.HasListeners());
}

}  // namespace
