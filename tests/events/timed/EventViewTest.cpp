/*
 * Checks how timed events are presented: progress bar, rewards by medal and rank, the details page
 * and the pop-ups. The first tests feed views directly with events built by the fixture's helper.
 * The later ones open dialogs for the event "lanterns" of the shared EventState, push changes from
 * the server and look at which widgets show.
 */
#include "definitions/InterstitialDefinitions.h"
#include "enums/EventStates.h"
#include "enums/InterstitialTypes.h"
#include "events/timed/DetailedEventView.h"
#include "events/timed/EventRewardView.h"
#include "model/PagesTest.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "model/gifts/GiftState.h"
#include "model/interstitials/Interstitial.h"
#include "protocol/Interstitials.h"
#include "protocol/Resources.h"
#include "protocol/Rewards.h"
#include "views/interstitials/InterstitialParameters.h"

namespace {

class EventViewTest : public PagesTest {
 protected:
  // Makes a running event from the three medal thresholds; the score fills both numbers of the
  // participation.
  static Ref<EventItem> Event(int bronze, int silver, int gold, std::int64_t score) {
    return New<EventItem>(Server::Event{.eventState = EventStates::Running,
                                        .participation = Server::EventParticipation{score, score},
                                        .bronzeProgress = bronze,
                                        .silverProgress = silver,
                                        .goldProgress = gold});
  }
};

TEST_F(EventViewTest, EachMedalHasAThirdOfTheBar) {
  struct Case {
    std::int64_t score;
    float part;
  };
  auto& view = SceneObject::New("event").Add<LightweightEventView>();
  const std::int64_t many = 3'000'000'000;  // more than 32 bits hold
  // Within a third the bar grows in proportion to the way between two medals. With 100, 200 and
  // 400, a score of 150 gives 1/3 + (50/100)/3 = 1/2, and 300 gives 2/3 + (100/200)/3 = 5/6.
  // Beyond gold it stays at 1.
  for (const auto& [score, part] :
       {Case{0, 0}, Case{50, 1 / 6.0f}, Case{100, 1 / 3.0f}, Case{150, 0.5f}, Case{300, 5 / 6.0f},
        Case{400, 1}, Case{many, 1}}) {
    view.SetItem(Event(100, 200, 400, score));
    EXPECT_FLOAT_EQ(view.NormalisedPlayerProgress, part) << score;
  }
  // A bronze threshold of 0 is reached with a score of 0, so the first third is full; its span is
  // 0 and can't be divided by.
  view.SetItem(Event(0, 10, 20, 0));
  EXPECT_FLOAT_EQ(view.NormalisedPlayerProgress, 1 / 3.0f);  // won by doing nothing
}

TEST_F(EventViewTest, TheBestRewardIsThatOfTheLastMedalOrOfTheRank) {
  const Ref<EventItem> event = Event(10, 20, 30, 25);
  // The score is past silver, but until the details arrive the event knows no rewards.
  EXPECT_FALSE(event->GetHighestReward(25));
  event->RefreshDetails(
      {.progressRewards = {{10}, {20}, {30}}, .leaderboardRewards = {{1, 1}, {4, 10}}});
  auto& view = SceneObject::New("reward").Add<EventRewardView>();
  const auto titleOf = [&](const Ref<EventReward>& reward) {
    view.SetItem(reward);
    // An empty reward is handed to the view as well, which has to bear it, but its title isn't
    // read.
    return reward ? *view.Title : "none";
  };
  EXPECT_EQ(titleOf(event->GetHighestReward(25)), "Silver reward");
  EXPECT_EQ(titleOf(event->GetLeaderboardRewardForRank(1)), "Rank 1");
  EXPECT_EQ(titleOf(event->GetLeaderboardRewardForRank(7)), "Ranks 4 to 10");
  // Before the first rank, in the gap between the ranges 1 to 1 and 4 to 10, and just past the
  // end.
  for (int rank : {0, 2, 11}) {
    EXPECT_EQ(titleOf(event->GetLeaderboardRewardForRank(rank)), "none") << rank;
  }
  EXPECT_EQ(titleOf(event->GetHighestReward(9)), "none");

  // The group's score differs from the player's 25, so the two rewards can't be mixed up: 25 is
  // past silver at 20, while 30 just reaches gold.
  event->EventParticipationData.scoreGroup = 30;
  auto& details = SceneObject::New("details").Add<DetailedEventView>();
  details.SetItem(event);
  EXPECT_EQ(titleOf(details.PlayerHighestReward), "Silver reward");
  EXPECT_EQ(titleOf(details.GroupHighestReward), "Gold reward");
}

TEST_F(EventViewTest, ItsPageSaysWhetherItRuns) {
  const Ref<EventItem> event = EventState::Instance->Events["lanterns"];
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_event_details, EventDetailsDialogParameters{event}});
  ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_event_details));
  using enum EventStates;
  for (const auto& [state, shown] :
       {std::pair(Running, "timer"), {Preparing, "soon"}, {Finished, "over"}, {Closed, "over"}}) {
    // A copy with only the state changed goes through the server's update, so the open page has to
    // follow the event without being shown again.
    Server::Event now = event->EventData;
    now.eventState = state;
    server.Push(Server::UpdateEvents{.events = {now}});
    // Checks all three signs each time, as the one of the former state has to vanish when the next
    // appears.
    for (const std::string sign : {"timer", "soon", "over"}) {
      EXPECT_EQ(Named("standing/" + sign).ActiveInHierarchy(), sign == shown) << sign;
    }
  }
}

