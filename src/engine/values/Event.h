#pragma once

#include <algorithm>
#include <vector>

#include "engine/values/Callback.h"

/// A list of listeners that its owner calls in the order of subscription. A raise calls those who
/// were there when it began, whatever they add or remove meanwhile; an error ends it and reaches
/// the raiser. Listeners whose owner is gone are skipped and forgotten.
template <class... Args>
class Event {
 public:
  using Listener = Callback<void(Args...)>;

  Event() = default;
  Event(const Event&) {}  // listeners subscribed to the original, not to its copy
  Event& operator=(const Event&) = delete;

  /// Added twice, it is called twice.
  Event& operator+=(Listener listener) {
    if (!listener) return *this;
    std::vector<Listener>& own = Own();
    if (own.size() == own.capacity()) std::erase_if(own, [](const Listener& l) { return !l; });
    own.push_back(std::move(listener));
    return *this;
  }

  /// Removes the first equal listener.
  Event& operator-=(const Listener& listener) {
    if (!list_) return *this;
    std::vector<Listener>& own = Own();
    // One that is gone may have had the same address.
    auto found = std::find_if(own.begin(), own.end(), [&](const Listener& other) {
      return other == listener && bool(other) == bool(listener);
    });
    if (found != own.end()) own.erase(found);
    return *this;
  }

  void operator()(Args... args) const {
    CountedPtr<List> now = list_;
    if (!now) return;
    for (const Listener& listener : now->listeners) listener(args...);
  }

  /// For the few lists that are walked live: a listener added meanwhile is called in this raise,
  /// and one that removes itself hides the next.
  void RaiseLive(Args... args) const {
    for (std::size_t i = 0; list_ && i < list_->listeners.size(); ++i) {
      Listener listener = list_->listeners[i];
      listener(args...);
    }
  }

  bool HasListeners() const {
    return list_ && std::any_of(list_->listeners.begin(), list_->listeners.end(),
                                [](const Listener& l) { return bool(l); });
  }
  void Clear() { list_ = {}; }

 private:
  struct List : Counted {
    std::vector<Listener> listeners;
  };

  /// The list, for a change: copied first while a raise walks it.
  std::vector<Listener>& Own() {
    if (!list_) {
      list_ = new List;
    } else if (list_->holders > 1) {
      list_ = new List(*list_);
    }
    return list_->listeners;
  }

  CountedPtr<List> list_;
};
