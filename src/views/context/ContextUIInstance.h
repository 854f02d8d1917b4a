#pragma once

#include "engine/objects/SceneEvent.h"
#include "views/context/ContextUIManager.h"

/// Lets the scene say what a menu or sign in the world does when something is selected. The events
/// that end in "ThisEvent" are for those that hang below the object in question. When one of them
/// is disabled, the selection ends.
///
///   "ContextUIInstance": { "OnContextEnableThisEvent": ["menu:Show"],
///                          "OnContextDisableThisEvent": ["menu:Hide"] }
class ContextUIInstance : public Component {
 public:
  SceneEvent<> OnContextEnableEvent, OnContextDisableEvent;
  SceneEvent<> OnContextEnableThisEvent, OnContextDisableThisEvent;
  SceneEvent<> OnContextActiveEvent, OnContextInactiveEvent;
  SceneEvent<> OnContextOffscreenEvent, OnContextMovedEvent;
  SceneEvent<> OnCameraMovedEvent, OnContextItemSelectedEvent;
  SceneEvent<> OnBecameEnabled, OnBecameDisabled;
  /// The camera's steps count only while the player drags it.
  bool ignoreInertia = false;

  // For the scene's events.
  void OnActive();
  void OnInactive();
  void OnEnabled();
  void OnDisabled();
  void OnItemSelected();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnContext(ContextChange change, const Handle<SceneObject>& object);
  bool BelongsTo(const Handle<SceneObject>& object) const;
  bool HearsCamera() const;
};

/// Puts a menu to the side of the screen where there is room beside what is selected.
class ContextUIPlacement : public Component {
 public:
  Handle<Transform> UIRoot;
  Vector2 LeftOffset, RightOffset;  ///< its places below its parent

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnContext(ContextChange change, const Handle<SceneObject>& object);
};
