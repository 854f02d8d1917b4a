/*
 * Writes the server's name, the connection's state, the server time and any warning on their texts
 * at each update, with placeholders for a missing name or unsynchronised time.
 */
#include "example/ConnectionPanel.h"

#include "engine/objects/Members.h"
#include "net/ServerTime.h"

MEMBERS(ConnectionPanel, view, server, state, clock, warning)

void ConnectionPanel::OnUpdate() {
  server->text = view->Name->empty() ? "No server" : *view->Name;
  state->text = *view->ConnectionState;
  clock->text =
      ServerTime::IsTimeSynced ? ToText(ServerTime::CurrentTime(), "HH:mm:ss") : "--:--:--";
  warning->text = *view->WarningMessage;
}
