#pragma once

#include <vector>

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "ui/pages/GuiPageData.h"

class GuiPage;

/// How DialogSystem opens a dialog.
struct DialogOptions {
  Callback<void(GuiPage&)> whenLoaded{};  ///< just before it shows for the first time
  bool applyBackgroundProcess = true;     ///< what lies behind it is blurred
};

/// Shows the dialogs over the menu pages, one at a time; the others wait in a queue.
///
///   DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_vip_rules});
///
/// Closing a dialog brings the next one. A dialog that another was shown in front of comes back
/// after it. One that can't be loaded is left out.
class DialogSystem {
 public:
  /// In front of all others. Does nothing for the very record that is shown.
  static void ShowPage(const GuiPageData& page, const DialogOptions& options = {});
  /// After all others.
  static void EnqueuePage(const GuiPageData& page, const DialogOptions& options = {});
  /// Next after the present one.
  static void EnqueuePageAfterCurrent(const GuiPageData& page, const DialogOptions& options = {});

  /// With a page: only if that one is shown.
  static void CloseCurrentPage(GuiPageIdentifier onlyThis = {});
  /// The system's own messages stay, unless told otherwise.
  static void CloseAllPages(bool includeSystemDialogs = false);
  /// The same, but those stay in which the player has written something.
  static void CloseUnwrittenPages();
  /// The one that was opened with that very record, wherever it waits.
  static void ClosePage(const GuiPageParameters& parameters);
  /// Those that wait, too.
  static void ClosePages(const std::vector<GuiPageIdentifier>& identifiers);
  /// Takes it out of those that wait.
  static void CullPage(GuiPageIdentifier identifier);

  /// A suppressed page closes, and does not open until it is unsuppressed.
  static void SuppressPages(const std::vector<GuiPageIdentifier>& identifiers);
  static void UnsuppressPages(const std::vector<GuiPageIdentifier>& identifiers);
  static void UnsuppressPages();

  /// While the game isn't ready, new dialogs wait; those that were in the queue still show.
  static void SetReady(bool ready);
  static bool ReadyToShow();

  /// None where no dialog is open.
  static GuiPageIdentifier CurrentlyOpenPage();
  static int PageCount();
  static bool Empty() { return PageCount() == 0; }
  /// Shown or waiting.
  static bool PageIsOpen(GuiPageIdentifier identifier);
  /// Whether a dialog with that very record is shown or will be.
  static bool PageIsOpen(const GuiPageParameters& parameters);
  /// All in the queue, the shown one last.
  static std::vector<GuiPageData> GetAllPageDatas();
  /// The dialog in front wants what lies behind it blurred.
  static bool ApplyBackgroundProcess();
  /// The shown dialog is closed, and only stays until the next one is loaded.
  static bool IsClosing();
  static bool CanUseBackButton();
  /// Transparent, while a picture of it stands in for the page.
  static void RenderCurrent(bool visible);

  /// The first dialog opens; the last one was closed.
  static Global<Event<>> OnSystemOpened, OnSystemClosed;
  /// The new page and the old one. The new one is None after the last, the old one where there was
  /// none or the shown dialog was reset.
  static Global<Event<GuiPageIdentifier, GuiPageIdentifier>> OnPagesUpdated;
  /// A dialog was closed, or covered by another.
  static Global<Event<>> OnPageClosed;

  /// For GuiPageLoader.
  static void OnLoadFailed(GuiPageIdentifier identifier);
};
