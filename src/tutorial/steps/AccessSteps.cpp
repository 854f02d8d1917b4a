// Steps that take from the player what he could do, and give it back. What no later step gives
// back, he has again at the end of the tutorial.
#include "enums/FTUECommandTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "map/camera/MapCamera.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/bases/BaseState.h"
#include "model/map/MapFacts.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "ui/gestures/GestureMonitor.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

namespace {

// The flag is also kept on the processor, because a later SetUIOverlay, such as the one in
// GuidedHideable::Update, takes it from the phase.
void CoverPages(GuidedProcess& step, bool enabled, bool allowsPassthrough) {
  step.processor.AllowUIPassthrough = allowsPassthrough;
  FTUEManager::Instance->SetUIOverlay(enabled, allowsPassthrough);
}

Task EnableUIBlocking(GuidedProcess& step) {
  CoverPages(step, true, false);
  co_await NextFrame();
}
// Removes the cover and also resets the passthrough, so an earlier EnableFullUI leaves nothing
// behind.
Task DisableUIBlocking(GuidedProcess& step) {
  CoverPages(step, false, false);
  co_await NextFrame();
}
// Unlike DisableUIBlocking, this leaves the cover on and lets touches through it.
Task EnableFullUI(GuidedProcess& step) {
  CoverPages(step, true, true);
  co_await NextFrame();
}

Task EnableDialogSystem(GuidedProcess&) {
  DialogSystem::SetReady(true);
  co_await NextFrame();
}
Task DisableDialogSystem(GuidedProcess&) {
  DialogSystem::SetReady(false);
  co_await NextFrame();
}
// Closes what is open without changing whether the dialog system is ready; that takes the two
// steps above.
Task CloseDialogPages(GuidedProcess&) {
  DialogSystem::CloseAllPages();
  co_await NextFrame();
}

Task EnableGestureMonitor(GuidedProcess&) {
  GestureMonitor::Instance->recognising = true;
  // Also lifts a restriction to one tile, such as FTUEMapOverride sets. DisableGestureMonitor
  // doesn't bring it back.
  if (MapView::Instance) MapView::Instance->selection->RestrictTileSelection({});
  co_await NextFrame();
}
Task DisableGestureMonitor(GuidedProcess&) {
  GestureMonitor::Instance->recognising = false;
  co_await NextFrame();
}

void EnableCamera(bool enabled) {
  // Without a map nothing happens, and the wish isn't remembered for a map that comes later.
  if (MapView::Instance) MapView::Instance->mapCamera->SetEnabled(enabled);
}
Task EnableMapCamera(GuidedProcess&) {
  EnableCamera(true);
  co_await NextFrame();
}
Task DisableMapCamera(GuidedProcess&) {
  EnableCamera(false);
  // Gives the camera back on leaving even if no EnableMapCamera step follows. The callback looks
  // the map up when it runs, so it holds no reference to a camera that may be gone.
  FTUEManager::Instance->OnLeave += {kNoOwner, [] { EnableCamera(true); }};
  co_await NextFrame();
}

Task ResetMapState(GuidedProcess&) {
  MapFacts::ResetView();
  const Ref<Base>& city = BaseState::Instance->City();
  // The view goes back to the city only while the map page is open and a city is known; otherwise
  // the reset above is all that happens.
  if (city && MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_main_map) {
    // The teleport type is read after the reset and passed on as it stands then.
    MapFacts::MoveView(
        {.DesiredFocusPoint = city->Location, .TeleportType = *MapFacts::InTeleportType});
  }
  co_await NextFrame();
}

// The functions are local to this file and reached through this table, so a new step needs an
// entry here.
const GuidedSteps kSteps{{FTUECommandTypes::EnableUIBlocking, EnableUIBlocking},
                         {FTUECommandTypes::DisableUIBlocking, DisableUIBlocking},
                         {FTUECommandTypes::EnableFullUI, EnableFullUI},
                         {FTUECommandTypes::EnableDialogSystem, EnableDialogSystem},
                         {FTUECommandTypes::DisableDialogSystem, DisableDialogSystem},
                         {FTUECommandTypes::CloseDialogPages, CloseDialogPages},
                         {FTUECommandTypes::EnableGestureMonitor, EnableGestureMonitor},
                         {FTUECommandTypes::DisableGestureMonitor, DisableGestureMonitor},
                         {FTUECommandTypes::EnableMapCamera, EnableMapCamera},
                         {FTUECommandTypes::DisableMapCamera, DisableMapCamera},
                         {FTUECommandTypes::ResetMapState, ResetMapState}};

}  // namespace
