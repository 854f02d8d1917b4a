#pragma once

#include <vector>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Component.h"
#include "engine/values/Global.h"

/// Base of components that the engine looks for all the time: it keeps a list of the enabled ones.
template <class T>
class Listed : public Component {
 public:
  /// In the order in which they were enabled.
  static const std::vector<T*>& All() {
    if (gaps_ > 0) CloseGaps();
    return all_;
  }

 protected:
  // Those who override these call them.
  void OnEnable() override {
    BaseHookRuns<Listed, "OnEnable">();
    place_ = all_.size();
    all_.push_back(static_cast<T*>(this));
  }
  void OnDisable() override {
    BaseHookRuns<Listed, "OnDisable">();
    if (place_ >= all_.size() || all_[place_] != this) return;
    all_[place_] = nullptr;  // many may go in one frame
    ++gaps_;
  }

 private:
  static void CloseGaps() {
    std::erase(all_, nullptr);
    for (std::size_t i = 0; i < all_.size(); ++i) all_[i]->Listed::place_ = i;
    gaps_ = 0;
  }

  inline static Global<std::vector<T*>> all_;
  inline static Global<int> gaps_;

  std::size_t place_ = 0;
};
