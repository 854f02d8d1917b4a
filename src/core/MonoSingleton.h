#pragma once

#include "engine/objects/BaseHook.h"
#include "engine/objects/Component.h"

void DestroyDuplicate(Component& duplicate, const std::type_info& type, bool report);

/// Base of a manager: a component that a scene holds once and that everybody reaches through
/// `Instance`.
///
///   class BuildTime : public MonoSingleton<BuildTime> { ... };
///
/// A second one is reported and destroyed; the first one stays. Once the instance is gone, with its
/// scene for example, the next component of the class takes its place. A class with an OnCreate of
/// its own calls this one first.
template <class T>
class MonoSingleton : public Component {
 public:
  static inline Handle<T> Instance;

  /// For code that may run before the manager's scene is loaded: `co_await X::WaitOnInstance();`
  static Wait WaitOnInstance() {
    return Until([] { return bool(Instance); });
  }

 protected:
  void OnCreate() override {
    BaseHookRuns<MonoSingleton, "OnCreate">();
    if (Instance) {
      DestroyDuplicate(*this, typeid(T), ErrorOnDuplicate());
    } else {
      Instance = static_cast<T*>(this);
    }
  }

  virtual bool ErrorOnDuplicate() const { return true; }
};
