#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Where the player is once he has entered the game, until the city has a page: who plays, and in
/// which world.
class FirstPage : public GuiPageContent {
 public:
  Bindable<std::string> PlayerName, WorldName;

  void ShowAccount();

 protected:
  void OnEnable() override;
};
