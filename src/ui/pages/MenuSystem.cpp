/*
 * Keeps the full-screen pages as a stack whose last entry is the page wanted, and apart from it a
 * record of what is on screen. Moving first edits the stack and then asks GuiPageLoader for the
 * last page; its callback runs Change through the change queue, which shows whatever is last by
 * then. The two may therefore differ while a page loads, and a flag marks that a showing is still
 * due. Snapshots come back by the same path.
 */
#include "ui/pages/MenuSystem.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "core/ResourceUtils.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/ChangeQueue.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/TutorialFacts.h"

Global<Event<>> MenuSystem::OnSystemOpened, MenuSystem::OnSystemClosed;
Global<Event<GuiPageIdentifier>> MenuSystem::OnPageChanged;
Global<GuiPageIdentifier> MenuSystem::home;

namespace {

constexpr std::size_t kRecentMenus = 8;
constexpr std::size_t kRecentMenusInLittleMemory = 5;

struct Snapshot {
  std::optional<GuiPageData> menuPage;
  std::vector<GuiPageData> dialogs;  // the shown one last
};

struct State {
  std::vector<GuiPageData> stack;  // the way here; the last one is shown, or being loaded
  GuiPageData shown;
  Handle<GuiPage> shownPage;
  bool isOpen = false;
  bool toShow = false;                    // the last of the stack, also where it shows already
  std::vector<GuiPageIdentifier> recent;  // the latest last
  std::optional<Snapshot> snapshot;
  ChangeQueue changes;
};
Global<State> state;

// Stricter than the comparison that searches the stack: equal records that were made separately
// differ here, while two empty ones are the same.
bool IsSame(const GuiPageData& a, const GuiPageData& b) {
  return a.identifier == b.identifier && a.parameters.IsSameAs(b.parameters);
}

void HideShown() {
  // Emptied before Hide runs, so that nothing called from there finds the page as the shown one.
  Handle<GuiPage> page = std::exchange(state.shownPage, {});
  if (page) page->Hide();
}

void Close() {
  if (!state.isOpen) return;
  HideShown();
  state.shown = {};
  state.isOpen = false;
  ChangeQueue::Raise(MenuSystem::OnSystemClosed);
  ChangeQueue::Raise(MenuSystem::OnPageChanged, GuiPageIdentifier::None);
  NavigationCollector::OnPageEntered({}, false);
}

void FreeMemory(const GuiPage& page) {
  const MemoryManagement management = GuiPageLoader::memoryManagement;
  // Relies on the order of the enum. The page's own flag spares only the other pages from
  // unloading; unused assets are still freed from Normal upwards.
  if (management >= MemoryManagement::Moderate && !page.doNotRunCleanup) {
    GuiPageLoader::RemoveExcessUIPages();
  }
  if (management != MemoryManagement::None) ResourceUtils::FreeUpMemory();
}

void Show(GuiPage& page) {
  // A copy, since the calls below may lead to changes of the stack.
  const GuiPageData target = state.stack.back();
  state.toShow = false;
  HideShown();
  if (!std::exchange(state.isOpen, true)) ChangeQueue::Raise(MenuSystem::OnSystemOpened);
  state.shown = target;
  state.shownPage = page;
  page.Show(state.shown);
  ChangeQueue::Raise(MenuSystem::OnPageChanged, state.shown.identifier);
  NavigationCollector::OnPageEntered(page.ForMetrics(), false);
  FreeMemory(page);
}

// Looks at the last page, not at the one that has just been loaded. If B and then C are asked for
// and B arrives first, C is last but missing, so nothing happens until C's own callback.
void Change() {
  if (state.stack.empty()) return Close();
  Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(state.stack.back().identifier);
  if (page && state.toShow) Show(*page);
}

/// Shows the last page of the stack, once it is loaded.
void LoadLast(const Callback<void(GuiPage&)>& whenShown = {}) {
  // The stack must not be empty here.
  const GuiPageIdentifier identifier = state.stack.back().identifier;
  state.toShow = true;
  MenuSystem::RemoveFromRecentList(identifier);
  state.recent.push_back(identifier);
  GuiPageLoader::StartBackgroundProcesses(false);
  auto show = [whenShown](GuiPage& loaded) {
    auto tell = [whenShown, page = Handle<GuiPage>(loaded)] {
      if (page) whenShown(*page);
    };
    state.changes.Run(&Change, {kNoOwner, tell});
  };
  GuiPageLoader::LoadPage(identifier, {kNoOwner, show});
}

}  // namespace

void MenuSystem::MoveToPage(const GuiPageData& page, const MenuMove& move) {
  const bool shows = state.shownPage && !state.toShow && IsSame(state.shown, page);
  if (move.flattenStack) state.stack.clear();
  auto& stack = state.stack;
  // Searches from the end, so the nearest match counts. With A, B, C, D and a move to B, base()
  // points at C: C and D go, B stays with its old record, and replaceCurrent has no effect.
  if (auto known = std::find(stack.rbegin(), stack.rend(), page); known != stack.rend()) {
    stack.erase(known.base(), stack.end());
  } else {
    if (move.replaceCurrent && !stack.empty()) stack.pop_back();
    stack.push_back(page);
  }
  // The stack has been cut by now, so flattening works even where the page itself stays untouched.
  if (shows && !move.resetPageIfCurrent) return move.whenShown(*state.shownPage);
  stack.back().opening = GuiPage::NewOpening();
  LoadLast(move.whenShown);
}