/// One deed may win several.
TEST_F(EventViewTest, APopUpTellsOfItsOwnMedal) {
  EventState::Instance->Events["lanterns"]->EventParticipationData.score = 45;
  // A score of 45 has passed both 10 and 40. A pop-up that took the best reward for the score
  // would say silver twice, so the title has to follow the threshold in the message.
  for (const auto& [threshold, title] : {std::pair{10, "Bronze reward"}, {40, "Silver reward"}}) {
    Server::Interstitial news{.type = InterstitialTypes::EventMilestone};
    news.eventMilestoneData = Server::EventMilestoneInterstitialData{Server::UpdateEventMilestone{
        .participation = Server::EventParticipation{.score = 45, .eventId = "lanterns"},
        .progressReward = true,
        .rewardThreshold = threshold}};
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_event_interstitial,
         ParametersOf(*New<Interstitial>(news), Server::InterstitialDefinition())});
    ASSERT_TRUE(Shows(GuiPageIdentifier::s_dialog_event_interstitial));
    EXPECT_TRUE(Until([&] { return *The<EventRewardView>("reward").Title == title; })) << title;
    // The dialog has to be gone before the next round, or the old one could be taken for the new.
    DialogSystem::CloseCurrentPage();
    ASSERT_TRUE(Until([] { return DialogSystem::Empty(); }));
  }
}

TEST_F(EventViewTest, APopUpLeadsToTheGiftsWhileThereAreSome) {
  ASSERT_TRUE(Until([] { return !GiftState::Instance->Gifts.empty(); }));
  const Ref<EventItem> event = EventState::Instance->Events["lanterns"];
  event->EventParticipationData.score = 45;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_event_interstitial, EventProgressDialogParameters{event}});
  ASSERT_TRUE(
      Until([this] { return Usable("medal/gifts") && Named("waits").ActiveInHierarchy(); }));
  // Takes away all the gifts there are; the link and its hint have to disappear together while the
  // pop-up stays open.
  server.Push(Server::UpdateGiftState{.giftsRemoved = {"g1", "g2", "g3", "g4"}});
  EXPECT_FALSE(Named("medal/gifts").ActiveInHierarchy());
  EXPECT_FALSE(Named("waits").ActiveInHierarchy());
}

/// As pop-ups are that tell of an event which the server has taken away.
TEST_F(EventViewTest, WithoutAnEventItsDialogsCloseThemselves) {
  for (const GuiPageData& dialog :
       {GuiPageData{GuiPageIdentifier::s_dialog_event_details, EventDetailsDialogParameters()},
        GuiPageData{GuiPageIdentifier::s_dialog_event_interstitial,
                    EventProgressDialogParameters()}}) {
    DialogSystem::ShowPage(dialog);
    // An empty dialog stack alone proves nothing, as it is also empty while the page is still
    // loading.
    EXPECT_TRUE(Until([] { return !GuiPageLoader::IsLoading() && DialogSystem::Empty(); }));
  }
}

}  // namespace
