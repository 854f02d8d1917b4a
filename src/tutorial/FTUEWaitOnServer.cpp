/*
 * Holds a tutorial at one step until the server has sent a certain kind of message. Enabling
 * subscribes to the event for messageType and starts the timeout beside it. A message that passes
 * its kind's check ends in OnServerMessage, which completes the phase or counts a step. When the
 * time runs out, the tutorial either goes on by a step or shows a network error, whose closing
 * resets the phase's step.
 */
#include "tutorial/FTUEWaitOnServer.h"

#include <algorithm>

#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/Entities.h"
#include "enums/FTUEPhaseTypes.h"
#include "net/GameServer4X.h"
#include "protocol/Entities.h"
#include "protocol/Session.h"
#include "protocol/Store.h"
#include "tutorial/FTUEManager.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(FTUEWaitOnServer, messageType, observedEntity, markPhaseAsCompleted, timeout,
        timeoutResponse)
ENUM_MEMBERS(FTUEWaitOnServer::MessageType, PlayerUpdated, CardsDrawn, UnitCreated, PlayerReports,
             BattleResult, InventoryUpdated, EntityUpdated, InitialData, MapDataUpdated)
ENUM_MEMBERS(FTUEWaitOnServer::TimeoutResponse, ResetPhase, MoveToNextStep)

void FTUEWaitOnServer::OnEnable() {
  ListenForMessage();
  StartTask(CheckForTimeout());
}

void FTUEWaitOnServer::ListenForMessage() {
  constexpr auto arrived = &FTUEWaitOnServer::OnServerMessage;
  // Kinds whose content doesn't matter hand the event straight to OnServerMessage; the others look
  // into the message first and may let it pass without counting it.
  switch (messageType) {
    case MessageType::PlayerUpdated:
      return Listen(GameServer4X::_onPlayerDataUpdated, arrived);
    case MessageType::UnitCreated:
      return Listen(GameServer4X::_onUpdateSquadStates, arrived);
    case MessageType::PlayerReports:
      return Listen(GameServer4X::_onUpdatePlayerReports, arrived);
    case MessageType::BattleResult:
      return Listen(GameServer4X::_onBattleLog, arrived);
    case MessageType::InventoryUpdated:
      return Listen(GameServer4X::_onUpdateInventoryState, arrived);
    case MessageType::MapDataUpdated:
      return Listen(GameServer4X::_regionResponse, arrived);
    case MessageType::CardsDrawn:
      return Listen(GameServer4X::_onStoreBundlePurchaseResultReceived,
                    [this](const Server::StoreBundlePurchaseResult& result) {
                      // A failed purchase is only logged, so the step keeps waiting for a
                      // successful one or for the timeout.
                      if (result.success) return OnServerMessage();
                      const auto& why = result.failureReason;
                      VNOutput::LogError("Card draw failed " +
                                         (why ? OptionallyLocalisedString(*why).ToString() : ""));
                    });
    case MessageType::EntityUpdated:
      return Listen(
          GameServer4X::_onUpdateEntityState, [this](const Server::UpdateEntityState& update) {
            // One entity of the observed type is enough, and several in the same update still
            // count as one message.
            if (std::ranges::count(update.entities, observedEntity, &Server::Entity::type)) {
              OnServerMessage();
            }
          });
    case MessageType::InitialData:
      return Listen(GameServer4X::_onInitialDataRequestResponse,
                    [this](const Server::InitialDataRequestResponse& answer) {
                      // While the answer still names CreatePlayer as the phase, the player isn't
                      // set up, and the step must not count as done.
                      if (answer.ftuePhaseType != FTUEPhaseTypes::CreatePlayer) {
                        return OnServerMessage();
                      }
                      VNOutput::LogError("Initial data shows player info not set!");
                    });
  }
}

void FTUEWaitOnServer::OnServerMessage() {
  if (markPhaseAsCompleted) {
    FTUEManager::Instance->PhaseComplete();
  } else {
    FTUEManager::Instance->IncrementCurrentPhaseStep(Name());
  }
  // The dialog's closing callback relies on this: an inactive object tells it that the message
  // came, and that the step must not be reset.
  Object().SetActive(false);
}

Task FTUEWaitOnServer::CheckForTimeout() {
  co_await Seconds(timeout);
  // ResetPhase is the first enumerator and so the default; it goes on to the dialog below.
  if (timeoutResponse == TimeoutResponse::MoveToNextStep) {
    FTUEManager::Instance->IncrementCurrentPhaseStep(Name());
    co_return;
  }
  GeneralInfoDialog::ShowDialog(
      {.headingText = Strings::NETWORK_ERROR,
       .infoText = Strings::NETWORK_REACHABILITY_LOST,
       .onDialogClosed = {this, [this] {
                            // The message may have come while the player read.
                            if (ActiveAndEnabled()) FTUEManager::Instance->ResetCurrentPhaseStep();
                          }}});
}
