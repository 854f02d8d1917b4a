#pragma once

#include "engine/values/Counted.h"

/// Tells the holders of a thing whether it is still there.
struct Life : Counted {
  bool over = false;

  /// The life of no thing at all: over from the start.
  static const CountedPtr<Life>& None();
  /// The life of what never ends.
  static const CountedPtr<Life>& Endless();
};

/// Base of everything that handles and callbacks may point to. They turn empty when it dies.
/// For the frame's thread only.
class Trackable {
 public:
  Trackable() = default;
  Trackable(const Trackable&) {}  // a copy has a life of its own
  Trackable& operator=(const Trackable&) { return *this; }

  const CountedPtr<Life>& LifeOf() const {
    if (!life_) life_ = new Life;
    return life_;
  }

 protected:
  ~Trackable() {
    if (life_) life_->over = true;
  }

  /// Handles and callbacks turn empty now; the thing itself may still have work to do.
  void EndLife() {
    if (!life_) life_ = Life::None();
    life_->over = true;
  }
  /// They find the thing again, for as long as it ends its work.
  void ResumeLife() {
    if (life_ == Life::None()) life_ = {};
    if (life_) life_->over = false;
  }
  bool LifeIsOver() const { return life_ && life_->over; }

 private:
  mutable CountedPtr<Life> life_;
};
