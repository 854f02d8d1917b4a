/*
 * A fixture that loads widgets as a scene of their own and finds the cards in their grids by
 * inventory id.
 */
#pragma once

#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "support/ContentFolder.h"
#include "views/cards/CardView.h"

/// Shows widgets in the game, on a screen of 1280 x 720.
class CardsPageTest : public StateTest {
 protected:
  // Takes the children of the canvas as JSON. The content folder points to the test's own folder
  // just while the page is written and loaded; s_gui comes from the usual one, which is set again
  // at the end.
  void ShowPage(const std::string& widgets) {
    ASSERT_EQ(Load("s_gui"), "");
    Folders::content = folder;
    Screen::size = Vector2{1280, 720};
    WriteContent("scenes/page.json", R"({"objects": [
      {"name": "canvas", "rect": {}, "components": {"Canvas": {}, "CanvasRaycaster": {}},
       "children": [)" + widgets + "]}]}");
    ASSERT_EQ(Load("page"), "");
    Folders::content = ContentFolder();
    Frames(2);
  }

  static Ref<Monster> Owned(const std::string& id) {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real)[id];
  }
  /// Whose view shows it in the grid.
  void TapCard(const std::string& id) {
    for (const Handle<CardView>& view : Named("monsters/grid").GetAllInChildren<CardView>()) {
      if (!view->Item() || view->Item()->InventoryId != id) continue;
      // Tap() looks for a name, so the view gets one that no other card has.
      view->Object().name = "card " + id;
      return Tap("card " + id);
    }
    FAIL() << id << " is not shown";
  }
  /// Of the cards in the grid, in their order.
  std::string Shown(const std::string& inventory = "monsters") {
    // Each id is followed by a space, the last one too: "m1 m2 ".
    std::string ids;
    for (const Handle<CardView>& view : Named(inventory + "/grid").GetAllInChildren<CardView>()) {
      if (view->Item()) ids += view->Item()->InventoryId + " ";
    }
    return ids;
  }
};
