#pragma once

#include <vector>

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "ui/pages/GuiPageData.h"

class GuiPage;

/// Shows the pages that lie over the menus and stay while those change: bars, the map's panels.
///
///   OverlaySystem::ShowPage({GuiPageIdentifier::s_overlay_resource_bar});
class OverlaySystem {
 public:
  /// One that is open is reset, and keeps its parameters if it gets no new ones.
  static void ShowPage(const GuiPageData& page, Callback<void()> whenDone = {});
  /// One that is still being loaded does not open, unless it is asked for again.
  static void HidePage(GuiPageIdentifier identifier);
  static void HideAllPages();
  /// Hides all others.
  static void ShowOnlyPages(const std::vector<GuiPageIdentifier>& identifiers);

  static bool IsOpen(GuiPageIdentifier identifier);
  /// It is open, or will be once it is loaded.
  static bool IsWanted(GuiPageIdentifier identifier);
  /// In the order in which they were opened.
  static const std::vector<GuiPageIdentifier>& OpenPages();

  /// A suppressed page is hidden, and does not open until it is unsuppressed.
  static void SuppressPages(const std::vector<GuiPageIdentifier>& identifiers);
  static void UnsuppressPages(const std::vector<GuiPageIdentifier>& identifiers);
  static void UnsuppressPages();

  static bool CanUseBackButton();
  /// Transparent, while a picture of them stands in for the pages. Those over the dialogs stay.
  static void RenderCurrent(bool visible);
  /// The one that lies even over the dialogs, if there is one.
  static Handle<GuiPage> OverDialogs();

  /// An overlay was opened or reset.
  static Global<Event<GuiPageIdentifier>> OnOverlayChanged;
  /// One was hidden, or all were.
  static Global<Event<>> OnOverlayHidden;

  /// For GuiPageLoader.
  static void OnLoadFailed(GuiPageIdentifier identifier);
};
