// What is open, and what of it can be seen.
#include "city/ground/CityDelayedPopulationManager.h"
#include "enums/FTUECommandTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "session/GameSequence.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContentHider.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/UIElementRepository.h"

namespace {

// Opens, unloads and hides pages, destroys single elements and stops or resumes the city's
// population queue. OpenScene asks IsOpen about the page, lets Open load it where needed and has
// FilterElements choose what is seen of it. It also keeps FTUEManager::LacksPage, by which
// WaitForPhaseComplete knows that it must end the phase itself. HideOverlay is undone at the
// processor's OnCleanUp, the element filter and the stopped queue at the manager's OnLeave.
GuiPageIdentifier PageOf(const GuidedProcess& step) {
  return GuiList::SceneNameToIdentifier(step.instruction.sceneName);
}

/// Throws for what is no page.
bool IsOpen(const std::string& scene) {
  const GuiPageIdentifier page = GuiList::SceneNameToIdentifier(scene);
  // A menu or dialog is open only if it is the current one of its kind, whereas an overlay is
  // asked for by itself.
  switch (GuiList::SceneNameToPageType(scene)) {
    case PageType::Menu:
      return MenuSystem::CurrentlyOpenPage() == page;
    case PageType::Dialog:
      return DialogSystem::CurrentlyOpenPage() == page;
    case PageType::Overlay:
      return OverlaySystem::IsOpen(page);
  }
  return false;
}

/// "build,army": only these of the page's elements are seen, until the end of the tutorial at the
/// latest; without names, all of them.
void FilterElements(const GuiPage& page, const std::vector<std::string>& names) {
  const auto hider = page.Object().Get<GuiPageContentHider>();
  // A page without a hider can't be filtered and is shown as it is.
  if (!hider) return;
  // Also lifts the filter of an earlier step on the same page.
  if (names.empty()) return hider->ShowAllElements();
  hider->ShowElements(names);
  FTUEManager::Instance->OnLeave += {hider.get(), &GuiPageContentHider::ShowAllElements};
}

/// Fails where the page can't be loaded.
Task Open(GuidedProcess& step, GuiPageIdentifier page) {
  bool isOpen = false, isMissing = false;
  // Added before the loading begins, so that an early failure isn't missed. Other pages may fail
  // meanwhile, hence the comparison.
  GuiPageLoader::PageLoadFailed +=
      {&step, [&](GuiPageIdentifier failed, const std::string&) { isMissing |= failed == page; }};
  FTUEManager::Instance->LoadSceneCallback({page}, {&step, [&] { isOpen = true; }});
  co_await Until([&] { return isOpen || isMissing; });
  if (isMissing) throw std::runtime_error(step.instruction.sceneName + " missing");
}

/// Also one that the tutorial has kept closed so far.
Task OpenScene(GuidedProcess& step) {
  const std::string& scene = step.instruction.sceneName;
  step.processor.AddStepContent(scene);
  const GuiPageIdentifier identifier = PageOf(step);
  try {
    // A page can count as open before it is loaded; it then goes through Open as well, so that its
    // elements are there for the filter.
    if (!IsOpen(scene) || !GuiPageLoader::IsLoaded(identifier)) {
      // Both systems are told, whatever the type of the page, and before Open asks for it.
      DialogSystem::UnsuppressPages({identifier});
      OverlaySystem::UnsuppressPages({identifier});
      co_await Open(step, identifier);
    }
  } catch (...) {
    // Set for any failure in the block, also for a scene name that IsOpen rejects.
    FTUEManager::LacksPage = true;
    // Nobody else would lead the player into the game.
    const bool isOnHisWay =
        MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_loading_page;
    if (isOnHisWay) GameSequence::Instance->LoadStartingPage();
    // The step still fails; the catch only leaves the game in a state where the player can go on.
    throw;
  }
  // Also cleared where the page was already open, so that an earlier failure has no effect on
  // later steps.
  FTUEManager::LacksPage = false;
  const Handle<GuiPage> page = GuiPageLoader::GetLoadedPage(identifier);
  if (page) FilterElements(*page, step.Names());
  co_await step.Pause();
}

Task UnloadScene(GuidedProcess& step) {
  step.ReportElement();
  GuiPageLoader::UnloadPage(PageOf(step));
  co_return;
}

/// Until the end of the phase.
Task HideOverlay(GuidedProcess& step) {
  step.ReportElement();
  const GuiPageIdentifier page = PageOf(step);
  FTUEManager::Instance->SuppressGuiPages({page}, true);
  // The page is captured by value, as the callback runs after this step has returned.
  step.processor.OnCleanUp +=
      {kNoOwner, [page] { FTUEManager::Instance->SuppressGuiPages({page}, false); }};
  co_return;
}

Task DestroyObject(GuidedProcess& step) {
  step.ReportElement();
  const auto element = UIElementRepository::GetNamedElement(step.instruction.sceneElementName);
  // An element that is already gone is no error.
  if (element) element->Destroy();
  co_await step.Pause();
}

Task DisableCityPopulation(GuidedProcess& step) {
  CityDelayedPopulationManager::CanProcessQueue(false);
  // Resumes the queue at the latest when the tutorial is left. After EnableCityPopulation this
  // merely sets the same value again.
  FTUEManager::Instance->OnLeave +=
      {kNoOwner, [] { CityDelayedPopulationManager::CanProcessQueue(true); }};
  co_await step.Pause();
}

Task EnableCityPopulation(GuidedProcess& step) {
  CityDelayedPopulationManager::CanProcessQueue(true);
  co_await step.Pause();
}

const GuidedSteps kSteps{{FTUECommandTypes::OpenScene, OpenScene},
                         {FTUECommandTypes::UnloadScene, UnloadScene},
                         {FTUECommandTypes::HideOverlay, HideOverlay},
                         {FTUECommandTypes::DestroyObject, DestroyObject},
                         {FTUECommandTypes::DisableCityPopulation, DisableCityPopulation},
                         {FTUECommandTypes::EnableCityPopulation, EnableCityPopulation}};

}  // namespace
