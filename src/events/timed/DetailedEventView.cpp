#include "events/timed/DetailedEventView.h"

#include <algorithm>

#include "enums/EventStates.h"

MEMBERS(DetailedEventView, ProgressRewards, LeaderboardRewards, PlayerHighestReward)
MEMBERS(EventListView, StatesToShow)

void DetailedEventView::Refresh() {
  LightweightEventView::Refresh();
  if (!Item()) return;
  ProgressRewards = Item()->ProgressRewards;
  LeaderboardRewards = Item()->LeaderboardRewards;
  PlayerHighestReward = Item()->GetHighestReward();
}

bool EventListView::IncludeItem(const Ref<EventItem>& event) {
  return StatesToShow.empty() || std::ranges::count(StatesToShow, event->EventData.eventState) > 0;
}
