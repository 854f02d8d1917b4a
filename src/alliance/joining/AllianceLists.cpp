#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"

namespace {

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

}  // namespace

MEMBERS(AllianceLists, ListedAlliances, RequestedAlliances, PendingAllianceInvitationsFound)

void AllianceLists::OnEnable() {
  const AllianceState& state = *AllianceState::Instance;
  Listen(AllianceState::OnTopAlliancesUpdated, [&] { ListedAlliances = state.TopAlliances; });
  Listen(AllianceState::OnFindAlliancesUpdated, [&] { ListedAlliances = state.FindAlliances; });
  Listen(AllianceState::OnRequestedAlliancesUpdated, &AllianceLists::ShowRequestedAlliances);
  ListedAlliances = state.TopAlliances;
  ShowRequestedAlliances();
}

void AllianceLists::ShowRequestedAlliances() {
  RequestedAlliances = AllianceState::Instance->RequestedAlliances;
  PendingAllianceInvitationsFound =
      int(std::ranges::count_if(*RequestedAlliances, [](const Ref<AllianceData>& alliance) {
        const Ref<AllianceMemberRequest> request =
            PlayerState::me ? alliance->GetRequest(PlayerState::me->PlayerId) : nullptr;
        return request && request->Invitation;
      }));
}
