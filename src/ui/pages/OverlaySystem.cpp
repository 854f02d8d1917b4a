#include "ui/pages/OverlaySystem.h"

#include <algorithm>

#include "engine/language/Dictionary.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/TutorialFacts.h"

Global<Event<GuiPageIdentifier>> OverlaySystem::OnOverlayChanged;
Global<Event<>> OverlaySystem::OnOverlayHidden;

namespace {

using Identifiers = std::vector<GuiPageIdentifier>;

struct State {
  Identifiers open;
  Dictionary<GuiPageIdentifier, GuiPageParameters> opening;  // while they are being loaded
  Identifiers suppressed;
};
Global<State> state;

bool Contains(const Identifiers& list, GuiPageIdentifier identifier) {
  return std::find(list.begin(), list.end(), identifier) != list.end();
}

/// Whether it was open.
bool Hide(GuiPageIdentifier identifier) {
  state.opening.Remove(identifier);
  if (std::erase(state.open, identifier) == 0) return false;
  if (Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier)) page->Hide();
  return true;
}

void OnLoaded(GuiPage& page, const Callback<void()>& whenDone) {
  const GuiPageIdentifier identifier = page.Identifier();
  const GuiPageParameters* asked = state.opening.Find(identifier);
  if (asked) {
    const GuiPageParameters parameters = *asked;
    state.opening.Remove(identifier);
    state.open.push_back(identifier);
    page.Show(parameters);
  }
  if (!Contains(state.open, identifier)) return;  // hidden in the meantime
  whenDone();
  if (asked) OverlaySystem::OnOverlayChanged(identifier);
}

}  // namespace

void OverlaySystem::ShowPage(const GuiPageData& page, Callback<void()> whenDone) {
  if (Contains(state.suppressed, page.identifier)) return;
  if (IsOpen(page.identifier)) {
    if (Handle<GuiPage> open = GuiPageLoader::GetLoadedPage(page.identifier)) {
      open->Reset(page.parameters);
    }
    whenDone();
    return OnOverlayChanged(page.identifier);
  }
  GuiPageParameters& parameters = state.opening[page.identifier];
  if (page.parameters) parameters = page.parameters;
  if (DialogSystem::Empty()) GuiPageLoader::StartBackgroundProcesses(false);
  GuiPageLoader::LoadPage(page.identifier,
                          {kNoOwner, [whenDone](GuiPage& loaded) { OnLoaded(loaded, whenDone); }});
}

void OverlaySystem::HidePage(GuiPageIdentifier identifier) {
  if (Hide(identifier)) OnOverlayHidden();
}

void OverlaySystem::HideAllPages() {
  state.opening.Clear();
  for (GuiPageIdentifier identifier : Identifiers(state.open)) Hide(identifier);
  OnOverlayHidden();
}

void OverlaySystem::ShowOnlyPages(const Identifiers& identifiers) {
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
const Identifiers& OverlaySystem::OpenPages() { return state.open; }

void OverlaySystem::SuppressPages(const Identifiers& identifiers) {
  for (GuiPageIdentifier identifier : identifiers) {
    if (!Contains(state.suppressed, identifier)) state.suppressed.push_back(identifier);
    HidePage(identifier);
  }
}
void OverlaySystem::UnsuppressPages(const Identifiers& identifiers) {
  for (GuiPageIdentifier identifier : identifiers) std::erase(state.suppressed, identifier);
}
void OverlaySystem::UnsuppressPages() { state.suppressed.clear(); }

bool OverlaySystem::CanUseBackButton() {
  const bool prohibited =
      std::any_of(state.open.begin(), state.open.end(), [](GuiPageIdentifier identifier) {
        Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
        return page && page->prohibitBackButtonUse;
      });
  return !prohibited && !TutorialFacts::BlocksInterface();
}

void OverlaySystem::RenderCurrent(bool visible) {
  for (GuiPageIdentifier identifier : state.open) {
    if (Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier)) page->Render(visible);
  }
}

void OverlaySystem::OnLoadFailed(GuiPageIdentifier identifier) { state.opening.Remove(identifier); }
