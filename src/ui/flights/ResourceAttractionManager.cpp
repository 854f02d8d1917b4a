/*
 * Lets pooled icons fly from their sources to the matching ResourceAttractor. QueueEmission takes
 * an icon from the pool, sets it up and puts it into the queue; HandleEmission releases the queue
 * one by one, and each released icon runs its own Emission. At the end, or if nothing attracts it,
 * the icon goes back to the pool through EmissionFinished.
 */
#include "ui/flights/ResourceAttractionManager.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "enums/Resources.h"
#include "ui/flights/ResourceAttractor.h"

MEMBERS(ResourceEmitter, progressCurve, scaleCurve)
MEMBERS(ResourceAttractionManager, resourceEmitterPrefab, emitterPoolParent,
        delayStartEmissionsBySeconds, staggerEmissionsBySeconds)

Global<Event<Resources>> ResourceEmitter::onResourceEmission;

void ResourceEmitter::SetUp(const EmittableResource& from) {
  type_ = from.EmitterResourceAmount->Type;
  RectTransform::Of(*this).SetSize(from.EmitterSize());
  const Vector2 place = from.EmitterPosition();
  GetTransform().SetPosition({place.x, place.y, 0});
  // An icon from the pool still has the scale at which its last flight ended.
  GetTransform().SetLocalScale({1, 1, 1});
  if (Handle<Image> image = Object().Get<Image>()) image->sprite = from.GetSprite();
}

void ResourceEmitter::TriggerEmission() {
  onResourceEmission(type_);
  StartTask(Emission());
}

Task ResourceEmitter::Emission() {
  const Handle<ResourceAttractor> attractor = ResourceAttractor::For(type_);
  if (!attractor) {
    Finish();
    co_return;
  }
  attractor->SetMiscAttraction(true);
  const Vector3 start = GetTransform().Position();
  // Taken once at the start, so the flight goes on to this place even if the attractor moves or
  // vanishes meanwhile.
  const Vector2 goal = Canvas::ScreenPoint(*attractor, attractor->GetTransform().Position());
  for (float time = 0; time < progressCurve.Duration(); time += Clock::DeltaTime()) {
    const float part = std::clamp(progressCurve.At(time), 0.0f, 1.0f);
    const float scale = scaleCurve.At(time);
    GetTransform().SetPosition(Vector3::Lerp(start, {goal.x, goal.y, 0}, part));
    GetTransform().SetLocalScale({scale, scale, scale});
    co_await NextFrame();
  }
  // Takes back the call made at the start, which the attractor counts; it may have gone during the
  // flight.
  if (attractor) attractor->SetMiscAttraction(false);
  Finish();
}

void ResourceEmitter::Finish() { ResourceAttractionManager::Instance->EmissionFinished(*this); }

void ResourceAttractionManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A second manager in the scene is not the Instance and gets no pool.
  if (Instance != this) return;
  pool_.emplace("resource emitters", emitterPoolParent, *resourceEmitterPrefab, 10);
}

void ResourceAttractionManager::OnEnable() {
  // Icons that were still waiting when it was disabled are released from here, with the initial
  // delay again.
  if (!queue_.empty()) releases_ = StartTask(HandleEmission());
}

void ResourceAttractionManager::QueueEmission(const EmittableResource& resource) {
  SceneObject& object = pool_->TakeFromPool();
  object.GetTransform().SetParent(GetTransform());
  object.SetActive(true);
  ResourceEmitter& emitter = *object.Get<ResourceEmitter>();
  emitter.SetUp(resource);
  // The type is known only after SetUp, so a duplicate is set up first and then returned. Just
  // waiting icons are compared: while one of wood is flying, another may queue.
  const bool waits = std::ranges::any_of(queue_, [&](const Handle<ResourceEmitter>& other) {
    return other && other->Type() == emitter.Type();
  });
  if (waits) return EmissionFinished(emitter);
  queue_.push_back(emitter);
  if (!releases_) releases_ = StartTask(HandleEmission());
}

Task ResourceAttractionManager::HandleEmission() {
  co_await Seconds(delayStartEmissionsBySeconds);
  while (!queue_.empty()) {
    const Handle<ResourceEmitter> next = queue_.front();
    queue_.pop_front();
    if (next) next->TriggerEmission();
    // With both times at 0.3, three icons leave after about 0.3, 0.6 and 0.9 seconds. The wait
    // follows the last one too, so an icon queued during it is still released by this loop and
    // keeps its distance.
    co_await Seconds(staggerEmissionsBySeconds);
  }
}

void ResourceAttractionManager::EmissionFinished(const ResourceEmitter& emitter) {
  emitter.Object().SetActive(false);
  pool_->ReturnToPool(emitter.Object());
}