void MenuSystem::MoveToPreviousPage() {
  if (!CanMoveBack()) {
    if (home == GuiPageIdentifier::None) return CloseAllPages();
    if (CurrentlyOpenPage() != home) MoveToPage({home}, {.flattenStack = true});
    return;
  }
  state.stack.pop_back();
  // With A shown and B still loading, going back leaves A last. Clearing the flag keeps B's late
  // callback from showing A a second time.
  const bool neverLeft = state.shownPage && IsSame(state.shown, state.stack.back());
  if (neverLeft) {
    state.toShow = false;  // the next page was still being loaded
  } else {
    LoadLast();
  }
}

void MenuSystem::CloseAllPages() {
  // The empty stack is what tells Change to close, also when a page arrives later.
  state.stack.clear();
  state.changes.Run(&Change);
}

void MenuSystem::FlattenMenuStack() {
  if (!state.stack.empty()) state.stack.erase(state.stack.begin(), state.stack.end() - 1);
}

void MenuSystem::CullPage(GuiPageIdentifier identifier) {
  if (identifier == CurrentlyOpenPage()) return;
  auto& stack = state.stack;
  // For four entries this visits 3, 2 and 1; index 0 is never reached, and an empty stack ends at
  // once.
  for (std::size_t i = stack.size(); i-- > 1;) {
    if (stack[i].identifier != identifier) continue;
    stack.erase(stack.begin() + std::ptrdiff_t(i));
    return;
  }
}

GuiPageIdentifier MenuSystem::CurrentlyOpenPage() { return state.shown.identifier; }
bool MenuSystem::CanMoveBack() { return state.stack.size() > 1; }
bool MenuSystem::Empty() { return state.stack.empty(); }

bool MenuSystem::CanUseBackButton() {
  const bool prohibited = state.shownPage && state.shownPage->prohibitBackButtonUse;
  const bool leadsHome = home != GuiPageIdentifier::None && CurrentlyOpenPage() != home;
  const bool leadsBack =
      CanMoveBack() || leadsHome || (state.shownPage && state.shownPage->backButton);
  return leadsBack && !prohibited && !TutorialFacts::BlocksInterface();
}

void MenuSystem::RenderCurrent(bool visible) {
  if (state.shownPage) state.shownPage->Render(visible);
}

void MenuSystem::SaveSnapshot() {
  Snapshot snapshot{.dialogs = DialogSystem::GetAllPageDatas()};
  // The wanted page, even if it is still being loaded.
  if (!Empty()) snapshot.menuPage = state.stack.back();
  state.snapshot = std::move(snapshot);
}

void MenuSystem::RestoreSnapshot(Callback<void()> whenDone) {
  if (!state.snapshot) return whenDone();
  const Snapshot snapshot = *state.snapshot;
  DialogSystem::CloseAllPages();
  // Holds copies, because it may run long after this call, when the menu page has been loaded and
  // the stored snapshot may be gone.
  auto restoreDialogs = [snapshot, whenDone] {
    for (const GuiPageData& dialog : snapshot.dialogs) {
      if (DialogSystem::PageIsOpen(dialog.identifier)) continue;
      dialog.parameters.Restore();
      DialogSystem::ShowPage(dialog);
    }
    whenDone();
  };
  if (!snapshot.menuPage) return restoreDialogs();
  snapshot.menuPage->parameters.Restore();
  // Takes the place of the detour's page, or goes back to the saved one if it is still on the
  // stack. The snapshot itself stays until it is forgotten or overwritten.
  MoveToPage(*snapshot.menuPage, {.replaceCurrent = true, .whenShown = {kNoOwner, restoreDialogs}});
}

void MenuSystem::ForgetSnapshot() { state.snapshot.reset(); }

bool MenuSystem::IsOnRecentMenuList(GuiPageIdentifier identifier) {
  const bool littleMemory = GuiPageLoader::memoryManagement == MemoryManagement::Aggressive;
  // Bounded by the size, so the search can't start before the beginning: of ten entries the last
  // eight count, of three all three.
  const std::size_t count =
      std::min(state.recent.size(), littleMemory ? kRecentMenusInLittleMemory : kRecentMenus);
  return std::find(state.recent.end() - std::ptrdiff_t(count), state.recent.end(), identifier) !=
         state.recent.end();
}

void MenuSystem::RemoveFromRecentList(GuiPageIdentifier identifier) {
  std::erase(state.recent, identifier);
}

void MenuSystem::OnLoadFailed(GuiPageIdentifier identifier) {
  auto& stack = state.stack;
  const bool wasLast = !stack.empty() && stack.back().identifier == identifier;
  std::erase_if(stack, [&](const GuiPageData& page) { return page.identifier == identifier; });
  RemoveFromRecentList(identifier);
  // If another page is last, its loading goes on; if no page is open, there is none to return to.
  if (!wasLast || !state.isOpen) return;
  state.toShow = false;
  // The shown page has to be last again. If B was to replace A and fails, the stack is empty and A
  // is put back; if A was still below B, it is last already.
  if (stack.empty() || !IsSame(stack.back(), state.shown)) stack.push_back(state.shown);
}
