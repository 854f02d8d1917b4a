#pragma once

#include "session/ConnectToServer.h"
#include "ui/lists/ListView.h"
#include "ui/pages/GuiPageContent.h"

class WorldListView : public ListView<ConnectToServer> {};

/// Lists the worlds where the player has to choose one. The rows are there while the page is shown.
class LandingPage : public GuiPageContent {
 public:
  Handle<WorldListView> worlds;  // the scene sets it
  Bindable<bool> IsLooking;      // for worlds

  void RefreshWorldServerList();
  void ReturnToLoginScreen();

 protected:
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override { worlds->Populate(0); }

 private:
  void PopulateWorldServerList();
};
