/*
 * Keeps dialogs in a queue whose front entry belongs on the screen, and moves the screen towards
 * it. Calls that open or close edit the queue; where this concerns the front, ShowFirst loads its
 * page and Change swaps it in, raising the events on the way. The old dialog stays visible until
 * that load is over, so the shown entry and the front can differ for a while. Change runs through
 * a ChangeQueue, so a call made by a listener during a swap leads to another pass instead of a
 * nested one.
 */
#include "ui/pages/DialogSystem.h"

#include <algorithm>
#include <deque>

#include "core/ResourceUtils.h"
#include "engine/values/Ref.h"
#include "engine/widgets/InputField.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/ChangeQueue.h"
#include "ui/pages/GUILockout.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/TutorialFacts.h"

Global<Event<>> DialogSystem::OnSystemOpened, DialogSystem::OnSystemClosed,
    DialogSystem::OnPageClosed;
Global<Event<GuiPageIdentifier, GuiPageIdentifier>> DialogSystem::OnPagesUpdated;

namespace {

struct Dialog {
  GuiPageData page;
  DialogOptions options;
  // Set by ShowPage alone, and cleared once the dialog moves up because another closed.
  bool waitsForReady = false;
  bool isLoading = false;
  bool isLoaded = false;  // with what lies behind it
};

struct State {
  std::deque<Ref<Dialog>> queue;  // the first one is shown, or being loaded
  // May lag behind the queue: it differs from the front while that loads, and is missing from the
  // queue once closed.
  Ref<Dialog> shown;
  Handle<GuiPage> shownPage;
  std::vector<GuiPageIdentifier> suppressed;
  bool ready = true;
  ChangeQueue changes;
};
Global<State> state;

bool Contains(const std::vector<GuiPageIdentifier>& list, GuiPageIdentifier identifier) {
  return std::find(list.begin(), list.end(), identifier) != list.end();
}

bool IsSystemDialog(const Dialog& dialog) {
  return dialog.page.identifier == GuiPageIdentifier::s_dialog_general_info;
}

bool IsWrittenIn(const Dialog& dialog) {
  const Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(dialog.page.identifier);
  return page && std::ranges::any_of(page->Object().GetAllInChildren<InputField>(),
                                     [](const auto& field) { return field->IsPlayers(); });
}

Ref<Dialog> First() { return state.queue.empty() ? Ref<Dialog>() : state.queue.front(); }

void HideShown() {
  state.shown = {};
  // Both fields are emptied before Hide, so code that runs from there finds no dialog shown.
  Handle<GuiPage> page = std::exchange(state.shownPage, {});
  if (page) page->Hide();
}

void Close() {
  // Read before HideShown, which resets it to None.
  const GuiPageIdentifier old = DialogSystem::CurrentlyOpenPage();
  HideShown();
  ChangeQueue::Raise(DialogSystem::OnSystemClosed);
  GuiPageLoader::StartBackgroundProcesses(false);
  ChangeQueue::Raise(DialogSystem::OnPagesUpdated, GuiPageIdentifier::None, old);
  NavigationCollector::OnPageEntered({}, true);
}

void Show(const Ref<Dialog>& dialog, GuiPage& page) {
  const GuiPageIdentifier old = DialogSystem::CurrentlyOpenPage();
  if (state.shown) {
    HideShown();
  } else {
    ChangeQueue::Raise(DialogSystem::OnSystemOpened);
  }
  state.shown = dialog;
  state.shownPage = page;
  page.Show(dialog->page);
  ChangeQueue::Raise(DialogSystem::OnPagesUpdated, dialog->page.identifier, old);
  NavigationCollector::OnPageEntered(page.ForMetrics(), true);
}

// Compares the front with what is shown and does one step. With A shown and B put in front, the
// queue is [B, A]: the first pass returns since B isn't loaded, and the pass after loading hides A
// and shows B. An empty queue leads to Close.
void Change() {
  const Ref<Dialog> first = First();
  const Ref<Dialog> old = state.shown;
  if (first == old) return;
  if (first) {
    Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(first->page.identifier);
    if (!page || !first->isLoaded || (first->waitsForReady && !state.ready)) return;
    // Taken out, so it runs once even if the dialog is covered and comes back later.
    const auto whenLoaded = std::exchange(first->options.whenLoaded, {});
    first->isLoading = true;  // whatever that does to the queue, it is about to show
    Guarded([] { return "A dialog's callback"; }, [&] { whenLoaded(*page); });
    first->isLoading = false;
    // The callback put another dialog in front or closed this one. A pass is still running, so
    // this only asks for the next.
    if (First() != first) return state.changes.Run(&Change);
    Show(first, *page);
  } else {
    Close();
  }
  // Nothing was on screen before, so no page was closed or covered.
  if (!old) return;
  if (GuiPageLoader::memoryManagement == MemoryManagement::Aggressive) {
    ResourceUtils::FreeUpMemory();
  }
  ChangeQueue::Raise(DialogSystem::OnPageClosed);
}

void Update() { state.changes.Run(&Change); }

/// Brings the first of the queue to the screen, once it is loaded.
void ShowFirst() {
  const Ref<Dialog> first = First();
  // No load is needed for an empty queue or a front already shown, and one under way calls Update
  // itself when it ends.
  if (!first || first == state.shown || first->isLoading) return Update();
  first->isLoading = true;
  GuiPageLoader::WhenLoaded whenLoaded{kNoOwner, [first](GuiPage&) {
                                         first->isLoading = false;
                                         first->isLoaded = true;
                                         Update();
                                       }};
  if (first->options.applyBackgroundProcess) {
    GuiPageLoader::LoadPageOverBackground(first->page.identifier, whenLoaded);
  } else {
    GuiPageLoader::StartBackgroundProcesses(false);
    GuiPageLoader::LoadPage(first->page.identifier, whenLoaded);
  }
}

/// A dialog that moves up shows even when the game isn't ready.
template <class Closes>
void CloseWhere(const Closes& closes) {
  const Ref<Dialog> before = First();
  std::erase_if(state.queue, [&](const Ref<Dialog>& dialog) { return closes(*dialog); });
  const Ref<Dialog> next = First();
  // Only waiting dialogs went, so the screen stays. IsClosing catches the other case with the same
  // front: in [B, A], with B loading and A shown, closing A leaves B in front, yet B must no
  // longer wait for the game to be ready.
  if (next == before && !DialogSystem::IsClosing()) return;
  if (next) next->waitsForReady = false;
  ShowFirst();
}

void ResetShown() {
  if (!state.shownPage || First() != state.shown) return;
  state.shownPage->Reset({});
  ChangeQueue::Raise(DialogSystem::OnPagesUpdated, DialogSystem::CurrentlyOpenPage(),
                     GuiPageIdentifier::None);
}

Ref<Dialog> NewDialog(const GuiPageData& page, const DialogOptions& options) {
  // Each entry gets its own opening number, by which BlurScreenshot matches its pictures to
  // dialogs.
  return New<Dialog>(Dialog{.page = {page.identifier, page.parameters, GuiPage::NewOpening()},
                            .options = options});
}

}  // namespace

