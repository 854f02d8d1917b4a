#pragma once

#include "model/events/EventItem.h"
#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"

/// An event: whether it runs, and how far the player is.
class LightweightEventView : public NetworkItemView<ItemView<Ref<EventItem>>> {
 public:
  Bindable<bool> IsPromoted, HasNotStarted, IsRunning, HasFinished;
  Bindable<bool> HasMedals;
  Bindable<int> BronzeProgress, SilverProgress, GoldProgress;  // the points that each medal takes
  Bindable<int> PlayerProgress, GroupProgress;                 // the points that there are
  Bindable<float> NormalisedPlayerProgress;                    // see GetNormalisedProgress
  Bindable<DateTime> EndDate;
  // What was left when the server told of the event: in milliseconds, and as a time since 1970.
  Bindable<std::int64_t> TimeRemaining;
  Bindable<DateTime> EndTime;
  Bindable<std::vector<Ref<EventPoints>>> Points;

  void Refresh() override;
  /// The part of a bar, from 0 to 1, that has a third for each medal.
  float GetNormalisedProgress(int points) const;

  void ShowEventDetails();
};
