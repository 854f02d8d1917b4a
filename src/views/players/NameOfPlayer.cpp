/*
 * Looks the player up by id and gives his current name.
 */
#include "views/players/NameOfPlayer.h"

#include "model/player/PlayerState.h"

std::string NameOfPlayer(const std::string& playerId) {
  const Ref<Player> player = PlayerState::GetPlayer(playerId, true);
  return player ? player->Name() : "";
}
