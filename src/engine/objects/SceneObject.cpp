/*
 * Keeps a tree of objects and brings their components to life and to an end. A change of activity
 * is worked out in two steps: the subtree is marked and its components gathered in one list, then
 * the hooks run over that list, so they start from flags that are already settled. Destruction has
 * two stages as well: Destroy ends the object's handles at once, and Remove runs the last hooks of
 * the whole tree. Hooks may call back into these methods, so state is asked anew between steps.
 */
#include "engine/objects/SceneObject.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Clock.h"
#include "engine/values/Global.h"

MEMBERS(SceneObject, name, tag, layer, ActiveSelf, ActiveInHierarchy, SetActive, Destroy)

namespace {

/// Lists that keep their memory, one for each call inside another: things come and go in frames
/// that shall allocate nothing.
Global<std::vector<std::vector<Component*>>> spareLists;

// The list is moved out of the pool while in use, so a hook that switches another object gets a
// list of its own. RunHooks puts it back, cleared.
std::vector<Component*> EmptyList() {
  if (spareLists.empty()) return {};
  std::vector<Component*> list = std::move(spareLists.back());
  spareLists.pop_back();
  return list;
}

}  // namespace

SceneObject::SceneObject(std::string name, std::unique_ptr<Transform> transform)
    : name(std::move(name)), transform_(transform.get()) {
  transform->object_ = this;
  components_.push_back(std::move(transform));
}

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Place(std::unique_ptr<SceneObject> object, Handle<Transform> parent) {
  SceneObject& placed = *object;
  // Parent or scene must be set before UpdateActivity, which takes a root without a scene as
  // inactive. The parent hears of the new object last, when its hooks have run.
  placed.transform_->parent_ = parent.get();
  if (!parent) placed.scene_ = Scenes::Active().get();
  placed.transform_->Siblings().push_back(std::move(object));
  placed.transform_->MarkMoved();
  placed.UpdateActivity();
  placed.TellParent();
  return placed;
}

SceneObject& SceneObject::New(std::string name, Handle<Transform> parent) {
  return Place(
      std::unique_ptr<SceneObject>(new SceneObject(std::move(name), std::make_unique<Transform>())),
      parent);
}

SceneObject& SceneObject::NewRect(std::string name, Handle<Transform> parent) {
  return Place(std::unique_ptr<SceneObject>(
                   new SceneObject(std::move(name), std::make_unique<RectTransform>())),
               parent);
}

SceneObject* SceneObject::ParentObject() const {
  return transform_->parent_ ? transform_->parent_->object_ : nullptr;
}

Handle<Scene> SceneObject::GetScene() const {
  const SceneObject* root = this;
  while (SceneObject* parent = root->ParentObject()) root = parent;
  return root->scene_;
}

std::string SceneObject::Path() const {
  SceneObject* parent = ParentObject();
  return parent ? parent->Path() + "/" + name : name;
}

Handle<SceneObject> SceneObject::Find(std::string_view wanted) const {
  Handle<SceneObject> found;
  Visit(Inactive::Included, [&](SceneObject& object) {
    if (object.name == wanted) found = object;
    return bool(found);
  });
  return found;
}

bool SceneObject::Visit(Inactive inactive, const std::function<bool(SceneObject&)>& stop) const {
  // Answering false here passes over the whole subtree, so a child of a destroyed object isn't
  // visited though it still lives.
  if (Destroyed() || (inactive == Inactive::Skipped && !active_)) return false;
  if (stop(const_cast<SceneObject&>(*this))) return true;
  for (int i = 0; i < transform_->ChildCount(); ++i) {
    if (transform_->Child(i).Object().Visit(inactive, stop)) return true;
  }
  return false;
}

Component& SceneObject::Add(std::unique_ptr<Component> component) {
  Component& added = *component;
  added.object_ = this;
  components_.push_back(std::move(component));
  if (!active_) return added;
  std::vector<Component*> changed = EmptyList();
  changed.push_back(&added);
  RunHooks(std::move(changed));
  return added;
}

Component& SceneObject::Add(const ClassInfo& type) {
  if (!type.create) throw std::invalid_argument(std::string(type.name) + " can't be added");
  return Add(type.create());
}

void SceneObject::SetActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  UpdateActivity();
  TellParent();
}

