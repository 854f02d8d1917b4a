#include "views/players/NameOfPlayer.h"

#include "model/player/PlayerState.h"

std::string NameOfPlayer(const std::string& playerId, bool requestIfNotFound) {
  const Ref<Player> player = PlayerState::GetPlayer(playerId, requestIfNotFound);
  return player ? player->Name() : "";
}
