#include "engine/objects/ComponentSteps.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Component.h"
#include "engine/platform/Log.h"
#include "engine/values/Global.h"
#include "engine/values/TypeName.h"

/// The components that one hook is called for, lowest order first, then in the order in which they
/// were enabled. Those that want no more calls stay listed until the next clean-up, so that a hook
/// may enable, disable and destroy whatever it likes.
template <void (Component::*hook)(), bool Component::*wanted>
class ComponentSteps::List {
 public:
  explicit List(const char* name) : name_(name) {}

  void Add(Component& component) { byOrder_[component.Order()].push_back(&component); }

  void Run() {
    for (auto& [order, components] : byOrder_) {
      std::size_t count = components.size();  // those added meanwhile are called in the next frame
      for (std::size_t i = 0; i < count; ++i) {
        Component& component = *components[i];
        if (!component.stepped_) continue;
        try {
          if (BaseHook::watching) {
            BaseHook::Watch(component, name_, [&] { (component.*hook)(); });
          } else {
            (component.*hook)();
          }
        } catch (...) {
          Log::Exception(component.Name() + " (" + TypeName(typeid(component)) + "), " + name_,
                         std::current_exception());
        }
      }
    }
  }

  void CleanUp() {
    for (auto& [order, components] : byOrder_) {
      std::erase_if(components, [&](Component* c) { return !c->stepped_ || !(c->*wanted); });
    }
  }

 private:
  const char* name_;
  std::map<int, std::vector<Component*>> byOrder_;
};

struct ComponentSteps::Lists {
  List<&Component::OnUpdate, &Component::updates_> updates{"OnUpdate"};
  List<&Component::OnLateUpdate, &Component::lateUpdates_> lateUpdates{"OnLateUpdate"};
  std::vector<Component*> enabled;  // since the last frame
  std::vector<Component*> spare;    // keeps its memory for the next one
  bool changed = false;
};

Global<ComponentSteps::Lists> ComponentSteps::lists_;

void ComponentSteps::Add(Component& component) { lists_.enabled.push_back(&component); }

void ComponentSteps::Remove(Component& component) {
  component.stepped_ = false;
  lists_.changed = true;
}

void ComponentSteps::Drop(bool& wanted) {
  wanted = false;
  lists_.changed = true;
}

void ComponentSteps::CleanUp() {
  if (!std::exchange(lists_.changed, false)) return;
  lists_.updates.CleanUp();
  lists_.lateUpdates.CleanUp();
  std::erase_if(lists_.enabled, [](Component* component) { return !component->running_; });
}

void ComponentSteps::Begin(Component& component) {
  if (!component.running_ || component.stepped_ || component.Destroyed()) return;
  if (!std::exchange(component.started_, true)) component.RunStart();
  if (!component.running_ || component.Destroyed()) return;
  component.stepped_ = true;
  if (component.updates_) lists_.updates.Add(component);
  if (component.lateUpdates_) lists_.lateUpdates.Add(component);
}

void ComponentSteps::RunUpdates() {
  CleanUp();
  std::vector<Component*> enabled = std::exchange(lists_.enabled, std::move(lists_.spare));
  const auto order = [](Component* component) { return component->Order(); };
  if (!std::ranges::is_sorted(enabled, {}, order)) std::ranges::stable_sort(enabled, {}, order);
  for (Component* component : enabled) Begin(*component);
  enabled.clear();
  lists_.spare = std::move(enabled);
  lists_.updates.Run();
}

void ComponentSteps::RunLateUpdates() { lists_.lateUpdates.Run(); }
