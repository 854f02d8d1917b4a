#pragma once

#include "engine/objects/Property.h"
#include "engine/objects/RectTransform.h"

/// Fades all widgets below it together, and decides whether the player can use them. What it has
/// faded out takes no touches, unless it swallows them.
class CanvasGroup : public Component {
 public:
  float opacity = 1;
  /// Otherwise buttons and the like below are disabled.
  Property<bool> interactable{this, true};
  /// Otherwise touches go through everything below.
  bool catchesTouches = true;
  /// Touches end here, and nothing below hears of them.
  bool swallowsTouches = false;

  /// Touches meet what is below.
  bool IsInTheWay() const { return swallowsTouches || (catchesTouches && opacity > 0); }

  /// The object and all below it only show something. It gets a group if it has none.
  static void LetTouchesThrough(SceneObject& object);
  /// Whether no group disables the widget.
  static bool LetUse(const Component& widget);
  /// What hears of a touch on the widget: a group around it may swallow that.
  static SceneObject& TouchedAt(const Component& widget);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void*) override { ShowStates(); }

 private:
  void ShowStates() const;
};
