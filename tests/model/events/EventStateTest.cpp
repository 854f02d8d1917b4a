/*
 * Drives EventState with server pushes and checks which events it lists, in what order they end
 * and which one it calls most important. A push creates or updates an EventItem, and the tests
 * read the result back through State(). Remaining times arrive in milliseconds and become end
 * dates on the server's clock. Participation and details come in messages of their own and are
 * matched to an event by its id.
 */
#include "model/events/EventState.h"

#include "enums/EventStates.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/StateTest.h"

namespace {

using enum EventStates;
using testing::ElementsAre;
using testing::IsEmpty;
using MedalType = EventReward::MedalType;

class EventStateTest : public StateTest {
 protected:
  // Subscribing after the shutdown keeps that shutdown out of the count, so changes starts at zero
  // in each test.
  EventStateTest() {
    SessionEvents::_onShutdown();  // without what the world gave at the login
    EventState::_eventsChanged += {kNoOwner, [this] { ++changes; }};
  }
  static EventState& State() { return *EventState::Instance; }
  static Ref<EventItem> Get(const std::string& id) { return State().Events[id]; }
  static std::vector<std::string> InOrder() {
    std::vector<std::string> ids;
    for (const Ref<EventItem>& event : State().EventsByTimeRemaining) ids.push_back(event->EventId);
    return ids;
  }
  // An empty string stands for a null result, which is what a state without a running event gives.
  static std::string MostImportant() {
    const Ref<EventItem> event = State().GetMostImportantEvent();
    return event ? event->EventId : "";
  }
  void Push(const std::vector<Server::Event>& events) {
    server.Push(Server::UpdateEvents{.events = events});
  }
  int changes = 0;
};

TEST_F(EventStateTest, KeepsWhatIsNotOver) {
  Push({{.eventId = "long", .eventState = Running, .timeRemaining = 900'000, .isPromoted = true},
        {.eventId = "short", .eventState = Running, .timeRemaining = 100'000},
        {.eventId = "coming", .eventState = Preparing, .timeRemaining = -1},
        {.eventId = "over", .eventState = Closed}});
  // With -1 as its remaining time, "coming" sorts before both running events. The closed event is
  // not listed.
  EXPECT_THAT(InOrder(), ElementsAre("coming", "short", "long"));
  // Promotion outweighs time: "long" has 900 seconds left and "short" has 100, yet the promoted
  // one wins.
  EXPECT_EQ(MostImportant(), "long");
  EXPECT_EQ(State().NumberOfEventsRunning(), 2);
  Push({{.eventId = "long", .eventState = Cancelled}});
  EXPECT_FALSE(Get("long"));
  EXPECT_EQ(MostImportant(), "short");
  // A finished event stays in the list but can no longer be the most important one. A cancelled
  // event, as above, is dropped altogether.
  Push({{.eventId = "short", .eventState = Finished}});
  EXPECT_EQ(MostImportant(), "");
  EXPECT_THAT(InOrder(), ElementsAre("coming", "short"));
  // A push raises one change however many events it carries. The shutdown below raises the fourth.
  EXPECT_EQ(changes, 3);
  SessionEvents::_onShutdown();
  EXPECT_THAT(InOrder(), IsEmpty());
  EXPECT_EQ(changes, 4);
}

TEST_F(EventStateTest, WhatEndsFirstComesFirstWheneverItWasTold) {
  Push({{.eventId = "early", .eventState = Running, .timeRemaining = 1'000'000}});
  Skip(900);
  // After 900 of its 1,000 seconds "early" has 100 left, against 500 for "late". Comparing the
  // durations as they were sent would wrongly put "late" first.
  Push({{.eventId = "late", .eventState = Running, .timeRemaining = 500'000}});
  EXPECT_THAT(InOrder(), ElementsAre("early", "late"));
  EXPECT_EQ(MostImportant(), "early");
}

TEST_F(EventStateTest, AnEventStaysTheSameWhileItsPointsAndItsEndChange) {
  Push({{.eventId = "a",
         .eventState = Running,
         .timeRemaining = 60'000,
         .label = {{LabelTypes::Name, Strings::MENU_CITY}}}});
  const Ref<EventItem> event = Get("a");
  EXPECT_EQ(event->Labels[LabelTypes::Name], Strings::MENU_CITY);
  EXPECT_EQ(event->EventParticipationData.score, 0);
  EXPECT_EQ(event->EventParticipationData.eventId, "a");
  int refreshes = 0;
  event->NetworkBusy.Changed += {kNoOwner, [&] { ++refreshes; }};
  // The first entry has no event id and the second names an event the state does not hold, so both
  // are passed over. The third gives score, score group and event id by position.
  server.Push(Server::UpdateEventParticipation{
      .participations = {{.score = 7}, {.score = 8, .eventId = "unknown"}, {9, 90, "a"}}});
  EXPECT_EQ(event->EventParticipationData.score, 9);
  EXPECT_EQ(refreshes, 1);

  Skip(3600);
  // The held reference must stay valid, so the same object is updated. Labels missing from the new
  // record are cleared, while the participation, which this message does not carry, is kept.
  Push({{.eventId = "a", .eventState = Running, .timeRemaining = 5'000}});
  EXPECT_EQ(Get("a"), event);
  EXPECT_EQ(event->EventParticipationData.scoreGroup, 90);
  EXPECT_EQ(event->EndDate, ServerTime::CurrentTime() + TimeSpan::FromSeconds(5));
  EXPECT_TRUE(event->Labels.empty());
  server.Push(Server::UpdateEventMilestone{
      .participation = Server::EventParticipation{.score = 10, .eventId = "a"}});
  // A milestone without a participation must leave the score at 10.
  server.Push(Server::UpdateEventMilestone());
  EXPECT_EQ(event->EventParticipationData.score, 10);
}

TEST_F(EventStateTest, DetailsAreFetchedOnce) {
  Push({{.eventId = "a", .eventState = Running}});
  const Ref<EventItem> event = Get("a");
  // The empty handler sends no details back, so the pushes below decide what arrives and when.
  world.game.On<Server::RequestEventDetails>([](auto&, const auto&) {});
  event->RequestDetails();
  EXPECT_EQ(server.Next<Server::RequestEventDetails>().eventId, "a");

  std::vector<std::string> refreshed;
  EventItem::_onEventDetailsRefreshed +=
      {kNoOwner, [&](const std::string& id) { refreshed.push_back(id); }};
  const std::vector<Server::ResourceAmount> wood = {{Resources::Wood, 50}};
  server.Push(Server::EventDetails{.eventId = "unknown"});
  server.Push(Server::EventDetails{
      .eventId = "a",
      .progressRewards = {{10, wood}, {20}, {30}, {40}},
      .leaderboardRewards = {{1, 3, wood}},
      .pointsScoring = {{Server::OptionallyLocalisedString{.content = "a battle won"}, 5}}});
  EXPECT_THAT(refreshed, ElementsAre("a"));
  std::vector<std::tuple<int, int, MedalType>> ladder;
  for (const Ref<EventReward>& reward : event->ProgressRewards) {
    ladder.emplace_back(reward->PointsThreshold, reward->Index, reward->RewardMedalType);
  }
  // Rewards arrive from 10 to 40 points and are kept highest first, while Index still counts from
  // the lowest. Index 0 is bronze, 1 is silver, and 2 and 3 are both gold.
  EXPECT_THAT(
      ladder,
      ElementsAre(std::tuple(40, 3, MedalType::Gold), std::tuple(30, 2, MedalType::Gold),
                  std::tuple(20, 1, MedalType::Silver), std::tuple(10, 0, MedalType::Bronze)));
  EXPECT_THAT(event->ProgressRewards.back()->Rewards,
              ElementsAre(ResourceAmount(Resources::Wood, 50)));
  EXPECT_EQ(event->LeaderboardRewards.at(0)->LowPosition, 3);
  EXPECT_EQ(event->LeaderboardRewards.at(0)->RewardMedalType, MedalType::None);
  EXPECT_EQ(event->Points.at(0)->Reason.ToString(), "a battle won");

  // A repeated event record must not make the details count as missing. The frames give a second
  // request time to show up.
  Push({{.eventId = "a", .eventState = Running}});
  event->RequestDetails();
  Frames(5);
  EXPECT_FALSE(world.game.Take<Server::RequestEventDetails>());
}

}  // namespace