void DialogSystem::ShowPage(const GuiPageData& page, const DialogOptions& options) {
  // Only a page with parameters can count as already shown; one without them is queued again.
  const bool shows =
      state.shown && page.parameters && page.parameters.IsSameAs(state.shown->page.parameters);
  if (shows || Contains(state.suppressed, page.identifier)) return;
  Ref<Dialog> dialog = NewDialog(page, options);
  dialog->waitsForReady = true;
  state.queue.push_front(dialog);
  ShowFirst();
}

void DialogSystem::EnqueuePage(const GuiPageData& page, const DialogOptions& options) {
  // With nothing open it takes the way of ShowPage, and so waits for the game to be ready.
  if (Empty()) return ShowPage(page, options);
  if (!Contains(state.suppressed, page.identifier)) {
    state.queue.push_back(NewDialog(page, options));
  }
}

void DialogSystem::EnqueuePageAfterCurrent(const GuiPageData& page, const DialogOptions& options) {
  if (Empty()) return ShowPage(page, options);
  if (!Contains(state.suppressed, page.identifier)) {
    // The queue isn't empty here, so begin() + 1 is valid. The front may be a dialog that is still
    // loading.
    state.queue.insert(state.queue.begin() + 1, NewDialog(page, options));
  }
}

// What the player sees closes, not one that is still being loaded in front of it.
void DialogSystem::CloseCurrentPage(GuiPageIdentifier onlyThis) {
  const bool isMeant = onlyThis == CurrentlyOpenPage() && !IsClosing();
  if (onlyThis != GuiPageIdentifier::None && !isMeant) return;
  // In [B, A], with A shown and B still loading, A is taken. If A has already left the queue, it
  // is B.
  const Ref<Dialog> closing = state.shown && !IsClosing() ? state.shown : First();
  CloseWhere([&](const Dialog& dialog) { return closing == &dialog; });
}

