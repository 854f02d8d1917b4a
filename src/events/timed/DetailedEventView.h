#pragma once

#include "events/timed/LightweightEventView.h"
#include "ui/lists/DynamicListView.h"

enum class EventStates : std::int32_t;

/// An event with its rewards, as soon as these are known.
class DetailedEventView : public LightweightEventView {
 public:
  Bindable<std::vector<Ref<EventReward>>> ProgressRewards, LeaderboardRewards;
  Bindable<Ref<EventReward>> PlayerHighestReward, GroupHighestReward;  // for the best medals so far

  void Refresh() override;
};

class EventListView : public DynamicListView<DetailedEventView> {
 public:
  std::vector<EventStates> StatesToShow;  ///< none: all

 protected:
  bool IncludeItem(const Ref<EventItem>& event) override;
};
