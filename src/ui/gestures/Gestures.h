#pragma once

#include "engine/math/Vector2.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Log.h"

// Points are pixels from the screen's lower left. Offsets and velocities are parts of the screen's
// size, so that they mean the same on every device.

/// A finger that tapped, holds still or begins to drag.
struct TouchGesture {
  Vector2 position;             ///< where it went down
  Handle<SceneObject> blocker;  ///< what lies there and is tagged "Gesture Blocker"
  /// A finger is on the interface or went down there: the world leaves it alone.
  bool overInterface = false;
};

/// One frame of a drag, by one finger or several that move together.
struct DragGesture {
  Vector2 offset;  ///< since the last frame
  Vector2 start;   ///< where the fingers went down; by the first step they may be far from there
  Vector2 position;
  Handle<SceneObject> blocker;  ///< as in TouchGesture, from where the drag began
  bool overInterface = false;
  bool first = false;
  /// Set by the listener that drags something along: the interface hears no more of a finger that
  /// does, until it is lifted.
  bool used = false;
  /// Set by the listener whose thing one finger carries. Until that one is lifted, others count for
  /// nothing, and the world rests.
  bool carries = false;
};

struct ReleaseGesture {
  Vector2 velocity;  ///< per second
  Vector2 position;
  bool overInterface = false;
  bool cancelled = false;  ///< nobody let go: a call or another program took the screen
};

enum class SwipeDirection { Up, Down, Left, Right };

struct SwipeGesture {
  SwipeDirection direction{};
  Vector2 start, end;
  bool overInterface = false;
};

struct PinchGesture {
  float ratio = 1;  ///< of the fingers' distance to that at the start
  Vector2 centre;   ///< in parts of the screen's size
  bool overInterface = false;
};

/// What the player's fingers do, for the world and for whatever follows a finger:
///
///   void MapView::OnEnable() { Listen(Gestures::Taps, &MapView::OnTap); }
///
///   void MapView::OnTap(const TouchGesture& tap) {
///     if (tap.overInterface || tap.blocker) return;
///     Select(tap.position);
///   }
///
/// Everybody hears of every gesture and decides by `overInterface` and `blocker` whether it is
/// meant. They come after all updates of a frame. An error in a listener is logged; those after it
/// miss that one gesture.
class Gestures {
 public:
  static Global<Event<const TouchGesture&>> Taps;
  static Global<Event<const TouchGesture&>> Holds;    ///< too long for a tap; once for each finger
  static Global<Event<const TouchGesture&>> Touches;  ///< before the first step of a drag
  static Global<Event<DragGesture&>> Drags;           ///< every frame, moving or not
  static Global<Event<const ReleaseGesture&>> Releases;
  static Global<Event<const SwipeGesture&>> Swipes;
  static Global<Event<const PinchGesture&>> PinchStarts, Pinches, PinchEnds;

  /// Take the place of the ones above while something lies over the world: see
  /// GestureMonitor::Use3DRays.
  static Global<Event<const TouchGesture&>> Taps3D, Holds3D, Touches3D;
  static Global<Event<DragGesture&>> Drags3D;

  template <class Gesture>
  static void Raise(const Event<Gesture&>& event, Gesture& gesture) {
    Guarded([] { return std::string("A gesture's listener"); }, [&] { event(gesture); });
  }
};
