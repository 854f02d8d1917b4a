#pragma once

#include <any>
#include <string>
#include <vector>

#include "engine/objects/Content.h"
#include "engine/values/Event.h"

/// The calls that a scene file wires to an event: `"onClick": ["panel:Show", ...]`, each "object:
/// Operation" or "object:Component.Operation", or { "call": ..., "with": a fixed argument }.
class WiredCalls {
 public:
  /// `given` is the type of what the event tells; null when it tells nothing more.
  void Load(const ContentValue& value, const std::type_info* given);
  void CopyFrom(const WiredCalls& other);
  /// `argument` goes to the operations that take one and have none fixed.
  void Call(const std::any& argument) const;

 private:
  struct One {
    Handle<SceneObject> object;
    Handle<Component> component;
    bool ofObject = false;  // an operation of the object itself
    std::string operation;
    std::any fixed;
  };
  static One LoadOne(const ContentValue& value, const std::type_info* given);

  std::vector<One> calls_;
};

/// An event that scenes can wire to operations of any component, and code can listen to. The wired
/// calls come first and stay when the code's listeners are cleared.
template <class... Args>
class SceneEvent : public Event<Args...> {
  static_assert(sizeof...(Args) <= 1);

 public:
  void operator()(Args... args) const {
    wired.Call(std::any(args...));
    Event<Args...>::operator()(args...);
  }

  WiredCalls wired;
};

template <class... Args>
struct Content<SceneEvent<Args...>> {
  static void Load(SceneEvent<Args...>& field, const ContentValue& value) {
    const std::type_info* given = nullptr;
    ((given = &typeid(Args)), ...);
    field.wired.Load(value, given);
  }
  static void Copy(SceneEvent<Args...>& to, const SceneEvent<Args...>& from) {
    to.wired.CopyFrom(from.wired);
  }
};