void SceneObject::Destroy() {
  if (doomed_) return;
  doomed_ = true;
  EndLife();
  for (const auto& component : components_) {
    component->doomed_ = true;
    component->EndLife();
    component->stepped_ = false;
  }
  Scenes::RemoveLater(*this);
  TellParent();
}

void SceneObject::TellParent() {
  if (transform_->parent_) transform_->parent_->OnChildrenChanged();
}

void SceneObject::UpdateActivity() {
  SceneObject* parent = ParentObject();
  std::vector<Component*> changed = EmptyList();
  MarkActivity(parent ? parent->active_ : scene_ != nullptr, changed);
  RunHooks(std::move(changed));
}

void SceneObject::MarkActivity(bool parentActive, std::vector<Component*>& changed) {
  if (Destroyed()) return;  // it stays as it is until its last hooks can find it
  bool active = parentActive && activeSelf_ && !removed_;
  // What hangs below depends on this object through active_ alone, so without a change the descent
  // can end. A child that is switched off itself stays off here when its parent comes on.
  if (active == active_) return;
  active_ = active;
  const double now = Clock::TouchTime();
  if (!active) {
    inactiveSince_ = now;
  } else if (inactiveSince_ != now) {
    // Off and on again at one TouchTime is no new beginning: off at 5.0 and on at 5.0 changes
    // neither value, on at 5.2 adds one activation and sets newSince_ to 5.2.
    ++activations_;
    newSince_ = now;
  }
  for (const auto& component : components_) changed.push_back(component.get());
  for (const auto& child : transform_->children_) child->MarkActivity(active, changed);
}

void SceneObject::CountAsNew() { SetNewSince(Clock::TouchTime()); }
void SceneObject::CountAsSeen() { SetNewSince(kLongAgo); }

void SceneObject::SetNewSince(double time) {
  newSince_ = time;
  inactiveSince_ = kLongAgo;  // what is inactive now will begin anew
  for (const auto& child : transform_->children_) child->SetNewSince(time);
}

// All are created before any is enabled, so that what one finds when it is enabled is complete.
void SceneObject::RunHooks(std::vector<Component*> changed) {
  const auto order = [](Component* component) { return component->Order(); };
  // The sort is stable, so parents stay before their children where Order is equal. The check
  // spares a sorted list the buffer that stable_sort may allocate.
  if (!std::ranges::is_sorted(changed, {}, order)) std::ranges::stable_sort(changed, {}, order);
  for (Component* component : changed) {
    if (component->object_->active_) component->RunCreate();
  }
  for (Component* component : changed) {
    // An earlier hook may have switched the object, so its state now decides, not the one from
    // when the list was made.
    if (component->object_->active_) {
      component->RunEnable();
    } else {
      component->RunDisable();
      component->StopAllTasks();
    }
  }
  changed.clear();
  spareLists.push_back(std::move(changed));
}

void SceneObject::CollectTree(std::vector<SceneObject*>& all) {
  all.push_back(this);
  for (const auto& child : transform_->children_) child->CollectTree(all);
}

void SceneObject::Resume() {
  ResumeLife();
  for (const auto& component : components_) component->ResumeLife();
  for (const auto& child : transform_->children_) child->Resume();
}

void SceneObject::Remove(const std::vector<SceneObject*>& objects) {
  std::vector<SceneObject*> all;
  for (SceneObject* object : objects) {
    if (object->removed_) continue;  // with one that it hangs below
    object->removed_ = true;
    // With removed_ set this works out as inactive and runs the disable hooks. MarkActivity
    // returns early for a destroyed object, so Resume has to come first for these hooks to run.
    object->UpdateActivity();
    const std::size_t first = all.size();
    object->CollectTree(all);
    for (std::size_t i = first; i < all.size(); ++i) {
      // Marks those below as removed too, so that a later entry of `objects` among them is
      // skipped: for a panel followed by its button, the button is gathered with the panel and not
      // again.
      all[i]->removed_ = true;
      all[i]->active_ = false;  // also those that a hook has just destroyed
    }
  }
  for (SceneObject* object : all) {
    for (std::size_t i = 0; i < object->components_.size(); ++i) {  // hooks may add components
      object->components_[i]->RunDestroy();
    }
  }
  for (SceneObject* object : all) {
    object->EndLife();
    for (const auto& component : object->components_) component->EndLife();
  }
}
