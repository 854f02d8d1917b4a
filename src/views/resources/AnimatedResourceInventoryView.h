#pragma once

#include <deque>

#include "views/resources/ResourceInventoryView.h"

/// A counter of the player's stock that counts up and down. What he gains it adds when the icons of
/// it set out on their way to the counter, or after some seconds where none do.
class AnimatedResourceInventoryView : public ResourceInventoryView {
 public:
  float animationDuration = 1;  ///< seconds

  void Refresh() override;
  bool IsAnimating() const { return bool(count_); }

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
  void Forget();

  std::deque<int> gains_;  // totals that wait for their icon
  int goal_ = 0;           // of the running count
  TaskHandle count_, waiting_;
};
