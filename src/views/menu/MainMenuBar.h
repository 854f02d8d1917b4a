#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Global.h"
#include "ui/pages/GuiPageContent.h"

class MenuDragHandler;
enum class GuiPageIdentifier : std::int32_t;

/// The bar over the city and the world map: it leads from one to the other and to all other pages,
/// which its drawer has. Opened with BooleanPageParameters of false, it is without the chat.
class MainMenuBar : public GuiPageContent {
 public:
  Handle<SceneObject> expandingChat;
  Handle<MenuDragHandler> menuDragHandler;  ///< the drawer

  Bindable<bool> AuctionIsEnabled, ArenaIsEnabled;
  /// Where its first button leads: from other pages, back to where the player came from.
  Bindable<bool> LeadsToCity;

  /// The player goes to the city or to the map.
  static Global<Event<GuiPageIdentifier>> OnMenuChange;
  /// The drawer is open.
  static Global<Bindable<bool>> MoreMenuVisible;

  // For the buttons. Those for the page that is shown lead back to the player's castle.
  void MoveToMainMap();
  void MoveToCityMap();
  void OpenAccountPage();
  void ToggleMoreMenu();
  void CloseMoreMenu();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDestroy() override { MoreMenuVisible = false; }
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters&) override { OnShow({}); }
  void OnHide(const GuiPageParameters&) override { CloseMoreMenu(); }

 private:
  void OnPageChanged(GuiPageIdentifier page);
  void ShowLinks();

  GuiPageIdentifier lastOpenPage_{};
};
