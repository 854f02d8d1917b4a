#pragma once

#include "diagnostics/VNOutput.h"
#include "engine/language/TypeName.h"
#include "engine/objects/SceneObject.h"

/// Base of the manager components, of which there is one: the first that a scene creates becomes
/// `Instance`, and stays it until it is destroyed. T is the concrete class.
///
/// A class that overrides OnCreate calls this one's first. A duplicate still runs its own set-up;
/// it is removed at the end of the frame, and its subscriptions with it.
template <class T>
class MonoSingleton : public Component {
 public:
  static inline Handle<T> Instance;

  /// `co_await StringTable::WaitOnInstance();`
  static Wait WaitOnInstance() {
    return Until([] { return bool(Instance); });
  }

 protected:
  virtual bool ErrorOnDuplicate() const { return true; }
  virtual bool DestroyDuplicate() const { return true; }

  void OnCreate() override {
    if (!Instance) {
      Instance = static_cast<T*>(this);
      return;
    }
    if (ErrorOnDuplicate()) {
      VNOutput::LogError("Can only have one instance of singleton type " + TypeName(typeid(T)) +
                         " - Deleting this one :: " + Name());
    }
    if (DestroyDuplicate()) Destroy();
  }
};
