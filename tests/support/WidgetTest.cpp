/*
 * Shows widgets in a scene made for the test and plays the user's part on them. The constructor
 * links shared parts of the content into the test's folder, and Show() writes the scene beside
 * them and loads it. Objects are found by path, and input is followed by a frame in which the
 * engine can take it in.
 */
#include "support/WidgetTest.h"

#include "engine/input/EventSystem.h"
#include "engine/widgets/Canvas.h"
#include "support/ContentFolder.h"

WidgetTest::WidgetTest() {
  for (const char* part :
       {"templates", "pictures", "fonts", "animations", "sounds", "sorting_layers.json"}) {
    auto from = ContentFolder() / part;
    if (std::filesystem::exists(from)) std::filesystem::create_symlink(from, folder / part);
  }
}

WidgetTest::~WidgetTest() { ResetProcess(); }  // before `heard` ends

void WidgetTest::Show(const std::string& widgets) {
  ResetProcess();
  Screen::size = Vector2{1000, 500};
  WriteContent("scenes/page.json", R"({"objects": [
      {"name": "events", "components": {"EventSystem": {}, "InputModule": {}}},
      {"name": "canvas", "rect": {}, "components": {"Canvas": {}, "CanvasRaycaster": {}},
       "children": [)" + widgets + "]}]}");
  ASSERT_EQ(Load("page"), "");
}

Handle<SceneObject> WidgetTest::Search(std::string_view path, SceneObject::Inactive inactive) {
  // Without a slash the whole path is the name. In "password/field" the slash is at 8, so
  // "password" is searched in all scenes and "field" below it.
  const std::size_t slash = std::min(path.find('/'), path.size());
  Handle<SceneObject> found;
  Scenes::VisitAll(inactive, [&](SceneObject& object) {
    if (object.name == path.substr(0, slash)) found = &object;
    return bool(found);
  });
  return slash < path.size() && found ? found->Find(path.substr(slash + 1)) : found;
}

Vector2 WidgetTest::On(const SceneObject& widget, Vector2 part) {
  const RectTransform& rect = *widget.GetTransform().AsRect();
  Rect area = rect.LocalRect();
  // With a lower corner of (-50, -20) and a size of (100, 40), the part (0.5, 0.5) gives the local
  // point (0, 0).
  return Canvas::ScreenPoint(rect, rect.LocalToWorld().Point(area.Min() + area.Size() * part));
}

void WidgetTest::Tap(const SceneObject& widget, Vector2 part) {
  while (EventSystem::current && !EventSystem::current->HasBeenSeen(widget)) Frames(1, 0.05);
  // The point is worked out after the waiting frames, as the widget may have moved in them.
  finger.Down(On(widget, part));
  Frames(1);
  finger.Up();
  Frames(1);
}

void WidgetTest::Type(const std::string& text) {
  Input::Take({.kind = InputEvent::Kind::Text, .text = text});
  Frames(1);
}

void WidgetTest::Hit(Key key, bool shift) {
  Input::Take({.kind = InputEvent::Kind::KeyDown, .key = key, .shift = shift});
  Frames(1);
}
