/*
 * Gives scenes a set of small calls that pass straight on to the running tutorial: steps and
 * phases go to FTUEManager::Instance, named events to TutorialFacts. No progress is kept here; the
 * one flag, CompletingPhase, is up from the request for the next phase until its answer. The
 * attack on a tile goes another way: it picks a squad of the city and sends the order to the game
 * server itself.
 */
#include "tutorial/FTUEActions.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/SquadStates.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "protocol/Squads.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/map/MapTargets.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/TutorialFacts.h"
#include "views/tiles/TileView.h"

MEMBERS(FTUEActions, CompletingPhase, tileView, IncrementCurrentStep, IncrementCurrentPhase,
        SetCurrentStep, ResetCurrentPhaseStep, StartTutorial, LoadSceneID, SendFTUEActionEvent,
        AttackTileWithFTUEUnit)

void FTUEActions::IncrementCurrentStep() {
  // The parent's name tells apart objects that share a name: "Next" below "Map" counts as
  // "Map/Next", and an object without a parent as "Next".
  const auto parent = GetTransform().Parent();
  FTUEManager::Instance->IncrementCurrentPhaseStep(parent ? parent->Name() + "/" + Name() : Name());
}

void FTUEActions::IncrementCurrentPhase(bool phaseComplete) {
  if (!phaseComplete) return IncrementCurrentStep();
  // Has to be set before the request: after the last phase PhaseComplete calls back before it
  // returns, and a flag set afterwards would stay up.
  CompletingPhase = true;
  FTUEManager::Instance->PhaseComplete({this, [this] { CompletingPhase = false; }});
}

void FTUEActions::SetCurrentStep(int step) { FTUEManager::Instance->SetCurrentPhaseStep(step); }

void FTUEActions::ResetCurrentPhaseStep() { FTUEManager::Instance->ResetCurrentPhaseStep(); }

void FTUEActions::StartTutorial(FTUETypes type) {
  const Ref<FTUETutorialDefinition> tutorial = GameDefinitions::FTUETutorialDefinitions[type];
  if (!tutorial || tutorial->Phases.empty()) return;
  // Enters nothing here: the first phase is asked of the server like any later one.
  FTUEManager::Instance->PhaseComplete({}, tutorial->Phases.front());
}

void FTUEActions::LoadSceneID(GuiPageIdentifier page) {
  FTUEManager::Instance->LoadSceneCallback({page});
}

void FTUEActions::SendFTUEActionEvent(const std::string& name) { TutorialFacts::Happened(name); }

bool FTUEActions::CheckRemainingAttackableTiles() const {
  const std::optional<MapTargets> targets = MapTargets::Attackable();
  return targets && targets->count > 0;
}

void FTUEActions::AttackTileWithFTUEUnit() {
  if (!tileView) {
    return VNOutput::LogError("A valid TileView must be linked to FTUEActions on game object: " +
                              Name());
  }
  const Ref<Base>& city = BaseState::Instance->City();
  const auto squads = SquadState::Instance->GetSquadsInBase(city ? city->ServerId : "");
  // Takes the first fit in the order of the list, without comparing squads.
  const auto first = std::ranges::find_if(squads, [](const Ref<Squad>& squad) {
    return !squad->SquadCards.empty() && squad->State != SquadStates::Deploying;
  });
  if (first == squads.end()) return VNOutput::LogError("No non-deployed squad to send");
  const Vector2 place = tileView->Location;
  GameServer4X::Send(
      Server::AttackMoveSquad{.squadId = (*first)->SquadId,
                              .destination = Server::Coord{.x = int(place.x), .y = int(place.y)}},
      {kNoOwner, [](int, int status) {
         // An order that was not handled leaves the tile's overlay open.
         if (IsHandled(status)) OverlaySystem::HidePage(GuiPageIdentifier::s_overlay_map_tile_info);
       }});
}
