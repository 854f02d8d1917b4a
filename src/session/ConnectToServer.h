#pragma once

#include <compare>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "session/WorldServerManager.h"

/// One world in the list from which the player chooses: what its row shows, and what a press does.
class ConnectToServer : public Component {
 public:
  Bindable<std::string> ServerName, ServerURL;
  Bindable<bool> IsDefault;  // it was joined last
  Bindable<bool> IsServerCompatible;

  void SetServer(const WorldServer& world);
  /// Only where this client can.
  void Connect();

  /// The world that was joined last comes first, and what can't be joined last.
  std::weak_ordering operator<=>(const ConnectToServer& other) const;
};
