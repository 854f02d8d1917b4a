/*
 * Clones queued templates into the city, at most one per frame. A DelayedObject shares its entry
 * with the manager's queue: Queue adds it, Remove withdraws it, and ProcessQueue drops withdrawn
 * ones. TakeNext picks by priority and nearness to the middle of the view; Place clones and calls
 * back the owner, who may queue more. With an empty queue the task ends until the next Add.
 */
#include "city/ground/CityDelayedPopulationManager.h"

#include "engine/objects/Members.h"
#include "engine/platform/Log.h"
#include "net/SessionEvents.h"
#include "ui/cameras/GameCamera.h"
#include "views/context/ContextUIManager.h"

MEMBERS(CityDelayedPopulationManager, InitialDelaySeconds, OnProcessedQueueComplete)

namespace {

// Lies outside the instance, so a pause can be set before there is one; the shutdown lifts it, or
// it would outlast the session.
Global<bool> isPaused;

/// While something is placed, it can't change what the player has selected.
struct SelectionPause {
  // The swap sets the flag to true and keeps the former value for the destructor.
  SelectionPause() { std::swap(before, ContextUIManager::Instance->SelectionSuppressed); }
  SelectionPause(const SelectionPause&) = delete;
  ~SelectionPause() {
    if (ContextUIManager::Instance) ContextUIManager::Instance->SelectionSuppressed = before;
  }
  bool before = true;
};

}  // namespace

void DelayedObject::Queue(const Handle<SceneObject>& asset, const Handle<Transform>& parent,
                          const Placed& placed, bool highPriority) {
  if (*this || !asset || !parent) return;
  entry_ = New<Entry>();
  entry_->asset = asset;
  entry_->parent = parent;
  entry_->placed = placed;
  entry_->priority = highPriority ? 1 : 2;
  CityDelayedPopulationManager::Instance->Add(entry_);
}

void DelayedObject::Remove() {
  if (!entry_) return;
  entry_->isQueued = false;
  if (entry_->object) entry_->object->Destroy();
  entry_ = {};
}

DelayedObject::operator bool() const {
  // If the parent goes while the entry waits, this turns false and Queue works again.
  return entry_ && (entry_->object || (entry_->isQueued && entry_->parent));
}

Handle<SceneObject> DelayedObject::Object() const {
  return entry_ ? entry_->object : Handle<SceneObject>();
}

void CityDelayedPopulationManager::CanProcessQueue(bool active) {
  isPaused = !active;
  if (!Instance) return;
  if (active) {
    Instance->Start();
  } else {
    Instance->processing_.Stop();
  }
}

void CityDelayedPopulationManager::OnCreate() {
  MonoSingleton::OnCreate();
  SessionEvents::_onShutdown += {this, [] { CanProcessQueue(true); }};
}

void CityDelayedPopulationManager::OnEnable() { Start(); }

void CityDelayedPopulationManager::Add(Entry entry) {
  queue_.push_back(std::move(entry));
  Start();
}

void CityDelayedPopulationManager::Start() {
  if (!queue_.empty() && !isPaused && !processing_ && ActiveAndEnabled()) {
    processing_ = StartTask(ProcessQueue());
  }
}

Task CityDelayedPopulationManager::ProcessQueue() {
  // A run stopped during this wait leaves hasWaited_ false, so the next one waits in full again.
  if (!hasWaited_ && InitialDelaySeconds > 0) co_await Seconds(InitialDelaySeconds);
  hasWaited_ = true;
  for (;;) {
    std::erase_if(queue_, [](const Entry& one) { return !one->isQueued || !one->parent; });
    if (queue_.empty()) break;
    if (const Entry next = TakeNext()) {
      Guarded([&] { return "Placing " + next->asset->name; }, [&] { Place(*next); });
    }
    co_await NextFrame();
  }
  // Cleared before the event, so that a listener's Add can start a new run.
  processing_ = {};
  OnProcessedQueueComplete();
}

CityDelayedPopulationManager::Entry CityDelayedPopulationManager::TakeNext() {
  const Handle<GameCamera>& camera = GameCamera::current;
  if (!camera || !ContextUIManager::Instance) return {};
  const auto distance = [&](const Entry& one) {
    const Vector3 seen = camera->Camera->WorldToViewport(one->parent->Position());
    // The lowest sum comes first. High priority at 0.7 from the middle gives 1.7 and precedes a
    // normal entry right at the middle with 2; at 1.2 it gives 2.2 and comes after.
    return (seen.XY() - Vector2{0.5f, 0.5f}).Length() + one->priority;
  };
  const auto next = std::ranges::min_element(queue_, {}, distance);
  Entry taken = std::move(*next);
  queue_.erase(next);
  return taken;
}

void CityDelayedPopulationManager::Place(DelayedObject::Entry& entry) {
  const SelectionPause pause;
  entry.isQueued = false;
  // Stored before the callback, which may already ask for it through Object().
  entry.object = SceneObject::Clone(*entry.asset, entry.parent);
  entry.placed(*entry.object);
}

namespace {

/// A decoration of the city that may come later than the rest.
class CityDelayedPopulator : public Component {
 public:
  Handle<SceneObject> ObjectToPopulate;  // a template
  bool HighPriority = false;

 protected:
  // If this object is destroyed while the entry waits, the parent is gone and ProcessQueue drops
  // it.
  void OnStart() override { decoration_.Queue(ObjectToPopulate, GetTransform(), {}, HighPriority); }

 private:
  DelayedObject decoration_;
};
MEMBERS(CityDelayedPopulator, ObjectToPopulate, HighPriority)

}  // namespace
