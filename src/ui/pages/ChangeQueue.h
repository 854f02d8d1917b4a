#pragma once

#include <vector>

#include "engine/platform/Log.h"
#include "engine/values/Event.h"

/// Makes one change after the other: what a change asks for while it runs is done after it, inside
/// the same call. So a page may open another, or close itself, from its own OnShow and OnHide.
class ChangeQueue {
 public:
  /// `whenDone` is called when the last of them is over.
  template <class Change>
  void Run(const Change& change, Callback<void()> whenDone = {}) {
    if (whenDone) whenDone_.push_back(std::move(whenDone));
    again_ = true;
    if (running_) return;
    running_ = true;
    while (again_) {
      again_ = false;
      Guarded([] { return "Changing pages"; }, change);
    }
    running_ = false;
    for (const Callback<void()>& done : std::exchange(whenDone_, {})) {
      Guarded([] { return "A callback after changing pages"; }, done);
    }
  }

  /// An error of a listener is logged, and the change goes on.
  template <class... Args>
  static void Raise(const Event<Args...>& event, std::type_identity_t<Args>... args) {
    Guarded([] { return "A listener to the pages"; }, [&] { event(args...); });
  }

 private:
  bool running_ = false;
  bool again_ = false;
  std::vector<Callback<void()>> whenDone_;
};
