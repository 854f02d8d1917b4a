#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "ui/pages/GuiPageData.h"

class GuiPage;

/// How MenuSystem::MoveToPage goes to a page.
struct MenuMove {
  bool replaceCurrent = false;  ///< the way back does not lead over the present page
  bool flattenStack = false;    ///< there is no way back
  /// Otherwise a page that shows the very same record stays as it is.
  bool resetPageIfCurrent = true;
  Callback<void(GuiPage&)> whenShown;
};

/// Shows the full-screen pages, one at a time, and remembers the way back.
///
///   MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_vip});
///   MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map, MapParameters{tile}},
///                          {.flattenStack = true});
///
/// While the page is being loaded, the old one stays. A page that can't be loaded is left out.
class MenuSystem {
 public:
  /// Goes back to the page where it is on the way already, for an equal record. It then shows the
  /// record that it had.
  static void MoveToPage(const GuiPageData& page, const MenuMove& move = {});
  /// From the last page to `home`.
  static void MoveToPreviousPage();
  static void CloseAllPages();
  /// Forgets the way back.
  static void FlattenMenuStack();
  /// Leaves the nearest such page out of the way back; the first page of all stays.
  static void CullPage(GuiPageIdentifier identifier);

  /// Where every way back ends. None outside the game: the last page closes there.
  static Global<GuiPageIdentifier> home;

  /// None where no menu page is open.
  static GuiPageIdentifier CurrentlyOpenPage();
  static bool CanMoveBack();
  static bool Empty();
  static bool CanUseBackButton();
  /// Transparent, while a picture of it stands in for the page.
  static void RenderCurrent(bool visible);

  /// Remembers the page and the queued dialogs for the time of a detour.
  static void SaveSnapshot();
  /// Calls back at once where there is none.
  static void RestoreSnapshot(Callback<void()> whenDone = {});
  static void ForgetSnapshot();

  /// The first page opens; the last one was closed.
  static Global<Event<>> OnSystemOpened, OnSystemClosed;
  /// Another page shows, or the same one anew; None after closing.
  static Global<Event<GuiPageIdentifier>> OnPageChanged;

  /// For GuiPageLoader: pages that were used recently stay loaded.
  static bool IsOnRecentMenuList(GuiPageIdentifier identifier);
  static void RemoveFromRecentList(GuiPageIdentifier identifier);
  static void OnLoadFailed(GuiPageIdentifier identifier);
};
