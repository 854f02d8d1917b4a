#include "engine/objects/ComponentSteps.h"

#include <map>
#include <vector>

#include "engine/language/TypeName.h"
#include "engine/objects/Component.h"
#include "engine/objects/Global.h"
#include "engine/platform/Log.h"

namespace {

// Components of one order. A removed one leaves a hole, so that a walk may go on; a walk calls only
// those who were there when it began.
class StepList {
 public:
  void Add(Component& component) { components_.push_back(&component); }
  void Remove(Component& component) {
    auto found = std::find(components_.rbegin(), components_.rend(), &component);
    if (found != components_.rend()) *found = nullptr;
  }
  template <class Step>
  void Run(const Step& step) {
    std::size_t count = components_.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (Component* component = components_[i]) step(*component);
    }
    std::erase(components_, nullptr);
  }

 private:
  std::vector<Component*> components_;
};

using Lists = std::map<int, StepList>;
Global<Lists> starts, updates, lateUpdates;

template <class Hook>
void Run(Component& component, const char* name, const Hook& hook) {
  Guarded([&] { return component.Name() + " (" + TypeName(typeid(component)) + "), " + name; },
          hook);
}

}  // namespace

void ComponentSteps::Add(Component& component) {
  int order = component.Order();
  if (!component.started_) starts[order].Add(component);
  if (component.updates_) updates[order].Add(component);
  if (component.lateUpdates_) lateUpdates[order].Add(component);
}

void ComponentSteps::Remove(Component& component) {
  int order = component.Order();
  if (!component.started_) starts[order].Remove(component);
  if (component.updates_) updates[order].Remove(component);
  if (component.lateUpdates_) lateUpdates[order].Remove(component);
}

void ComponentSteps::RunUpdates() {
  for (auto& [order, list] : starts) {
    list.Run([&](Component& component) {
      list.Remove(component);
      component.started_ = true;
      if (!component.Destroyed()) Run(component, "OnStart", [&] { component.OnStart(); });
    });
  }
  for (auto& [order, list] : updates) {
    list.Run([&](Component& component) {
      if (!component.started_ || component.Destroyed()) return;
      Run(component, "OnUpdate", [&] { component.OnUpdate(); });
      if (!component.updates_) list.Remove(component);
    });
  }
}

void ComponentSteps::RunLateUpdates() {
  for (auto& [order, list] : lateUpdates) {
    list.Run([&](Component& component) {
      if (!component.started_ || component.Destroyed()) return;
      Run(component, "OnLateUpdate", [&] { component.OnLateUpdate(); });
      if (!component.lateUpdates_) list.Remove(component);
    });
  }
}
