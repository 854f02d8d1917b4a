#pragma once

#include <deque>

#include "engine/animation/Animator.h"
#include "views/resources/ResourceInventoryView.h"

/// A counter of the player's stock that counts up and down. What he gains it adds when the icons of
/// it set out on their way to the counter, or after some seconds where none do.
class AnimatedResourceInventoryView : public ResourceInventoryView {
 public:
  float animationDuration = 1;  ///< seconds

  /// Its start animations call StartNumberCountUp; without one the count starts by itself.
  Handle<Animator> resourceAnimator;
  std::string resourceGainStartAnim, resourceGainEndAnim;
  std::string resourceSpendStartAnim, resourceSpendEndAnim;

  Bindable<bool> IsAnimating, IsGoingUp;

  void Refresh() override;
  void StartNumberCountUp();

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnItemChanged() override;
  void OnStockChanged(const std::vector<Resources>& types) override;

 private:
  int Total() const;
  void OnEmission(Resources type);
  void CountTo(int goal);
  Task MoveTowardGoal();
  Task ShowWithoutIcon();
  void Finish();
  void Forget();
  void PlayAnimation(const std::string& state);

  std::deque<int> gains_;  // totals that wait for their icon
  int goal_ = 0;           // of the running count
  TaskHandle count_, waiting_;
};
