#pragma once

#include "assets/BindableAsset.h"
#include "ui/pages/GuiPageContent.h"
#include "views/entities/SpeedupJob.h"

class Sprite;
class SpeedupListView;

/// Shows how long something will take, and offers the items that shorten it. It closes when that is
/// over, and begins what has waited for it.
class EntitySpeedupDialog : public GuiPageContent {
 public:
  Handle<SpeedupListView> items;

  Bindable<std::string> JobName;
  BindableAsset<Sprite> Picture;
  Bindable<DateTime> StartTime, EndTime;
  Bindable<DateTime> OriginalEndTime;  // when it was shown first
  /// The server's time and what has been saved since: how far the job is, by its first end.
  Bindable<DateTime> AdjustedCurrentTime;
  Bindable<TimeSpan> RemainingTime;
  Bindable<bool> CanInstantComplete, CanStop;

  /// For nothing, as soon as that is possible.
  void InstantComplete();
  /// Asks whether the player is sure.
  void Stop();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  Task FollowJob();
  void Show(const SpeedupJob::State& now);
  void Finish();

  Ref<const SpeedupJob> job_;
  GuiPageParameters shown_;
};
