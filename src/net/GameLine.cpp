/*
 * Tells whether the login stands and whether messages are still queued or unacknowledged; a
 * missing or finished connection counts as having nothing left to answer.
 */
#include "net/GameLine.h"

#include "net/Client.h"
#include "net/GameServer4X.h"

bool GameLine::IsLoggedIn() {
  const Handle<ServerConnection> line = GameServer4X::Connection();
  return line && line->LoginComplete &&
         line->GetClient().ConnectionState() == WebSocket::State::Connected;
}

bool GameLine::HasAnsweredAll() {
  const Handle<ServerConnection> line = GameServer4X::Connection();
  if (!line || line->IsOver()) return true;
  return IsLoggedIn() && line->SendQueueSize() == 0 && line->GetClient().NoofPendingAcks() == 0;
}
