#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class Animator;
class EventItem;
class Slider;
struct EventReward;

/// The player has won a medal in an event, or the event is over: how far he came, and the best that
/// he gets for it. Opened with EventProgressDialogParameters.
class EventProgressDialog : public GuiPageContent {
 public:
  // The scene sets these.
  Handle<Slider> bar;
  float completeEventFullBarAnimLength = 2;  ///< seconds in which all of the bar fills
  Handle<Animator> medals;                   ///< has a state for each, such as "Gold"

  Bindable<Ref<EventItem>> Event;
  Bindable<int> LeaderboardRank;  // 0: none
  Bindable<Ref<EventReward>> BestReward;

  /// They come after this dialog.
  void ShowEventDetails();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void AskForRewards();
  void ShowReward();
  void ShowProgress();

  std::int64_t score_ = 0;
};
