/*
 * Checks how InterstitialState turns pushes of added and removed records into a queue sorted by
 * importance. A record brings its type, and the priority comes from the definition of that type.
 * The state keeps the records by id and builds the sorted queue from them, so a queue emptied
 * after showing fills again. What the player did with an interstitial goes back to the server as a
 * message.
 */
#include "model/interstitials/InterstitialState.h"

#include "enums/InterstitialTypes.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"

namespace {

using enum InterstitialTypes;
using testing::ElementsAre;
using testing::IsEmpty;
using Update = Server::UpdateInterstitialState;

// Has no definition in these tests, and so no priority of its own.
constexpr auto kUndefined = InterstitialTypes(77);

class InterstitialStateTest : public StateTest {
 protected:
  InterstitialStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    // The priorities are deliberately not in the order of the list, so that sorting by position
    // would show.
    server.Push(
        Server::UpdateGameDefinitions{.interstitialTypes = {{.type = LevelUp, .priority = 5},
                                                            {.type = Maintenance, .priority = 20},
                                                            {.type = NewEvent, .priority = 10}}});
  }
  static InterstitialState& State() { return *InterstitialState::Instance; }
  static std::vector<std::string> Queue() {
    std::vector<std::string> ids;
    for (const Ref<Interstitial>& one : State().SortedInterstitials) ids.push_back(one->Id);
    return ids;
  }
};

TEST_F(InterstitialStateTest, TheMostImportantComesFirst) {
  int updates = 0;
  InterstitialState::_onUpdateInterstitialState += {kNoOwner, [&] { ++updates; }};
  server.Push(Update{.added = {{.id = "undefined", .type = kUndefined},
                               {.id = "level", .type = LevelUp},
                               {.id = "down", .type = Maintenance},
                               {.id = "event", .type = NewEvent},
                               {.id = "level 2", .type = LevelUp},
                               {.id = "gone", .type = Maintenance}},
                     .removed = {"gone", "never there"}});
  // The priorities are 20, 10, 5 and 5, with the undefined type last. The two of equal priority
  // keep the order in which they were added.
  EXPECT_THAT(Queue(), ElementsAre("down", "event", "level", "level 2", "undefined"));
  // One push gives one update, even with six records added and two ids removed.
  EXPECT_EQ(updates, 1);

  // What was shown comes back with the next push, as long as the server has it.
  State().SortedInterstitials.clear();
  // The push only removes "down", yet the others return, since the queue is rebuilt from all
  // records still held.
  server.Push(Update{.removed = {"down"}});
  EXPECT_THAT(Queue(), ElementsAre("event", "level", "level 2", "undefined"));
  SessionEvents::_onShutdown();
  EXPECT_THAT(Queue(), IsEmpty());
  // The two pushes and the shutdown make three. Clearing the queue by hand is not announced.
  EXPECT_EQ(updates, 3);
}

TEST_F(InterstitialStateTest, ANewRecordChangesAllButWhetherItWasSeen) {
  server.Push(Update{.added = {{.id = "a", .type = LevelUp, .viewed = true}}});
  const Ref<Interstitial> one = State().Interstitials["a"];
  one->NetworkUpdateRequested();
  // This record does not set viewed, and taking over its default would show the player something
  // already seen. Type, priority and message do change, on the same object, and the busy state
  // ends.
  server.Push(Update{
      .added = {{.id = "a",
                 .type = Maintenance,
                 .message = Server::OptionallyLocalisedString{.content = "Back in an hour"}}}});
  EXPECT_EQ(State().Interstitials["a"], one);
  EXPECT_EQ(one->Type(), Maintenance);
  EXPECT_EQ(one->Priority, 20);
  EXPECT_EQ(one->Message.ToString(), "Back in an hour");
  EXPECT_TRUE(one->Viewed);
  EXPECT_FALSE(one->NetworkBusy);
}

TEST_F(InterstitialStateTest, TheServerHearsHowItWasReceived) {
  server.Push(Update{.added = {{.id = "a", .type = LevelUp}}});
  // The 12 is in milliseconds, and the two flags are dismissed and resurface, in that order. They
  // are given different values so that swapping them would fail.
  State().RecordInterstitialView("a", 12, true, false);
  const auto view = server.Next<Server::RecordInterstitialView>();
  EXPECT_EQ(view.id, "a");
  EXPECT_EQ(view.msViewedFor, 12);
  EXPECT_TRUE(view.dismissed);
  EXPECT_FALSE(view.resurface);
}

}  // namespace
