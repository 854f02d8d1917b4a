/*
 * Publishes two lists of alliances from AllianceState and the number of invitations among them.
 * Top alliances and search results go into the same bindable, so each update replaces what was
 * listed before. The listeners do the copying while the page is open, and OnShow fills both lists
 * at the start.
 */
#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The alliances among which a player without one chooses, for lists.
class AllianceLists : public GuiPageContent {
 public:
  /// Those that the server recommends or has found, whichever came last.
  Bindable<AllianceState::Alliances> ListedAlliances;
  /// That he wants to join, or that invited him.
  Bindable<AllianceState::Alliances> RequestedAlliances;
  Bindable<int> PendingAllianceInvitationsFound;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;

 private:
  void ShowRequestedAlliances();
};

}  // namespace

MEMBERS(AllianceLists, ListedAlliances, RequestedAlliances, PendingAllianceInvitationsFound)

void AllianceLists::OnEnable() {
  ListenWhileOpen(AllianceState::OnTopAlliancesUpdated,
                  [this] { ListedAlliances = AllianceState::Instance->TopAlliances; });
  ListenWhileOpen(AllianceState::OnFindAlliancesUpdated,
                  [this] { ListedAlliances = AllianceState::Instance->FindAlliances; });
  ListenWhileOpen(AllianceState::OnRequestedAlliancesUpdated,
                  &AllianceLists::ShowRequestedAlliances);
}

void AllianceLists::OnShow(const GuiPageParameters&) {
  // A page that is shown anew starts with the recommended alliances, not with the results of an
  // earlier search.
  ListedAlliances = AllianceState::Instance->TopAlliances;
  ShowRequestedAlliances();
}

void AllianceLists::ShowRequestedAlliances() {
  RequestedAlliances = AllianceState::Instance->RequestedAlliances;
  // Counts the alliances whose request for this player is an invitation. His own applications are
  // left out, and without a known player the count is 0: of three alliances, one of which invited
  // him, the result is 1.
  PendingAllianceInvitationsFound =
      int(std::ranges::count_if(*RequestedAlliances, [](const Ref<AllianceData>& alliance) {
        const Ref<AllianceMemberRequest> request =
            PlayerState::me ? alliance->GetRequest(PlayerState::me->PlayerId) : nullptr;
        return request && request->Invitation;
      }));
}
