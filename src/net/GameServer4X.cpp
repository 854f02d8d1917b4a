#include "net/GameServer4X.h"

#include "engine/objects/Members.h"

MEMBERS(GameServer4X)

void GameServer4X::Send(Packet packet, AckHandler acknowledged, Login login) {
  Instance->queue.push_back({std::move(packet), std::move(acknowledged), login});
}
