#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/values/Global.h"

/// Base of components that the engine looks for all the time: it keeps a list of the enabled ones.
template <class T>
class Listed : public Component {
 public:
  /// In the order in which they were enabled.
  static const std::vector<T*>& All() { return all_; }

 protected:
  /// Both must be called by those who override them.
  void OnEnable() override { all_.push_back(static_cast<T*>(this)); }
  void OnDisable() override { std::erase(all_, static_cast<T*>(this)); }

 private:
  inline static Global<std::vector<T*>> all_;
};
