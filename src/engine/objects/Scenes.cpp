/*
 * Keeps the loaded scenes in one shared state and puts off whatever would disturb a running frame.
 * Load, LoadOnly and Unload only queue a change; RunChanges later works through the queue and
 * reports through the SceneChange that the caller holds. Destroyed objects and components are
 * queued by RemoveLater in the same way, and RemoveDestroyed runs their last hooks and frees them
 * together. Unloading builds on that: the roots are destroyed and removed first, and only then is
 * the scene itself dropped.
 */
#include "engine/objects/Scenes.h"

#include <algorithm>

#include "engine/content/ContentBytes.h"
#include "engine/objects/ComponentSteps.h"
#include "engine/objects/SceneFile.h"
#include "engine/platform/Application.h"
#include "engine/platform/Log.h"

namespace {

struct PendingChange {
  enum Kind { Load, LoadOnly, Unload } kind;
  std::string scene;
  // The same object that Later returned, so the caller sees done and error through it.
  Ref<SceneChange> change;
};

struct State {
  std::vector<std::unique_ptr<Scene>> scenes;
  Handle<Scene> active;
  std::vector<PendingChange> pending;
  // Not owners: until RemoveDestroyed takes them out, these objects still belong to their tree.
  std::vector<SceneObject*> doomedObjects;
  std::vector<Component*> doomedComponents;
};
Global<State> state;

constexpr const char* kKept = "kept objects";

Scene& AddScene(std::string name) {
  // Each scene is allocated by itself, so references to it stay valid when the vector grows.
  state.scenes.push_back(std::make_unique<Scene>(std::move(name)));
  return *state.scenes.back();
}

Ref<const SceneChange> Later(PendingChange::Kind kind, std::string name) {
  auto change = New<SceneChange>();
  state.pending.push_back({kind, std::move(name), change});
  return change;
}

void Forget(const Scene& scene) {
  std::erase_if(state.scenes, [&](const auto& other) { return other.get() == &scene; });
}

using Components = std::vector<std::unique_ptr<Component>>;

// Expects one to be in all. Ownership moves to taken, so the component lives on until the caller
// lets go of that list.
void TakeOut(Components& all, const Component& one, Components& taken) {
  auto place =
      std::find_if(all.begin(), all.end(), [&](const auto& other) { return other.get() == &one; });
  taken.push_back(std::move(*place));
  all.erase(place);
}

/// The hooks of what goes may leave new objects behind, which go as well.
void Empty(const Scene& scene) {
  constexpr int kRounds = 10;  // for those who are replaced each time
  // What the hooks create in one round is destroyed in the next. After the tenth round roots may
  // still be left: UnloadNow then keeps the scene, while Close drops it all the same.
  for (int round = 0; round < kRounds && !scene.Roots().empty(); ++round) {
    for (const auto& root : scene.Roots()) root->Destroy();
    Scenes::RemoveDestroyed();
  }
}

}  // namespace

Ref<const SceneChange> Scenes::Load(std::string name) {
  return Later(PendingChange::Load, std::move(name));
}
Ref<const SceneChange> Scenes::LoadOnly(std::string name) {
  return Later(PendingChange::LoadOnly, std::move(name));
}
Ref<const SceneChange> Scenes::Unload(std::string name) {
  return Later(PendingChange::Unload, std::move(name));
}

Handle<Scene> Scenes::Find(std::string_view name) {
  for (const auto& scene : state.scenes) {
    if (scene->name == name) return scene.get();
  }
  return {};
}

// With no active scene set, the first one that is not for kept objects is chosen, or an unnamed
// one is made. The choice is stored, so later calls agree.
Handle<Scene> Scenes::Active() {
  if (state.active) return state.active;
  auto first = std::find_if(state.scenes.begin(), state.scenes.end(),
                            [](const auto& scene) { return scene->name != kKept; });
  return state.active = first == state.scenes.end() ? AddScene("") : **first;
}

void Scenes::SetActive(Handle<Scene> scene) { state.active = scene; }

std::vector<Handle<Scene>> Scenes::All() {
  std::vector<Handle<Scene>> all;
  for (const auto& scene : state.scenes) all.push_back(scene.get());
  return all;
}

void Scenes::Keep(SceneObject& root) {
  Handle<Scene> kept = Find(kKept);
  if (!kept) kept = AddScene(kKept);
  Scene* from = root.scene_;
  // Only roots have a scene_ of their own, so a child is left where it is, as is a root that is
  // already kept.
  if (!from || from == kept) return;
  kept->roots_.push_back(from->roots_.TakeOut(root));
  root.scene_ = kept.get();
}

void Scenes::VisitAll(SceneObject::Inactive inactive,
                      const std::function<bool(SceneObject&)>& stop) {
  for (const auto& scene : state.scenes) {
    // Goes by index and reads the size anew, since stop may add roots to the scene.
    for (std::size_t i = 0; i < scene->roots_.size(); ++i) {
      if (scene->roots_.at(i)->Visit(inactive, stop)) return;
    }
  }
}

