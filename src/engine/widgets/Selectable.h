#pragma once

#include "engine/assets/Sprite.h"
#include "engine/input/PointerHandlers.h"
#include "engine/objects/Property.h"
#include "engine/values/Global.h"
#include "engine/widgets/Graphic.h"

/// A widget that the player can use: the base of buttons, toggles, sliders and text inputs. The one
/// that was pressed last has the focus.
class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectHandler,
                   public DeselectHandler {
 public:
  Property<bool> interactable{this, true};
  /// Shows whether the widget is pressed or disabled; unless the scene names one, it is the graphic
  /// on the same object. An image shows it by a picture, where there is one for that state;
  /// everything else by its tint.
  Handle<Graphic> target;
  Handle<Sprite> pressedSprite, disabledSprite;
  Colour pressedTint{0.8f, 0.8f, 0.8f, 1}, disabledTint{1, 1, 1, 0.4f};
  /// What stands on the target: it goes down by so many units while the widget is pressed, and has
  /// a tint of its own while it is disabled.
  Handle<RectTransform> label;
  float labelDrop = 0;
  Colour disabledLabelTint;

  /// The player has pressed a button or switched a toggle, which has told nobody yet.
  static Global<Event<const Selectable&>> Used;

  /// Interactable, and no group around it forbids its use.
  bool CanBeUsed() const;
  /// Takes the focus, as if the player had pressed it.
  void Select();
  bool IsSelected() const;
  /// A finger rests on it.
  bool IsPressed() const { return pressed_; }

  void OnPointerDown(PointerEventData& data) override;
  void OnPointerUp(PointerEventData& data) override;
  void OnSelect() override {}
  void OnDeselect(const PointerEventData*) override {}

  void ShowState();

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void* property) override;

  /// How an image and the label look while the widget is neither pressed nor disabled.
  virtual Handle<Sprite> RestingSprite() const { return {}; }
  virtual Colour LabelTint() const { return {}; }

 private:
  enum class State { Normal, Pressed, Disabled };
  void Show(State state) const;
  /// Whether the target is an image that has a picture for the state.
  bool ShowPicture(State state) const;

  bool pressed_ = false;
};
