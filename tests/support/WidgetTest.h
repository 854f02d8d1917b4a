#pragma once

#include "engine/widgets/ScreenRay.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"
#include "support/Finger.h"

/// Plays with widgets that a scene file describes, on a screen of 1000 x 500 pixels. The templates
/// and pictures are those of the program.
class WidgetTest : public EngineTest {
 protected:
  WidgetTest();
  ~WidgetTest() override;

  /// Shows a list of objects on a canvas, and nothing else.
  void Show(const std::string& widgets);

  /// "password/field" is the field of the password. Null where there is none.
  static Handle<SceneObject> Search(std::string_view path, SceneObject::Inactive inactive);
  SceneObject& Named(std::string_view path) {
    return *Search(path, SceneObject::Inactive::Included);
  }
  template <class T>
  T& The(std::string_view name) {
    return *Named(name).Get<T>();
  }

  /// A point of a widget on the screen; (0, 0) is its lower left corner and (1, 1) the other.
  Vector2 On(std::string_view name, Vector2 part = {0.5f, 0.5f}) { return On(Named(name), part); }
  static Vector2 On(const SceneObject& widget, Vector2 part = {0.5f, 0.5f});

  void Tap(std::string_view name, Vector2 part = {0.5f, 0.5f}) { Tap(Named(name), part); }
  void Tap(const SceneObject& widget, Vector2 part = {0.5f, 0.5f});
  void Type(const std::string& text);
  void Hit(Key key, bool shift = false);

  Finger finger;
  std::string heard;  ///< what listeners have written down
};