Handle<SceneObject> Scenes::FindByTag(std::string_view tag) {
  Handle<SceneObject> found;
  VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
    if (object.tag == tag && !object.Destroyed()) found = object;
    return bool(found);
  });
  return found;
}

void Scenes::LoadNow(const std::string& name, bool only) {
  // Read and built before anything is unloaded: if this throws, the present scenes are untouched.
  std::unique_ptr<Scene> loaded =
      SceneFile::LoadScene(name, ContentBytes::Read("scenes/" + name + ".json"));
  if (only) UnloadOthers();
  Scene& scene = *state.scenes.emplace_back(std::move(loaded));
  // The hooks of the others have run by now, so this replaces whatever Active chose for them
  // meanwhile.
  if (only) state.active = scene;
  std::vector<Component*> changed;
  // The whole scene is marked before the first hook runs, and the hooks follow in one go.
  for (const auto& root : scene.roots_) root->MarkActivity(true, changed);
  SceneObject::RunHooks(std::move(changed));
}

void Scenes::UnloadNow(Scene& scene) {
  Empty(scene);
  if (!scene.Roots().empty()) {
    return Log::Error("Scene " + scene.name + " stays, as its objects replace themselves");
  }
  Forget(scene);
}

// The last first: they may lean on those that were there before them.
void Scenes::UnloadOthers() {
  // A copy, as UnloadNow erases from the list itself. A handle may be empty by the time its turn
  // comes, so it is checked.
  const std::vector<Handle<Scene>> others = All();
  for (auto scene = others.rbegin(); scene != others.rend(); ++scene) {
    if (*scene && (*scene)->name != kKept) UnloadNow(**scene);
  }
}

void Scenes::RunChanges() {
  // Taken out first: what hooks ask for during this run lands in the new list and waits for the
  // next call.
  std::vector<PendingChange> pending = std::exchange(state.pending, {});
  for (const PendingChange& next : pending) {
    try {
      if (next.kind != PendingChange::Unload) {
        LoadNow(next.scene, next.kind == PendingChange::LoadOnly);
      } else if (Handle<Scene> scene = Find(next.scene)) {
        UnloadNow(*scene);
      }
    } catch (const std::exception& error) {
      next.change->error = error.what();
      Log::Exception("Scene " + next.scene, std::current_exception());
    }
    // Set after a failure too, so done alone does not mean success. Unloading a name that is not
    // loaded also ends here, without an error.
    next.change->done = true;
  }
}

void Scenes::RemoveLater(SceneObject& object) { state.doomedObjects.push_back(&object); }
void Scenes::RemoveLater(Component& component) { state.doomedComponents.push_back(&component); }

// Hooks may destroy more, also what is just being removed. So nothing is freed before all is quiet.
void Scenes::RemoveDestroyed() {
  std::vector<std::unique_ptr<SceneObject>> freedObjects;
  Components freedComponents;
  while (!state.doomedObjects.empty() || !state.doomedComponents.empty()) {
    std::vector<SceneObject*> objects = std::exchange(state.doomedObjects, {});
    std::vector<Component*> components = std::exchange(state.doomedComponents, {});
    // Some may already have been removed along with an object above them in an earlier round.
    std::erase_if(objects, [](const SceneObject* object) { return object->removed_; });
    for (SceneObject* object : objects) object->Resume();
    for (Component* component : components) component->ResumeLife();

    for (Component* component : components) component->RunDestroy();
    SceneObject::Remove(objects);
    for (Component* component : components) {
      component->StopAllTasks();  // others may have started some in their last hooks
      component->EndLife();
      TakeOut(component->object_->components_, *component, freedComponents);
    }
    for (SceneObject* object : objects) {
      SceneObject* parent = object->ParentObject();
      // If a parent and its child are doomed together, only the parent is taken out, and it brings
      // the child along.
      if (parent && parent->removed_) continue;  // it is freed with that one
      freedObjects.push_back(object->transform_->Siblings().TakeOut(*object));
    }
  }
  // The freed objects and components still exist here, as the two local lists are destroyed on
  // return.
  ComponentSteps::CleanUp();
}

void Scenes::Close() {
  while (!state.scenes.empty()) {
    Scene& last = *state.scenes.back();
    Empty(last);
    // Erases by address, not by position, since hooks may have added another scene behind this
    // one.
    Forget(last);
  }
  // Changes still waiting are dropped, and their done stays false.
  state.pending.clear();
}

void Scenes::SetPaused(bool paused) {
  if (Application::paused == paused) return;
  // Set before the hooks run, so they already read the new value. The handles are checked because
  // one hook may remove another's component.
  Application::paused = paused;
  for (const Handle<Component>& component : FindAll<Component>()) {
    if (component) component->RunPause(paused);
  }
}
