#pragma once

#include <algorithm>
#include <vector>

#include "engine/values/Callback.h"

/// An event whose listeners come and go while it is raised, since it opens and closes the menus
/// that listen to it: nobody is skipped when another one leaves, and who comes is still called.
template <class... Args>
class ContextHandlers {
 public:
  using Handler = Callback<void(Args...)>;

  void operator+=(Handler handler) {
    if (raises_ == 0) std::erase_if(handlers_, [](const Handler& other) { return !other; });
    handlers_.push_back(std::move(handler));
  }
  void operator-=(const Handler& handler) {
    const auto found = std::ranges::find(handlers_, handler);
    if (found != handlers_.end()) *found = {};
  }

  void operator()(Args... args) {
    const Raise raise(raises_);
    for (std::size_t i = 0; i < handlers_.size(); ++i) {
      const Handler handler = handlers_[i];
      handler(args...);
    }
  }

 private:
  struct Raise {
    explicit Raise(int& count) : count(++count) {}
    Raise(const Raise&) = delete;
    ~Raise() { --count; }
    int& count;
  };

  std::vector<Handler> handlers_;
  int raises_ = 0;  // under way, one inside the other
};
