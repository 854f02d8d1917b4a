#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/objects/SceneEvent.h"

class Text;

/// A choice of a DropDownBox, chosen by the button on its object. Its text is the first one below.
class DropDownBoxEntry : public Component, public DeselectHandler {
 public:
  SceneEvent<> onSelected;
  Callback<void()> onSelectedCallback;

  std::string GetText() const;
  void SetText(const std::string& text);

  /// What choosing it does: first it tells, then the box shows it.
  void OnSelected();

  void OnDeselect(const PointerEventData* touch) override;

 protected:
  void OnEnable() override;
};
