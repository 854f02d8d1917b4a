#pragma once

#include <vector>

#include "core/MonoSingleton.h"
#include "engine/math/Vector2.h"
#include "engine/values/Callback.h"

/// A menu of actions for developers, one level at a time. Any part of the game puts its own there,
/// under a path such as "Tests/Accounts"; without the component they are kept and not shown.
class DebugMenu : public MonoSingleton<DebugMenu> {
 public:
  using Action = Callback<void()>;
  using TextCallback = Callback<std::string()>;

  /// A button with that text gets the new action, if the menu has one.
  static void AddButton(const std::string& menuPath, const std::string& buttonText,
                        Action callback);
  /// For a text that changes while the button is there.
  static void AddButton(const std::string& menuPath, TextCallback buttonText, Action callback);
  static void RemoveButton(const std::string& menuPath, const std::string& buttonText);
  static void ShowMenu(const std::string& fullMenuPath);

  bool shown = false;
  Handle<SceneObject> panel;   ///< there while the menu is shown
  Handle<SceneObject> column;  ///< holds the buttons
  Handle<SceneObject> button;  ///< what they are made from

  void ToggleMenu() { shown = !shown; }

  /// For the gestures: six fingers pull the menu out of the left edge, and one pushes it back.
  void OnSwipeRight(Vector2 start);
  void OnRelease(Vector2 position);

 protected:
  void OnUpdate() override;

 private:
  struct Entry {
    std::string text;
    Action action;
  };
  std::vector<Entry> OpenMenu();
  void AddRow();

  std::vector<Entry> entries_;  // what the rows stand for
  std::vector<Handle<SceneObject>> rows_;
};
