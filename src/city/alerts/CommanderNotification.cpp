/*
 * Shows how many commanders the player can afford, and zero during a cooldown.
 */
#include "city/alerts/CommanderNotification.h"

#include "engine/objects/Members.h"
#include "model/cards/CardInventoryState.h"
#include "model/player/PlayerState.h"

MEMBERS(CommanderNotification, NumAffordableCommanders)

void CommanderNotification::Refresh() {
  NumAffordableCommanders =
      CooldownActive() ? 0 : CardInventoryState::Instance->NumAffordableCommanders();
}

void CommanderNotification::OnEnable() {
  CityMarker::OnEnable();
  Listen(CardInventoryState::_onUpdateInventoryState, &CommanderNotification::Refresh);
  // What is affordable changes with the player's resources as well as with the card inventory.
  Listen(PlayerState::_onUpdatePlayerResources, &CommanderNotification::Refresh);
}
