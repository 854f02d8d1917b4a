#pragma once

#include <functional>
#include <memory>

#include "net/GameServer4X.h"
#include "protocol/Session.h"

/// For `Until(HearsAnswers())`: all that the game server was asked before is answered by then, or
/// told as lost.
inline std::function<bool()> HearsAnswers() {
  const auto isTold = std::make_shared<bool>();
  GameServer4X::Send(Server::SyncClocks(), {kNoOwner, [isTold] { *isTold = true; }});
  return [isTold] { return *isTold; };
}
