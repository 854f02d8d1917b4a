/*
 * Shares out a number of drawings per frame between views that draw at once and those that wait.
 * AddToQueue spends it first, and EndFrame gives the rest to the waiting ones and resets the
 * count.
 */
#include "ui/lists/ViewManager.h"

#include <algorithm>

#include "engine/platform/Log.h"

ViewQueue::ViewQueue(Group group) : group_(group) { all_.push_back(this); }
ViewQueue::~ViewQueue() { std::erase(all_, this); }

void ViewQueue::AddToQueue(ManagedView& view) {
  const Handle<ManagedView> handle(&view, view.Self());
  if (!handle || std::find(waiting_.begin(), waiting_.end(), handle) != waiting_.end()) return;
  if (operations_ >= maxOperations) return waiting_.push_back(handle);
  view.RefreshImmediate();
  ++operations_;
}

void ViewQueue::RemoveFromQueue(ManagedView& view) { std::erase(waiting_, &view); }

void ViewQueue::RefreshNext() {
  const Handle<ManagedView> view = waiting_.front();
  waiting_.pop_front();  // first: drawing it may change the queue
  // A view that is gone or disabled is dropped from the queue undrawn.
  if (!view || !view->Self().ActiveAndEnabled()) return;
  Guarded([&] { return view->Self().Name() + ", drawn in its turn"; },
          [&] {
            view->RefreshImmediate();
            view->ManagedItemRefreshed = true;
          });
}

void ViewQueue::EndFrame() {
  // With 5 allowed and 3 drawn at once, two of the waiting get their turn.
  for (; operations_ < maxOperations && !waiting_.empty(); ++operations_) RefreshNext();
  operations_ = 0;
}

void ViewQueue::FlushAll() {
  while (!waiting_.empty()) RefreshNext();
}

void ViewQueue::FlushAll(Group group) {
  // Goes by index, since a queue created during drawing would invalidate iterators.
  for (std::size_t i = 0; i < all_.size(); ++i) {
    if (all_[i]->group_ == group) all_[i]->FlushAll();
  }
}
