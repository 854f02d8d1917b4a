#pragma once

#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceState.h"

/// The alliances among which a player without one chooses, for lists.
class AllianceLists : public Component {
 public:
  /// Those that the server recommends or has found, whichever came last.
  Bindable<AllianceState::Alliances> ListedAlliances;
  /// That he wants to join, or that invited him.
  Bindable<AllianceState::Alliances> RequestedAlliances;
  Bindable<int> PendingAllianceInvitationsFound;

 protected:
  void OnEnable() override;

 private:
  void ShowRequestedAlliances();
};
