/*
 * Fills a row from a player id alone. Refresh looks the player up and sets every bindable, with
 * empty values while he is unknown; the listeners run it again when players or alliances change,
 * so the row completes itself once he arrives.
 */
#include "views/players/DeferredPlayerView.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/LabelTypes.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "views/players/PlayerView.h"

MEMBERS(DeferredPlayerView, Player, Loading, Name, HeroInfo, Portrait, VipIcon, HasRole, Role,
        AllianceName, HasMaster, MasterName, IsOnline, IsLocalPlayer, ViewPlayerProfile)
LIST(DeferredPlayerListView, DeferredPlayerView)

namespace {

std::int32_t PortraitOf(const Player& player) {
  // A player without hero info gets the default avatar's thumb; an avatar without a definition
  // gives 0, as does an unknown player.
  const HeroAvatars avatar = player.HeroInfo ? player.HeroInfo->HeroAvatar : HeroAvatars::Default;
  const Ref<HeroAvatarDefinition> definition = GameDefinitions::HeroAvatars[avatar];
  return definition ? definition->AvatarThumbs[HeroStates::Free] : 0;
}

std::string RoleOf(const Player& player) {
  const Ref<AllianceMemberLevelDefinition> role =
      GameDefinitions::AllianceMemberLevels[player.AllianceMemberLevel];
  // A member level means nothing without an alliance, so it is ignored then.
  if (player.AllianceId.empty() || !role) return "";
  return definitions::GetString(role->Labels, LabelTypes::Name);
}

}  // namespace

void DeferredPlayerView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onPlayersUpdated, &DeferredPlayerView::Refresh);
  Listen(AllianceState::OnAllianceUpdated, &DeferredPlayerView::Refresh);
  Listen(AllianceState::OnMemberListUpdated, &DeferredPlayerView::Refresh);
}

void DeferredPlayerView::Refresh() {
  ItemView::Refresh();
  // With true, a player who isn't known is requested from the server.
  const Ref<::Player> player = PlayerState::GetPlayer(Item(), true);
  Player = player;
  // Only a busy player without a name counts as loading, so a later update of a known one doesn't
  // bring the loading state back.
  Loading = player && player->NetworkBusy && player->Name().empty();
  Name = player ? player->Name() : "";
  HeroInfo = player ? player->HeroInfo : nullptr;
  Portrait.SetCRC(player ? PortraitOf(*player) : 0);
  VipIcon.SetCRC(player ? PlayerView::GetVipIcon(*player) : 0);
  Role = player ? RoleOf(*player) : "";
  // Reads the Role set just above, so the order matters; HasMaster depends on MasterName likewise.
  HasRole = !Role->empty();
  const Ref<AllianceData> alliance = player ? player->Alliance() : nullptr;
  AllianceName = alliance ? alliance->AllianceName : "";
  MasterName = player && player->Subjugator ? player->Subjugator->Name() : "";
  HasMaster = !MasterName->empty();
  IsOnline = player && player->IsOnline;
  IsLocalPlayer = player && player == PlayerState::me;
}

void DeferredPlayerView::ViewPlayerProfile() { PlayerState::Instance->ShowPlayerProfile(Item()); }
