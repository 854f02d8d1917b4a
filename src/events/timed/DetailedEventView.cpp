/*
 * Adds an event's rewards to what LightweightEventView shows, and lets a list keep only the events
 * in chosen states.
 */
#include "events/timed/DetailedEventView.h"

#include <algorithm>

#include "enums/EventStates.h"

MEMBERS(DetailedEventView, ProgressRewards, LeaderboardRewards, PlayerHighestReward,
        GroupHighestReward)
MEMBERS(EventListView, StatesToShow)

void DetailedEventView::Refresh() {
  LightweightEventView::Refresh();
  if (!Item()) return;
  ProgressRewards = Item()->ProgressRewards;
  LeaderboardRewards = Item()->LeaderboardRewards;
  const Server::EventParticipation& points = Item()->EventParticipationData;
  // Uses the scores as they came, not PlayerProgress and GroupProgress, which the base class caps
  // at INT32_MAX.
  PlayerHighestReward = Item()->GetHighestReward(points.score);
  GroupHighestReward = Item()->GetHighestReward(points.scoreGroup);
}

bool EventListView::IncludeItem(const Ref<EventItem>& event) {
  return StatesToShow.empty() || std::ranges::count(StatesToShow, event->EventData.eventState) > 0;
}
