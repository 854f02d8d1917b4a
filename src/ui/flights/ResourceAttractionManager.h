#pragma once

#include <deque>
#include <optional>

#include "core/MonoSingleton.h"
#include "core/scenes/GameObjectPool.h"
#include "engine/animation/Curve.h"
#include "engine/values/Global.h"
#include "ui/flights/EmittableResource.h"

/// An icon that flies from where a resource was gained to its counter.
class ResourceEmitter : public Component {
 public:
  Curve progressCurve;  ///< how much of the way is done when; it arrives at the curve's end
  Curve scaleCurve;

  /// An icon sets out; counters begin to count up.
  static Global<Event<Resources>> onResourceEmission;

  void SetUp(const EmittableResource& from);
  Resources Type() const { return type_; }
  /// Back into the pool at its end.
  void TriggerEmission();

 private:
  Task Emission();
  void Finish();

  Resources type_{};
};

/// Lets icons of gained resources fly one after the other. Of each resource one waits at most.
class ResourceAttractionManager : public MonoSingleton<ResourceAttractionManager> {
 public:
  Handle<SceneObject> resourceEmitterPrefab;
  Handle<Transform> emitterPoolParent;  ///< inactive
  float delayStartEmissionsBySeconds = 0.3f, staggerEmissionsBySeconds = 0.3f;

  void QueueEmission(const EmittableResource& resource);
  void EmissionFinished(const ResourceEmitter& emitter);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  Task HandleEmission();

  std::optional<GameObjectPool> pool_;
  std::deque<Handle<ResourceEmitter>> queue_;
  TaskHandle releases_;
};
