/*
 * Turns the server's records of an event into what dialogs can read, and answers which medal or
 * prize a score or rank earns. The constructor and later updates both go through Refresh, while
 * rewards and scoring arrive separately through RefreshDetails. Until those details are in, the
 * reward lookups find nothing, though MedalFor already works from the thresholds in the event
 * record.
 */
#include "model/events/EventItem.h"

#include <algorithm>

#include "engine/values/EnumInfo.h"
#include "enums/EventStates.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"

ENUM_MEMBERS(EventReward::MedalType, None, Bronze, Silver, Gold)

Global<Event<const std::string&>> EventItem::_onEventDetailsRefreshed;

EventReward::EventReward(const Server::EventLeaderboardReward& record)
    : IsLeaderboardReward(true),
      HighPosition(record.highPosition),
      LowPosition(record.lowPosition),
      Rewards(record.rewards.begin(), record.rewards.end()) {}

EventReward::EventReward(const Server::EventProgressReward& record, int index)
    : IsLeaderboardReward(false),
      PointsThreshold(record.threshold),
      Index(index),
      RewardMedalType(MedalType(std::min(index + 1, int(MedalType::Gold)))),
      Rewards(record.rewards.begin(), record.rewards.end()) {}

EventPoints::EventPoints(const Server::EventPointsScoring& record) : Points(record.points) {
  if (record.reason) Reason = OptionallyLocalisedString(*record.reason);
}

EventItem::EventItem(const Server::Event& record)
    : EventId(record.eventId.value_or("")), EventParticipationData{.eventId = EventId} {
  Refresh(record);
}

bool EventItem::IsRunning() const { return EventData.eventState == EventStates::Running; }

EventReward::MedalType EventItem::MedalFor(std::int64_t score) const {
  using enum EventReward::MedalType;
  // Without this, an event whose thresholds are all 0 would give gold for a score of 0.
  if (!HasMedals()) return None;
  return score >= EventData.goldProgress     ? Gold
         : score >= EventData.silverProgress ? Silver
         : score >= EventData.bronzeProgress ? Bronze
                                             : None;
}

// A score below bronze yields None, which no progress reward carries because theirs start at
// bronze, so the result is null.
Ref<EventReward> EventItem::GetHighestReward(std::int64_t score) const {
  const auto found =
      std::ranges::find(ProgressRewards, MedalFor(score),
                        [](const Ref<EventReward>& one) { return one->RewardMedalType; });
  return found == ProgressRewards.end() ? nullptr : *found;
}

Ref<EventReward> EventItem::GetLeaderboardRewardForRank(int rank) const {
  const auto found = std::ranges::find_if(LeaderboardRewards, [rank](const auto& reward) {
    // The high position is the smaller number: a reward for places 4 to 10 has HighPosition 4 and
    // LowPosition 10, and rank 7 matches it.
    return reward->HighPosition <= rank && rank <= reward->LowPosition;
  });
  return rank == 0 || found == LeaderboardRewards.end() ? nullptr : *found;
}

void EventItem::Refresh(const Server::Event& record) {
  EventData = record;
  Labels = LabelMap(record.label);
  Images = ImageMap(record.image);
  // A record without participation leaves the points already known untouched.
  if (record.participation) EventParticipationData = *record.participation;
  // The record only says how many milliseconds are left, so the end is fixed against the server's
  // clock on arrival.
  EndDate = ServerTime::CurrentTime() + TimeSpan::FromMilliseconds(double(record.timeRemaining));
}

void EventItem::RefreshDetails(const Server::EventDetails& details) {
  HasDetails = true;
  Points.clear();
  LeaderboardRewards.clear();
  ProgressRewards.clear();
  for (const auto& reward : details.leaderboardRewards) {
    LeaderboardRewards.push_back(New<EventReward>(reward));
  }
  // Walks backwards to put the highest medal first, yet passes the original index, from which the
  // medal is derived.
  for (int i = int(details.progressRewards.size()) - 1; i >= 0; --i) {
    ProgressRewards.push_back(New<EventReward>(details.progressRewards[std::size_t(i)], i));
  }
  for (const auto& points : details.pointsScoring) Points.push_back(New<EventPoints>(points));
  _onEventDetailsRefreshed(EventId);
}

void EventItem::RequestDetails(const AckHandler& answered) const {
  if (HasDetails) return answered(0, 0);
  GameServer4X::Send(Server::RequestEventDetails{.eventId = EventId}, answered);
}
