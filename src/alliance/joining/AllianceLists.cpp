#include "alliance/joining/AllianceLists.h"

#include "model/player/PlayerState.h"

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