void DialogSystem::CloseAllPages(bool includeSystemDialogs) {
  // Noted before the queue changes. ResetShown checks again, as the dialog is gone if system
  // dialogs were included.
  const bool stays = state.shown && First() == state.shown && IsSystemDialog(*state.shown);
  CloseWhere([=](const Dialog& d) { return includeSystemDialogs || !IsSystemDialog(d); });
  if (stays) ResetShown();
}

void DialogSystem::CloseUnwrittenPages() {
  CloseWhere([](const Dialog& d) { return !IsSystemDialog(d) && !IsWrittenIn(d); });
}

void DialogSystem::ClosePage(const GuiPageParameters& parameters) {
  if (!parameters) return;
  CloseWhere([&](const Dialog& d) { return d.page.parameters.IsSameAs(parameters); });
}

void DialogSystem::ClosePages(const std::vector<GuiPageIdentifier>& identifiers) {
  CloseWhere([&](const Dialog& d) { return Contains(identifiers, d.page.identifier); });
}

void DialogSystem::CullPage(GuiPageIdentifier identifier) {
  // Spares the shown dialog only while it is in front; one covered by a loading dialog can go.
  const Ref<Dialog> stays = First() == state.shown ? state.shown : nullptr;
  CloseWhere([&](const Dialog& d) { return d.page.identifier == identifier && stays != &d; });
}

void DialogSystem::SuppressPages(const std::vector<GuiPageIdentifier>& identifiers) {
  for (GuiPageIdentifier identifier : identifiers) {
    // Listed before it closes, so nothing that runs on closing can open it again.
    if (!Contains(state.suppressed, identifier)) state.suppressed.push_back(identifier);
    if (identifier == CurrentlyOpenPage()) CloseCurrentPage(identifier);
  }
}

void DialogSystem::UnsuppressPages(const std::vector<GuiPageIdentifier>& identifiers) {
  for (GuiPageIdentifier identifier : identifiers) std::erase(state.suppressed, identifier);
}
void DialogSystem::UnsuppressPages() { state.suppressed.clear(); }

void DialogSystem::SetReady(bool ready) {
  if (state.ready == ready) return;
  state.ready = ready;
  if (!ready) return;
  GUILockout::Disable();
  // Gives a front dialog that Change held back another chance.
  ShowFirst();
}
bool DialogSystem::ReadyToShow() { return state.ready; }

GuiPageIdentifier DialogSystem::CurrentlyOpenPage() {
  return state.shown ? state.shown->page.identifier : GuiPageIdentifier::None;
}
// A dialog that is closed but still visible no longer counts.
int DialogSystem::PageCount() { return int(state.queue.size()); }

bool DialogSystem::PageIsOpen(GuiPageIdentifier identifier) {
  return std::any_of(state.queue.begin(), state.queue.end(),
                     [&](const Ref<Dialog>& d) { return d->page.identifier == identifier; });
}
bool DialogSystem::PageIsOpen(const GuiPageParameters& parameters) {
  return std::any_of(state.queue.begin(), state.queue.end(),
                     [&](const Ref<Dialog>& d) { return d->page.parameters.IsSameAs(parameters); });
}

std::vector<GuiPageData> DialogSystem::GetAllPageDatas() {
  std::vector<GuiPageData> all;
  // Each goes in at the beginning, which reverses the order: the queue [B, A] gives {A, B}.
  for (const Ref<Dialog>& dialog : state.queue) all.insert(all.begin(), dialog->page);
  return all;
}

bool DialogSystem::ApplyBackgroundProcess() {
  // Asks the front, even while it is loading and another dialog is still seen.
  return !Empty() && First()->options.applyBackgroundProcess;
}

bool DialogSystem::IsClosing() {
  return state.shown && std::ranges::count(state.queue, state.shown) == 0;
}

bool DialogSystem::CanUseBackButton() {
  const bool shows = state.shownPage && !IsClosing();
  return shows && !state.shownPage->prohibitBackButtonUse && !TutorialFacts::BlocksInterface();
}

void DialogSystem::RenderCurrent(bool visible) {
  if (state.shownPage) state.shownPage->Render(visible);
}

// Drops the entry that can't be shown, and the next one moves up.
void DialogSystem::OnLoadFailed(GuiPageIdentifier identifier) { CullPage(identifier); }
