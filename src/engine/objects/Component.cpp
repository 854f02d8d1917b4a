/*
 * Moves a component through its life and calls its hooks. The flags created_, running_ and doomed_
 * decide which Run function may act, so repeated or nested calls do nothing. They are set before
 * the hook runs, because a hook may enable, disable or destroy its own component. Everything heard
 * through Listen hangs on one shared Life, which ends when the component is disabled or destroyed.
 */
#include "engine/objects/Component.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/ComponentSteps.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TaskRunner.h"
#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"

MEMBERS(Component, Enabled, SetEnabled)

namespace {
const Component* enabling = nullptr;  // whose OnEnable runs

template <class Hook>
void Run(const Component& component, const char* name, const Hook& hook) {
  Guarded([&] { return component.Name() + " (" + TypeName(typeid(component)) + "), " + name; },
          [&] { BaseHook::watching ? BaseHook::Watch(component, name, hook) : hook(); });
}
}  // namespace

void TellChanged(Component& owner, const void* property) {
  if (!BaseHook::watching) return owner.OnChanged(property);
  BaseHook::Watch(owner, "OnChanged", [&] { owner.OnChanged(property); });
}

SceneObject& Component::Object() const {
  if (!object_) ThrowMissing(typeid(SceneObject));
  return *object_;
}
Transform& Component::GetTransform() const { return Object().GetTransform(); }
const std::string& Component::Name() const { return Object().name; }

bool Component::ActiveAndEnabled() const {
  // doomed_ counts as well, so a component waiting for its removal can't be enabled again.
  return enabled_ && object_ && object_->ActiveInHierarchy() && !doomed_;
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  // Both calls check for themselves: RunEnable does nothing before OnCreate, and RunDisable
  // nothing unless the component is running.
  if (ActiveAndEnabled()) {
    RunEnable();
  } else {
    RunDisable();
  }
}

// The hooks that nearly no component overrides: it is asked once, and then left out of the frame.
void Component::OnUpdate() { ComponentSteps::Drop(updates_); }
void Component::OnLateUpdate() { ComponentSteps::Drop(lateUpdates_); }

void Component::RunCreate() {
  if (created_ || doomed_) return;
  created_ = true;
  Run(*this, "OnCreate", [&] { OnCreate(); });
}

void Component::RunEnable() {
  if (running_ || !created_ || !ActiveAndEnabled()) return;
  running_ = true;
  ComponentSteps::Add(*this);
  // OnEnable may enable another component, so the outer one is remembered and put back.
  const Component* outer = std::exchange(enabling, this);
  Run(*this, "OnEnable", [&] { OnEnable(); });
  enabling = outer;
}

void Component::RunDisable() {
  if (!running_) return;
  running_ = false;
  ComponentSteps::Remove(*this);
  // The Life is taken out before the hook: if OnDisable enables the component again, the new
  // listeners get a fresh Life, and only the old one ends below.
  const CountedPtr<Life> heard = std::exchange(listening_, {});  // OnDisable may enable it again
  Run(*this, "OnDisable", [&] { OnDisable(); });
  if (heard) heard->over = true;
}

void Component::RunStart() {
  Run(*this, "OnStart", [&] { OnStart(); });
}

void Component::RunPause(bool paused) {
  if (created_) Run(*this, "OnPause", [&] { OnPause(paused); });
}

void Component::RunDestroy() {
  doomed_ = true;
  RunDisable();
  // Clearing created_ makes OnDestroy run once at most, and not at all for a component that never
  // had OnCreate.
  if (std::exchange(created_, false)) Run(*this, "OnDestroy", [&] { OnDestroy(); });
  StopAllTasks();
}

void Component::Destroy() {
  if (doomed_) return;
  if (object_ && this == &object_->GetTransform()) {
    throw std::logic_error("The transform of " + Name() + " can't be destroyed without it");
  }
  doomed_ = true;
  EndLife();
  // Stops the per-frame hooks at once, while running_ stays set so that RunDestroy still calls
  // OnDisable.
  stepped_ = false;
  Scenes::RemoveLater(*this);
}

void Component::EndLife() {
  Trackable::EndLife();
  StopListening();
}

void Component::StopListening() {
  if (listening_) std::exchange(listening_, {})->over = true;
}

const CountedPtr<Life>& Component::Listening() {
  // What its OnEnable heard first may have disabled it.
  if (doomed_ || (enabling == this && !running_)) return Life::None();
  if (!running_) throw std::logic_error(Name() + " can only listen while it is enabled");
  // Made on the first Listen after enabling and shared by the later ones, so that ending it
  // silences them together.
  if (!listening_) listening_ = new Life;
  return listening_;
}

TaskHandle Component::StartTask(Task task) {
  if (object_ && object_->ActiveInHierarchy()) return TaskRunner::Start(*this, std::move(task));
  Log::Warning(Name() + " (" + TypeName(typeid(*this)) + ") is inactive and starts no task");
  return {};
}

void Component::StopAllTasks() { TaskRunner::StopAll(*this); }
