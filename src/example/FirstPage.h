#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

/// Where the player is once he has entered the game, until the city has a page: who plays, in which
/// world, and the examples of the kit.
class FirstPage : public GuiPageContent {
 public:
  /// Shown over the example that is open.
  Handle<SceneObject> leave;
  Bindable<std::string> PlayerName, WorldName;

  void ShowExample(const std::string& scene);
  void LeaveExample();
  void ShowAccount();

 protected:
  void OnEnable() override;
  void OnHide(const GuiPageParameters&) override { LeaveExample(); }

 private:
  std::string example_;
};
