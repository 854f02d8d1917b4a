/*
 * Shows who holds the player as a vassal and who is a vassal, and lets the player release one
 * where he may. A vassal can be a player or an alliance, so VassalView follows the updates of
 * both. A release goes from the button through a confirmation to Release, which sends the order
 * and judges the outcome by whether the right to release has ended.
 */
#include "views/bases/VassalView.h"

#include "enums/Strings.h"
#include "model/alliance/AllianceMember.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Conquest.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(SubjugatorView, Name, ViewSubjugator)
MEMBERS(VassalView, Name, VassalId, AllianceName, IsPlayer, ShowReleaseButton, ViewVassal,
        ShowPowerBreakdown, ReleaseVassal)
MEMBERS(VassalListView, vassalType)
ENUM_MEMBERS(VassalListView::VassalType, Player, Alliance, All)

namespace {

// Either the vassal is the player's own, or it is his alliance's and the alliance lets him release
// it. While his own state is unknown the answer is no.
bool MayRelease(const Vassal& vassal) {
  if (PlayerState::me && PlayerState::me->IsVassal(vassal)) return true;
  const Ref<AllianceData> own = PlayerState::me ? PlayerState::me->Alliance() : nullptr;
  return own && AllianceState::me && own->CanReleaseVassal(vassal);
}

void Release(const Ref<Vassal>& vassal) {
  // The order carries the vassal's id, so an open release of one does not hold up that of another.
  const auto order = PlayerOrder::Of<Server::ReleaseVassal>(vassal->Id);
  if (order.IsOpen()) return;
  // Holds the vassal until the answer. If he can no longer be released by then, the release counts
  // as done and a refusal need not be shown.
  const auto isFree = [vassal] { return !MayRelease(*vassal); };
  GameServer4X::Send(Server::ReleaseVassal{.vassalId = vassal->Id},
                     order.UntilAnswered(*vassal, RefusalMessage::Unless({kNoOwner, isFree})));
}

}  // namespace

void SubjugatorView::Refresh() {
  NetworkItemView::Refresh();
  Name = Item() ? Item()->Name() : "";
}

void SubjugatorView::ViewSubjugator() {
  if (Item()) Item()->ShowProfile(true);
}

void VassalView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerState, [this](const std::string& playerId) {
    // The event names a player, so rows that show an alliance or somebody else are left alone.
    if (Item() && Item()->IsPlayer && Item()->Id == playerId) Refresh();
  });
  Listen(AllianceState::OnAllianceUpdated, &VassalView::Refresh);  // also those of players
}

void VassalView::Refresh() {
  NetworkItemView::Refresh();
  Name = Item() ? Item()->Name() : "";
  VassalId = Item() ? Item()->Id : "";
  IsPlayer = Item() && Item()->IsPlayer;
  ShowReleaseButton = Item() && MayRelease(*Item());
  // Emptied before the early returns below, or a reused row would keep the name from the vassal
  // before. For an alliance it stays empty, as Name already tells it.
  AllianceName = "";
  if (!Item()) return;
  // Who is not known yet is asked for, and fills in later.
  if (!IsPlayer) return void(AllianceState::GetAlliance(Item()->Id, true));
  // Null while the player is not known; the listeners from OnEnable run Refresh again when news of
  // him comes.
  const Ref<Player> player = PlayerState::GetPlayer(Item()->Id, true);
  const Ref<AllianceData> alliance = player ? player->Alliance() : nullptr;
  if (alliance) AllianceName = alliance->AllianceName;
}

void VassalView::ViewVassal() {
  if (Item()) Item()->ShowProfile(true);
}

void VassalView::ShowPowerBreakdown() {
  if (!Item()) return;
  if (IsPlayer) return PlayerState::Instance->ShowPowerBreakdown(Item()->Id);
  AllianceState::Instance->ShowPowerBreakdown(Item()->Id);
}

void VassalView::ReleaseVassal() {
  if (!Item()) return;
  // By the time he answers, the row may show another one.
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_RELEASE_VASSAL,
                                   .infoText = {Strings::VASSAL_CONFIRM_RELEASE, {*Name}},
                                   .okAction = {kNoOwner, [vassal = Item()] { Release(vassal); }},
                                   .okText = Strings::BUTTON_RELEASE,
                                   .cancelText = Strings::BUTTON_LATER});
}
