#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/assets/Sprite.h"
#include "engine/math/Rect.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// A widget that shows an amount of something, from which an icon of it can fly to its counter.
class EmittableResource : public Component {
 public:
  Bindable<ResourceAmount> EmitterResourceAmount;  ///< without a type nothing flies

  /// On the screen, in pixels.
  virtual Vector2 EmitterPosition() const;
  /// In the units of the interface.
  virtual Vector2 EmitterSize() const;
  /// The picture on its object.
  Handle<Sprite> GetSprite() const;
};

/// Lets everything on its object and below fly that can.
class QueueEmittableResources : public Component {
 public:
  void Queue();
};
