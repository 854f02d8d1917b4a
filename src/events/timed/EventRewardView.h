#pragma once

#include "model/events/EventItem.h"
#include "ui/lists/ItemView.h"

/// For which medal or places it is: "Gold reward", "Ranks 2 to 5".
std::string TitleOf(const EventReward& reward);

/// What an event gives for a medal, or for some places on its leaderboard.
class EventRewardView : public ItemView<Ref<EventReward>> {
 public:
  Bindable<std::string> Title;
  Bindable<std::vector<ResourceAmount>> Rewards;
  Bindable<bool> IsLeaderboardReward;
  Bindable<int> PointsThreshold;  // of a medal

  void Refresh() override;
};

/// What gives points in an event, and how many.
class EventPointsView : public ItemView<Ref<EventPoints>> {
 public:
  Bindable<std::string> Reason;
  Bindable<int> Points;

  void Refresh() override;
};
