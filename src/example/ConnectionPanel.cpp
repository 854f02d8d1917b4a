#include "example/ConnectionPanel.h"

#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "net/ServerTime.h"
#include "net/SessionEvents.h"
#include "texts/StringTable.h"

MEMBERS(ConnectionPanel, view, server, state, clock, warning)

void ConnectionPanel::OnUpdate() {
  server->text = view->Name->empty() ? "No server" : *view->Name;
  state->text = *view->ConnectionState;
  clock->text =
      ServerTime::IsTimeSynced ? ToText(ServerTime::CurrentTime(), "HH:mm:ss") : "--:--:--";
  warning->text = *view->WarningMessage;
  if (std::optional<ConnectionErrors> problem = SessionEvents::LoginProblem) {
    state->text = StringTable::GetString(Strings::NETWORK_RECONNECTING);
    warning->text = StringTable::GetString(InfoOf(*problem).message);
  }
}
