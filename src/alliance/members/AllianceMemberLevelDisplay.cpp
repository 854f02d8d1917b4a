/*
 * Fills one row about a role in the player's alliance: its name and icon, who holds it, and a
 * transfer that is under way. News of members, alliance or players leads to Refresh, which reads
 * the role's definition and the alliance anew and hands over to ShowHolder and ShowTransfer.
 * ShowHolder also keeps the holder's id, which ViewHolder uses when the player asks for his
 * profile.
 */
#include "alliance/members/AllianceMemberLevelDisplay.h"

#include "alliance/members/AllianceRoles.h"
#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "views/alliance/MyAlliance.h"
#include "views/players/NameOfPlayer.h"

MEMBERS(AllianceMemberLevelDisplay, Label, Icon, Value, HasHolder, IsUnlocked, RequiredLevel,
        IsTransfering, NewPlayerName, TransferEndTime, CanAssign, AssignNewPlayerToRole, ViewHolder)
LIST(AllianceMemberLevelListView, AllianceMemberLevelDisplay)

void AllianceMemberLevelDisplay::OnEnable() {
  ItemView::OnEnable();
  Listen(AllianceState::OnMemberListUpdated, &AllianceMemberLevelDisplay::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &AllianceMemberLevelDisplay::Refresh);
  Listen(PlayerState::_onPlayersUpdated, &AllianceMemberLevelDisplay::Refresh);
}

void AllianceMemberLevelDisplay::Refresh() {
  ItemView::Refresh();
  const Ref<AllianceMemberLevelDefinition> role = GameDefinitions::AllianceMemberLevels[Item()];
  const Ref<AllianceData> alliance = MyAlliance();
  // Without a definition or an alliance the row keeps its former values.
  if (!role || !alliance) return;
  Label = AllianceRoles::NameOf(Item());
  Icon.SetCRC(role->Images[ImageTypes::Icon]);
  // Has to be set before ShowHolder, which reads it.
  IsUnlocked = role->unlocked;
  RequiredLevel = role->allianceLevelReq;
  ShowHolder(*alliance, role->isUnique);
  ShowTransfer(*alliance);
  CanAssign = role->isUnique && AllianceRoles::LocalPlayerMayGive(Item());
}

// Only a unique role has a holder. For others HasHolder is false and holderId_ empty however many
// members have the role, so ViewHolder does nothing.
void AllianceMemberLevelDisplay::ShowHolder(const AllianceData& alliance, bool isUnique) {
  const Ref<AllianceMember> holder = isUnique ? alliance.GetMemberByRole(Item()) : nullptr;
  holderId_ = holder ? holder->PlayerId : "";
  HasHolder = bool(holder);
  if (!IsUnlocked || alliance.NoOfMembers() == 0) {
    Value = "";
  } else {
    // A unique role shows its holder's name, any other the number of its members, such as "3".
    Value = isUnique ? alliance.GetMemberNames()[Item()]
                     : std::to_string(alliance.GetMemberCounts()[Item()]);
  }
}

void AllianceMemberLevelDisplay::ShowTransfer(const AllianceData& alliance) {
  const auto transfer = AllianceRoles::RunningTransfer(alliance, Item());
  IsTransfering = transfer.has_value();
  NewPlayerName = transfer ? NameOfPlayer(transfer->playerId.value_or("")) : "";
  // The old end time stays when no transfer runs, so it means something only while IsTransfering
  // is true.
  if (transfer) TransferEndTime = TimeUtils::FromUnixTime(transfer->endTime);
}

void AllianceMemberLevelDisplay::AssignNewPlayerToRole() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_rank_player_selection,
                          AllianceRankPlayerSelectionDialogParameters{Item(), MyAlliance()}});
}

void AllianceMemberLevelDisplay::ViewHolder() {
  if (!holderId_.empty()) PlayerState::Instance->ShowPlayerProfile(holderId_);
}
