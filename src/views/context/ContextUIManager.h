#pragma once

#include "core/MonoSingleton.h"
#include "engine/math/Vector3.h"
#include "engine/objects/SceneEvent.h"
#include "engine/values/Global.h"
#include "views/context/ContextHandlers.h"

struct TouchGesture;

/// What happens to the selection, and around it.
enum class ContextChange {
  Enable,       // an object is selected
  Disable,      // it is no longer selected
  EnableThis,   // the selected object has changed
  DisableThis,  // another one has changed
  Active,       // the menus have appeared
  Inactive,
  Offscreen,    // the selected object's button has left the screen
  Moved,        // the selection is about to end, since the player has looked elsewhere
  CameraMoved,  // a step; without an object
  ItemSelected  // the player has chosen something in a menu; without an object
};

/// The building or place that the player has selected in the world, for all that appears or
/// withdraws then. The selection ends when he taps the ground or moves the camera away.
///
///   ContextUIManager::Instance->OnSelected(true, Object());
class ContextUIManager : public MonoSingleton<ContextUIManager> {
 public:
  /// How far the player may move the camera before the selection ends, in units of the world. It is
  /// also the length of a step.
  float cameraMoveDistanceToDisable = 2;
  SceneEvent<> serverWaitStarted, serverWaitComplete;

  /// For what isn't a ContextUIInstance. It subscribes when enabled, and takes that back when
  /// disabled.
  ContextHandlers<ContextChange, const Handle<SceneObject>&> Handlers;
  /// Comes before Disable, unless another object is selected in place of the former.
  static Global<Event<>> ContextUIDeselected;

  /// Whoever sets it puts the former value back: meanwhile nothing is selected or deselected.
  bool SelectionSuppressed = false;
  /// What was asked for last: to select something, or to end that.
  bool SelectionActive() const { return selectionActive_; }
  const Handle<SceneObject>& Selected() const { return selected_; }

  /// Takes the place of what is selected. Only that can be deselected.
  void OnSelected(bool selected, Handle<SceneObject> object);
  /// Tells again what is selected, or ends that.
  void OnEnabled(bool enabled) { OnSelected(enabled, selected_); }
  void ClearSelection();
  void OnUpdated(const Handle<SceneObject>& object);
  void OnActive(bool active, const Handle<SceneObject>& object);
  void OnItemSelected() { Handlers(ContextChange::ItemSelected, {}); }
  void BeginServerWait() { serverWaitStarted(); }
  void EndServerWait() { serverWaitComplete(); }

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  struct Seen {
    Handle<SceneObject> selected;
    Vector3 from;
    float size = 0;
    bool operator==(const Seen&) const = default;
  };

  void OnTap(const TouchGesture& tap);
  void Deselect();
  void WatchCamera(Vector3 camera, bool movesByItself);
  void WatchButton();
  bool HasMoved(Vector3 from, Vector3 to) const;

  Handle<SceneObject> selected_;
  Vector3 selectedFrom_;  // where the camera was then, or where it went by itself
  Vector3 lastStep_;
  Seen seen_;  // when the selection's button was looked for
  bool selectionActive_ = false, isActive_ = false, wasOffscreen_ = false;
};
