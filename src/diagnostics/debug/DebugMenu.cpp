/*
 * Keeps the debug buttons in one flat list, each with the path of its menu, and shows those whose
 * path is open. The static functions change only that shared list and the open path, so they work
 * before a component exists. While shown, OnUpdate rebuilds entries_ from the list in each frame
 * and writes the texts to row objects that it reuses; a click on a row looks up its action in
 * entries_.
 */
#include "diagnostics/debug/DebugMenu.h"

#include "core/ResourceUtils.h"
#include "engine/input/Input.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"

MEMBERS(DebugMenu, shown, panel, column, button, ToggleMenu)

namespace {

struct DebugButton {
  std::string menuPath;  // of the menu that holds it; the root's is empty
  DebugMenu::TextCallback text;
  DebugMenu::Action callback;

  /// Of the menu that it opens, if it opens one.
  std::string FullPath() const { return menuPath.empty() ? text() : menuPath + "/" + text(); }
};

struct Menus {
  std::vector<DebugButton> buttons;
  std::string openPath;
};
Global<Menus> menus;

auto FindButton(const std::string& menuPath, const std::string& text) {
  return std::find_if(menus.buttons.begin(), menus.buttons.end(), [&](const DebugButton& button) {
    return button.menuPath == menuPath && button.text() == text;
  });
}

DebugMenu::Action Opening(const std::string& path) {
  return {kNoOwner, [path] { DebugMenu::ShowMenu(path); }};
}

/// Gives a menu its button in the menu above, and so on to the root.
void AddMenu(const std::string& path) {
  bool exists = std::any_of(menus.buttons.begin(), menus.buttons.end(),
                            [&](const DebugButton& button) { return button.FullPath() == path; });
  // AddButton and AddMenu call each other until this line stops them. A button in "Tests/Accounts"
  // adds "Accounts" to "Tests", then "Tests" to the root, whose empty path ends it; a menu that
  // already has its button ends it sooner.
  if (path.empty() || exists) return;
  auto [parent, name] = ResourceUtils::SplitPathAndName(path);
  DebugMenu::AddButton(std::string(parent), std::string(name), Opening(path));
}

}  // namespace

void DebugMenu::AddButton(const std::string& menuPath, const std::string& buttonText,
                          Action callback) {
  AddButton(menuPath, {kNoOwner, [buttonText] { return buttonText; }}, std::move(callback));
}

void DebugMenu::AddButton(const std::string& menuPath, TextCallback buttonText, Action callback) {
  // The match is with what the texts say now, not when they were added. On a match the old text
  // callback stays and only the action is replaced.
  auto same = FindButton(menuPath, buttonText());
  if (same != menus.buttons.end()) {
    same->callback = std::move(callback);
  } else {
    menus.buttons.push_back({menuPath, std::move(buttonText), std::move(callback)});
  }
  AddMenu(menuPath);
}

void DebugMenu::RemoveButton(const std::string& menuPath, const std::string& buttonText) {
  auto found = FindButton(menuPath, buttonText);
  if (found != menus.buttons.end()) menus.buttons.erase(found);
}

void DebugMenu::ShowMenu(const std::string& fullMenuPath) { menus.openPath = fullMenuPath; }

std::vector<DebugMenu::Entry> DebugMenu::OpenMenu() {
  std::vector<Entry> entries;
  if (menus.openPath.empty()) {
    entries.push_back({"Close", {this, &DebugMenu::ToggleMenu}});
  } else {
    auto parent = ResourceUtils::SplitPathAndName(menus.openPath).path;
    entries.push_back({"Back", Opening(std::string(parent))});
  }
  for (const DebugButton& button : menus.buttons) {
    if (button.menuPath == menus.openPath) entries.push_back({button.text(), button.callback});
  }
  return entries;
}

void DebugMenu::AddRow() {
  SceneObject& row = SceneObject::Clone(*button, column->GetTransform());
  // The index is taken before push_back, so it is the new row's own place. The action is looked up
  // at the click, because the same row stands for other entries later. The copy keeps it alive if
  // entries_ changes while it runs.
  row.Get<Button>()->onClick += {this, [this, index = rows_.size()] {
                                   Action action = entries_[index].action;
                                   action();
                                 }};
  rows_.push_back(row);
}

void DebugMenu::OnUpdate() {
  panel->SetActive(shown);
  if (!shown) return;
  entries_ = OpenMenu();
  while (rows_.size() < entries_.size()) AddRow();
  // Rows are hidden, not destroyed: with 8 rows and 3 entries, rows 3 to 7 wait for a longer menu.
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    rows_[i]->SetActive(i < entries_.size());
    if (i < entries_.size()) rows_[i]->GetInChildren<Text>()->text = entries_[i].text;
  }
}

void DebugMenu::OnSwipeRight(Vector2 start) {
  constexpr float kEdge = 30;
  constexpr std::size_t kFingers = 6;
  if (start.x < kEdge && Input::Touches().size() >= kFingers) shown = true;
}

void DebugMenu::OnRelease(Vector2 position) {
  constexpr float kEdge = 5;
  if (position.x < kEdge) shown = false;
}
