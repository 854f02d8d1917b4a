/*
 * Carries changes to listeners. A bound cell subscribes its own MarkChanged to the target's
 * Changed, so a change travels along a chain of bindings. The Telling guard calls onAllTold on
 * leaving the scope, after the listeners.
 */
#include "engine/objects/Bindable.h"

constinit BindableBase::AllTold BindableBase::onAllTold = nullptr;

BindableBase::BindableBase() = default;
BindableBase::~BindableBase() = default;

void BindableBase::MarkChanged() {
  Telling now;
  Changed();
}

void BindableBase::Follow(const BindableBase* target) {
  if (boundTo_ == target) return;
  if (boundTo_) boundTo_->Changed -= {this, &BindableBase::MarkChanged};
  boundTo_ = target;
  if (target) target->Changed += {this, &BindableBase::MarkChanged};
  MarkChanged();
}

void BindableBase::TellChange() {
  const bool first = !std::exchange(initialised_, true);
  if (!Changed.HasListeners()) return;
  Telling now;
  const CountedPtr<Life> life = LifeOf();  // a listener may drop the model object with the cell
  const bool outer = std::exchange(telling_, true);
  try {
    Changed();
  } catch (...) {
    // If the first telling fails, initialised_ returns to false, so assigning the same value tells
    // again.
    if (!life->over) telling_ = outer, initialised_ = !first;
    throw;
  }
  if (!life->over) telling_ = outer;
}
