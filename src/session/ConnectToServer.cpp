/*
 * Fills one row of the world list, ranks it among the others and hands a press on to the game
 * sequence.
 */
#include "session/ConnectToServer.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "session/GameSequence.h"

MEMBERS(ConnectToServer, ServerName, ServerURL, IsDefault, IsServerCompatible, Connect)

void ConnectToServer::SetServer(const WorldServer& world) {
  ServerName = world.Name;
  ServerURL = world.Path;
  IsDefault = world.Path == GameServer4X::LastUsedServerURL;
  IsServerCompatible = world.IsServerCompatible;
}

void ConnectToServer::Connect() {
  if (*IsServerCompatible) GameSequence::Instance->ConnectToTharnumServer(ServerURL, ServerName);
}

std::weak_ordering ConnectToServer::operator<=>(const ConnectToServer& other) const {
  auto place = [](const ConnectToServer& row) {
    // False sorts before true, hence the negations: (false, false), joined last and compatible,
    // comes before (true, false) and (true, true).
    return std::pair(!*row.IsDefault, !*row.IsServerCompatible);
  };
  return place(*this) <=> place(other);
}
