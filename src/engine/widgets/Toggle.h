#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/widgets/Selectable.h"

class ToggleGroup;

/// Is on or off, and changes with each click. Whoever changes `on`, the player or code, the event
/// tells of it; code may also raise it by itself.
class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
 public:
  Property<bool> on{this};
  /// Of several toggles in one group at most one is on.
  Property<Handle<ToggleGroup>> group{this};
  /// When it is created, it takes the group on the object around it.
  bool joinsGroupAround = false;
  /// Seen while the toggle is on, or while it is off.
  Handle<Graphic> onMark, offMark;
  /// Of the label while the toggle is on.
  Colour onLabelTint;

  SceneEvent<bool> onValueChanged;

  void OnPointerClick(PointerEventData& data) override;
  void OnSubmit() override;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnDestroy() override;
  void OnChanged(const void* property) override;
  Colour LabelTint() const override { return on ? onLabelTint : Colour{}; }

 private:
  void Switch();
  void Join();
  void ShowMarks() const;

  Handle<ToggleGroup> joined_;
};
