// Components that raise the events of a scene, so that pages are wired without code.
#include "core/scenes/ObjectUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"

namespace {

class BasicEvents : public Component {
 public:
  SceneEvent<> onEnable, onDisable;

 protected:
  void OnEnable() override { onEnable(); }
  void OnDisable() override { onDisable(); }
};
MEMBERS(BasicEvents, onEnable, onDisable)

/// Raises its event after a while, by the real clock. What is under way ends with the component.
class DelayedSceneEvent : public Component {
 public:
  SceneEvent<> event;
  float delayTime = 0;
  bool triggerOnEnable = false;

  void Trigger() { StartTask(Wait()); }
  void TriggerImmediate() {
    StopAllTasks();
    event();
  }

 protected:
  void OnEnable() override {
    if (triggerOnEnable) Trigger();
  }
  void OnDisable() override { StopAllTasks(); }

 private:
  Task Wait() {
    if (delayTime > 0) co_await RealSeconds(delayTime);
    event();
  }
};
MEMBERS(DelayedSceneEvent, event, delayTime, triggerOnEnable, Trigger, TriggerImmediate)

/// Events that animations raise by name.
class AnimatableEvent : public Component {
 public:
  std::map<std::string, SceneEvent<>> namedEvents;

  void TriggerEvent(const std::string& name) {
    auto found = namedEvents.find(name);
    if (found != namedEvents.end()) found->second();
  }
};
MEMBERS(AnimatableEvent, namedEvents, TriggerEvent)

class DisableChildrenOnDisable : public Component {
 protected:
  void OnDisable() override { ObjectUtils::SetChildrenActive(Object(), false); }
};
MEMBERS(DisableChildrenOnDisable)

}  // namespace
