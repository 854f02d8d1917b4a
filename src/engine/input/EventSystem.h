#pragma once

#include "engine/input/PointerEventData.h"
#include "engine/values/Global.h"

class InputModule;

/// Gives the interface its pointer events while it is enabled: before the other components' updates
/// it lets one of the input modules on its object turn fingers and keys into them.
class EventSystem : public Component {
 public:
  /// The enabled one.
  static Global<Handle<EventSystem>> current;

  /// So many pixels a finger moves before a press becomes a drag.
  int dragThreshold = 10;

  /// What the keys go to.
  Handle<SceneObject> Selected() const { return selected_; }
  /// Tells the old one and the new one. `touch` is the press that caused it, if one did.
  void Select(Handle<SceneObject> object, const PointerEventData* touch = nullptr);

  bool IsOverInterface(int finger) const;
  // See InputModule.
  bool HasBeenSeen(const SceneObject& widget) const;
  void ForgetPress(const SceneObject& changed);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;
  int Order() const override { return -1000; }

 private:
  void Use(const Handle<InputModule>& module);

  Handle<InputModule> module_;
  Handle<SceneObject> selected_;
  bool selecting_ = false;
};
