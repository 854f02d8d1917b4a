/*
 * Makes the stock counter move gradually instead of jumping. OnStockChanged puts the total after
 * each gain into gains_; OnEmission takes one out for each emission of the resource and counts to
 * it, and ShowWithoutIcon clears them if the wait runs out. CountTo starts the task that moves
 * CurrentAmount. While a count runs or a gain waits, Refresh holds back, so that the base class
 * does not overwrite the number.
 */
#include "views/resources/AnimatedResourceInventoryView.h"

#include <algorithm>

#include "engine/language/Numbers.h"
#include "engine/platform/Clock.h"
#include "enums/Resources.h"
#include "ui/flights/ResourceAttractionManager.h"

MEMBERS(AnimatedResourceInventoryView, animationDuration)

namespace {

constexpr double kLongestWait = 5;  // seconds; what is bought sends no icon

}  // namespace

void AnimatedResourceInventoryView::OnEnable() {
  ResourceInventoryView::OnEnable();
  Listen(ResourceEmitter::onResourceEmission, &AnimatedResourceInventoryView::OnEmission);
}

void AnimatedResourceInventoryView::OnDisable() { Forget(); }

void AnimatedResourceInventoryView::OnItemChanged() {
  Forget();
  ResourceInventoryView::OnItemChanged();
}

// Without this, a count or waiting totals of the former item would go on into the next one.
void AnimatedResourceInventoryView::Forget() {
  count_.Stop();
  waiting_.Stop();
  gains_.clear();
}

/// Meanwhile the amount belongs to the count.
void AnimatedResourceInventoryView::Refresh() {
  if (!IsAnimating() && gains_.empty()) ResourceInventoryView::Refresh();
}

int AnimatedResourceInventoryView::Total() const { return ToInt(Item()->CurrentAmount); }

void AnimatedResourceInventoryView::OnStockChanged(const std::vector<Resources>& types) {
  if (!Item() || std::ranges::count(types, Item()->Type) == 0) return;
  const int total = Total();
  // What the counter is already bound for: the newest waiting total, else the goal of the running
  // count, else the amount shown. With 100 shown and 150 waiting, a new total of 170 is a change
  // of 20.
  const int known = !gains_.empty() ? gains_.back() : IsAnimating() ? goal_ : *CurrentAmount;
  const int change = total - known;
  if (std::abs(change) <= HourlyResourceRate / 3600) return Refresh();  // no more than it grows by
  if (change > 0 && Item()->Type != Resources::Power) {
    gains_.push_back(total);
    if (!waiting_) waiting_ = StartTask(ShowWithoutIcon());
    return;
  }
  // A loss, or a change of Power, makes the waiting totals out of date. A running count is not
  // redirected; the Refresh at its end shows the real amount.
  gains_.clear();
  waiting_.Stop();
  if (!IsAnimating()) CountTo(total);
}

Task AnimatedResourceInventoryView::ShowWithoutIcon() {
  co_await Seconds(kLongestWait);
  gains_.clear();
  // Nothing is started over a running count: with gains_ now empty, its closing Refresh brings the
  // full stock.
  if (!IsAnimating()) CountTo(Total());
}

void AnimatedResourceInventoryView::OnEmission(Resources type) {
  if (!Item() || Item()->Type != type || gains_.empty()) return;
  // Finishes the running count at once, so that the next one starts from its goal and not from a
  // number in between.
  if (IsAnimating()) CurrentAmount = goal_;
  const int goal = gains_.front();
  gains_.pop_front();
  if (gains_.empty()) waiting_.Stop();
  CountTo(goal);
}

void AnimatedResourceInventoryView::CountTo(int goal) {
  count_.Stop();
  goal_ = goal;
  count_ = StartTask(MoveTowardGoal());
}

Task AnimatedResourceInventoryView::MoveTowardGoal() {
  const int start = CurrentAmount;
  for (float passed = 0; passed < animationDuration; passed += Clock::DeltaTime()) {
    // Worked out from the start each frame, so rounding does not add up: from 100 to 200 within 1
    // second, 0.25 seconds give 125.
    CurrentAmount = start + FloorToInt(double(goal_ - start) * double(passed / animationDuration));
    co_await NextFrame();
  }
  CurrentAmount = goal_;
  // Cleared before Refresh, which would do nothing while IsAnimating is still true.
  count_ = {};  // this task goes on
  Refresh();
}
