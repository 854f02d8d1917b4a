#pragma once

#include "definitions/GameDefinitions.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "model/StateTest.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

/// Plays with the pages of the game, on a screen of 1280 x 720.
class PagesTest : public StateTest {
 protected:
  PagesTest() {
    Screen::size = Vector2{1280, 720};
    EXPECT_EQ(Load("s_gui"), "");
  }
  void OpenPage(GuiPageIdentifier page) {
    MenuSystem::MoveToPage({page});
    ASSERT_TRUE(Until(
        [=] { return MenuSystem::CurrentlyOpenPage() == page && !GuiPageLoader::IsLoading(); }));
    Frames(10, 0.05);
  }
  bool Shows(GuiPageIdentifier dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  /// As a hurried finger does, which doesn't wait until it has seen what came of the first tap.
  void TapTwice(Vector2 place, double secondsBetween) {
    for (int tap = 0; tap < 2; ++tap) {
      finger.Down(place);
      Frames(1);
      finger.Up();
      Frames(1);
      EXPECT_TRUE(Until(HearsAnswers()));
      Frames(1, secondsBetween);
    }
  }
  /// In place of what the field holds.
  void Enter(const std::string& field, const std::string& text) {
    Frames(10, 0.05);  // dialogs grow into their place
    The<InputField>(field).text = "";
    Tap(field);
    Type(text);
  }
};
