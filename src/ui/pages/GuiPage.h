#pragma once

#include <vector>

#include "diagnostics/telemetry/NavigationCollector.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageData.h"

class Button;
class Canvas;
class CanvasGroup;
class GuiPageContent;
class Scene;

/// What is drawn over what. The steps between them are for effects and for
/// GuiPage::sortOrderOffset.
enum class GuiPageSortOrder {
  Background = 0,
  BackgroundParticle = 50,
  BackgroundOverlay = 100,
  Menu = 200,
  MenuParticle = 250,
  MenuOverlay = 300,
  Dialog = 400,
  DialogParticle = 450,
  DialogOverlay = 500
};

/// The root of a page's scene, as the page systems see it. The scene's name says which page it is;
/// its canvas and canvas group are on the same object. It stays loaded while it is hidden.
///
/// Only MenuSystem, DialogSystem and OverlaySystem show and hide pages. In a scene named
/// example_... it is none of theirs, and shows at once.
class GuiPage : public Component {
 public:
  PageCategory category{};  ///< for the metrics
  GuiPageSortOrder sortOrder = GuiPageSortOrder::Menu;
  int sortOrderOffset = 0;
  /// What the player sees. The scene has them inactive.
  std::vector<Handle<SceneObject>> objectsToActivate;

  /// Seconds that these stay after it was hidden, fading. Touches on them count for nothing.
  float fadesFor = 0;

  bool prohibitBackButtonUse = false;
  /// Of a menu page that leads back in its own way, or of an overlay over the dialogs: the device's
  /// back key presses it.
  Handle<Button> backButton;
  bool blockToastTriggering = false;  ///< no toast appears while it is open
  /// The player can't use it from the moment a menu, or a dialog, opens over it until all are
  /// closed.
  bool blockIfMenuVisible = false, blockIfDialogVisible = false;
  /// Shows only when every bundle is on the device; until then the player sees how far that is.
  bool requireAllAssetBundles = false;
  bool interruptsTutorial = false;
  /// New objects without a parent go to its scene while it is open.
  bool setAsActiveScene = false;

  bool doNotUnload = false;       ///< even when memory runs low
  bool doNotRunCleanup = false;   ///< opening it unloads no other pages
  bool unloadWhenHidden = false;  ///< as s_dialog_hero_level_up, which is costly to keep

  SceneEvent<> onShow, onHide, onReset;

  GuiPageIdentifier Identifier() const { return identifier_; }
  PageType Type() const { return type_; }
  bool IsOpen() const { return isOpen_; }
  const GuiPageParameters& Parameters() const { return parameters_; }
  /// The player was here before, by the same opening: he went back, or what lay over it was closed.
  bool IsComingBack() const { return isComingBack_; }

  void SetInteractable(bool interactable);
  /// Transparent, while a picture of it stands in for the page.
  void Render(bool visible);
  NavigationCollector::Page ForMetrics();

  /// Of a new opening. Where the page still has what it showed in that one, it comes back with it.
  static int NewOpening();
  void Show(const GuiPageData& page);
  void Hide();
  /// Missing parameters leave the present ones.
  void Reset(const GuiPageParameters& parameters);

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  bool IsExample() const;
  Task ShowOnceDownloaded();
  Task UnloadIfHidden();
  Task FadeAway();
  void EndFading();
  void ShowNow();
  void SetObjectsActive(bool active);
  void ListenToSystems(bool listen);
  void Use() { SetInteractable(true); }
  void Block() { SetInteractable(false); }
  template <class Hook>
  void TellContents(const Hook& hook);

  GuiPageIdentifier identifier_{};
  PageType type_{};
  Handle<Canvas> canvas_;
  Handle<CanvasGroup> group_;
  std::vector<Handle<GuiPageContent>> contents_;

  bool isOpen_ = false;
  bool isShown_ = false;  // its contents know that it is open
  bool isFading_ = false;
  bool isComingBack_ = false;
  GuiPageParameters parameters_;
  int opening_ = 0;
  int openingOfContents_ = 0;  // the one that they heard of last
  int newestOpening_ = 0;      // of all that they heard of
  TaskHandle download_, fading_;
  Handle<Scene> previousActiveScene_;
};
