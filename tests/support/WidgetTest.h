#pragma once

#include "engine/widgets/ScreenRay.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"
#include "support/Finger.h"

/// Plays with widgets that a scene file describes, on a screen of 1000 x 500 pixels. The templates
/// and pictures are those of the program.
class WidgetTest : public EngineTest {
 protected:
  WidgetTest() {
    for (const char* part :
         {"templates", "pictures", "fonts", "animations", "sounds", "sorting_layers.json"}) {
      auto from = std::filesystem::path(CONTENT_FOLDER) / part;
      if (std::filesystem::exists(from)) std::filesystem::create_symlink(from, folder / part);
    }
  }

  ~WidgetTest() override { ResetProcess(); }  // before `heard` ends

  /// Shows a list of objects on a canvas, and nothing else.
  void Show(const std::string& widgets) {
    ResetProcess();
    Screen::size = Vector2{1000, 500};
    WriteContent("scenes/page.json", R"({"objects": [
      {"name": "events", "components": {"EventSystem": {}, "InputModule": {}}},
      {"name": "canvas", "rect": {}, "components": {"Canvas": {}, "CanvasRaycaster": {}},
       "children": [)" + widgets + "]}]}");
    ASSERT_EQ(Load("page"), "");
  }

  /// "password/field" is the field of the password. Null where there is none.
  static Handle<SceneObject> Search(std::string_view path, SceneObject::Inactive inactive) {
    const std::size_t slash = std::min(path.find('/'), path.size());
    Handle<SceneObject> found;
    Scenes::VisitAll(inactive, [&](SceneObject& object) {
      if (object.name == path.substr(0, slash)) found = &object;
      return bool(found);
    });
    return slash < path.size() && found ? found->Find(path.substr(slash + 1)) : found;
  }
  SceneObject& Named(std::string_view path) {
    return *Search(path, SceneObject::Inactive::Included);
  }
  template <class T>
  T& The(std::string_view name) {
    return *Named(name).Get<T>();
  }

  /// A point of a widget on the screen; (0, 0) is its lower left corner and (1, 1) the other.
  Vector2 On(std::string_view name, Vector2 part = {0.5f, 0.5f}) { return On(Named(name), part); }
  static Vector2 On(const SceneObject& widget, Vector2 part = {0.5f, 0.5f}) {
    const RectTransform& rect = *widget.GetTransform().AsRect();
    Rect area = rect.LocalRect();
    return rect.LocalToWorld().Point(area.Min() + area.Size() * part).XY();
  }

  void Tap(std::string_view name, Vector2 part = {0.5f, 0.5f}) { Tap(Named(name), part); }
  void Tap(const SceneObject& widget, Vector2 part = {0.5f, 0.5f}) {
    finger.Down(On(widget, part));
    Frames(1);
    finger.Up();
    Frames(1);
  }
  void Type(const std::string& text) {
    Input::Take({.kind = InputEvent::Kind::Text, .text = text});
    Frames(1);
  }
  void Hit(Key key, bool shift = false) {
    Input::Take({.kind = InputEvent::Kind::KeyDown, .key = key, .shift = shift});
    Frames(1);
  }

  Finger finger;
  std::string heard;  ///< what listeners have written down
};
