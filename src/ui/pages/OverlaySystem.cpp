/*
 * Shows and hides overlays, several of which may be open together. A page that isn't open yet
 * waits among the opening ones until GuiPageLoader has it; then it joins the open ones and a step
 * is queued. The change queue takes the steps in order, so the list of open pages runs ahead of
 * the screen. Hiding also drops a waiting request, and a page that finishes loading after that
 * stays away.
 */
#include "ui/pages/OverlaySystem.h"

#include <algorithm>
#include <deque>

#include "engine/language/Dictionary.h"
#include "engine/widgets/Canvas.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/ChangeQueue.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/TutorialFacts.h"

Global<Event<GuiPageIdentifier>> OverlaySystem::OnOverlayChanged;
Global<Event<>> OverlaySystem::OnOverlayHidden;

namespace {

using Identifiers = std::vector<GuiPageIdentifier>;

struct Step {
  GuiPageData page;
  bool shows;
};

struct State {
  Identifiers open;  // or about to be, when the steps are done
  Dictionary<GuiPageIdentifier, GuiPageParameters> opening;  // while they are being loaded
  Identifiers suppressed;
  std::deque<Step> steps;
  ChangeQueue changes;
};
Global<State> state;

bool Contains(const Identifiers& list, GuiPageIdentifier identifier) {
  return std::find(list.begin(), list.end(), identifier) != list.end();
}

void Take(const Step& step) {
  Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(step.page.identifier);
  // The page may have been unloaded since the step was queued.
  if (!page) return;
  if (!step.shows) {
    page->Hide();
  } else if (page->IsOpen()) {
    // Already on screen, so it gets the new parameters without being opened again.
    page->Reset(step.page.parameters);
  } else {
    page->Show(step.page);
  }
}

void TakeSteps(const Callback<void()>& whenDone) {
  auto takeAll = [] {
    // Each step leaves the queue before it is taken, so steps added meanwhile are taken in the
    // same loop, after those already waiting.
    while (!state.steps.empty()) {
      const Step next = std::move(state.steps.front());
      state.steps.pop_front();
      Take(next);
    }
  };
  state.changes.Run(takeAll, whenDone);
}

void TellShown(GuiPageIdentifier identifier, const Callback<void()>& whenDone) {
  TakeSteps({kNoOwner, [identifier, whenDone] {
               if (!OverlaySystem::IsOpen(identifier)) return;  // hidden in the meantime
               whenDone();
               OverlaySystem::OnOverlayChanged(identifier);
             }});
}

void OnLoaded(GuiPageIdentifier identifier, const Callback<void()>& whenDone) {
  // Every request made during loading has its own callback. The first one finds the entry and
  // opens the page; the others only report it. After a hiding there is no entry, and TellShown
  // stops as well.
  if (const GuiPageParameters* asked = state.opening.Find(identifier)) {
    state.steps.push_back({{identifier, *asked}, true});
    state.opening.Remove(identifier);
    state.open.push_back(identifier);
  }
  TellShown(identifier, whenDone);
}

/// Whether it was open.
bool Hide(GuiPageIdentifier identifier) {
  state.opening.Remove(identifier);
  if (std::erase(state.open, identifier) == 0) return false;
  state.steps.push_back({{identifier}, false});
  return true;
}

/// Even while it makes room for one.
bool BelongsOverDialogs(const GuiPage& page) {
  return int(page.sortOrder) + page.sortOrderOffset > int(GuiPageSortOrder::Dialog);
}

void TellHidden() {
  TakeSteps({kNoOwner, [] { OverlaySystem::OnOverlayHidden(); }});
}

}  // namespace

void OverlaySystem::ShowPage(const GuiPageData& page, Callback<void()> whenDone) {
  // The callback isn't called in this case.
  if (Contains(state.suppressed, page.identifier)) return;
  if (IsOpen(page.identifier)) {
    state.steps.push_back({page, true});
    return TellShown(page.identifier, whenDone);
  }
  // The entry must exist before LoadPage, which calls back at once for a loaded page: without it
  // OnLoaded would open nothing. A repeated request without parameters keeps the earlier ones.
  GuiPageParameters& parameters = state.opening[page.identifier];
  if (page.parameters) parameters = page.parameters;
  if (DialogSystem::Empty()) GuiPageLoader::StartBackgroundProcesses(false);
  GuiPageLoader::LoadPage(page.identifier, {kNoOwner, [identifier = page.identifier, whenDone] {
                                              OnLoaded(identifier, whenDone);
                                            }});
}

void OverlaySystem::HidePage(GuiPageIdentifier identifier) {
  if (Hide(identifier)) TellHidden();
}

void OverlaySystem::HideAllPages() {
  state.opening.Clear();
  // Goes over a copy, because Hide erases from the list itself.
  for (GuiPageIdentifier identifier : Identifiers(state.open)) Hide(identifier);
  TellHidden();
}

void OverlaySystem::ShowOnlyPages(const Identifiers& identifiers) {
  // Collected beforehand, since HidePage changes both the open and the opening pages.
  Identifiers present = state.open;
  for (const auto& [identifier, parameters] : state.opening) present.push_back(identifier);
  for (GuiPageIdentifier identifier : present) {
    if (!Contains(identifiers, identifier)) HidePage(identifier);
  }
  for (GuiPageIdentifier identifier : identifiers) ShowPage({identifier});
}

bool OverlaySystem::IsOpen(GuiPageIdentifier identifier) {
  return Contains(state.open, identifier);
}
bool OverlaySystem::IsWanted(GuiPageIdentifier identifier) {
  return IsOpen(identifier) || state.opening.Find(identifier);
}
const Identifiers& OverlaySystem::OpenPages() { return state.open; }

void OverlaySystem::SuppressPages(const Identifiers& identifiers) {
  for (GuiPageIdentifier identifier : identifiers) {
    // Listed once however often it is suppressed, so a single lifting is enough.
    if (!Contains(state.suppressed, identifier)) state.suppressed.push_back(identifier);
    HidePage(identifier);
  }
}
void OverlaySystem::UnsuppressPages(const Identifiers& identifiers) {
  // Pages hidden by the suppression don't come back by this; they have to be shown anew.
  for (GuiPageIdentifier identifier : identifiers) std::erase(state.suppressed, identifier);
}
void OverlaySystem::UnsuppressPages() { state.suppressed.clear(); }

bool OverlaySystem::CanUseBackButton() {
  // One such page is enough. Those that aren't loaded have no say.
  const bool prohibited =
      std::any_of(state.open.begin(), state.open.end(), [](GuiPageIdentifier identifier) {
        Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
        return page && page->prohibitBackButtonUse;
      });
  return !prohibited && !TutorialFacts::BlocksInterface();
}

void OverlaySystem::RenderCurrent(bool visible) {
  for (GuiPageIdentifier identifier : state.open) {
    const Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
    // Overlays above the dialogs keep their visibility.
    if (page && !BelongsOverDialogs(*page)) page->Render(visible);
  }
}

Handle<GuiPage> OverlaySystem::OverDialogs() {
  for (GuiPageIdentifier identifier : state.open) {
    const Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
    const Handle<Canvas> canvas = page ? page->Object().Get<Canvas>() : nullptr;
    // Here the canvas's present order counts, not the page's settings as in BelongsOverDialogs.
    if (canvas && canvas->sortingOrder > int(GuiPageSortOrder::Dialog)) return page;
  }
  return {};
}

// Without the entry the page no longer counts as wanted, and a new request starts afresh.
void OverlaySystem::OnLoadFailed(GuiPageIdentifier identifier) { state.opening.Remove(identifier); }
