/*
 * Takes an attack on a map tile through its checks in a fixed order: outright refusals, the
 * question about losing new player protection, then the warnings about the tile itself. Each step
 * either stops with a dialog or leads on to the next, and `attack` runs at the end of that path.
 * The steps share nothing but the struct and the player's state, and PlayerState::me has to be set
 * before any of them.
 */
#include "squads/selection/TileAttack.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/MonsterTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceData.h"
#include "model/bases/Base.h"
#include "model/map/LightweightTileInfo.h"
#include "model/player/PlayerState.h"
#include "model/squads/Squad.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "views/squads/AscensionWarningDialog.h"

namespace {

bool HasMonsterOf(MonsterTypes race, const Squad& squad) {
  return std::ranges::any_of(squad.GetMonsters(),
                             [=](const auto& monster) { return monster->Race == race; });
}

}  // namespace

void TileAttack::Begin() const {
  if (IsRefused()) return;
  // The callback holds a copy of the whole struct, since the answer can come when Begin has
  // returned and its caller's object is gone.
  ConfirmationDialog::ShowConfirmIfNeeded(
      EndsProtection(*tile), {.headingText = Strings::NEW_PLAYER_PVP_WARNING_TITLE,
                              .infoText = Strings::NEW_PLAYER_PVP_WARNING_DESC,
                              .okAction = {kNoOwner, [attack = *this] { attack.WarnOfTile(); }},
                              .okText = Strings::BUTTON_ATTACK_ANYWAY,
                              .cancelText = Strings::BUTTON_LATER});
}

bool TileAttack::IsRefused() const {
  const Player& me = *PlayerState::me;
  if (tile->BuildingType == Entities::RaidBoss && me.AllianceId.empty()) {
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_required});
    return true;
  }
  if (tile->BuildingType != Entities::City) return false;
  if (tile->PlayerId != me.PlayerId) {
    if (!me.IsSubjugated()) return false;
    GeneralInfoDialog::ShowAtOnce({Strings::ERROR_CAN_NOT_ATTACK_CITY_WHILE_SUBJUGATED,
                                   Strings::MAP_TILE_CAN_NOT_ATTACK_CITY_WHILE_SUBJUGATED});
    return true;
  }
  // The player's own city is barred until the end time; at exactly that time the attack is already
  // allowed.
  if (me.SubjugationSelfProtectionEndTime <= ServerTime::CurrentTime()) return false;
  GeneralInfoDialog::ShowAtOnce(
      {Strings::MAP_TILE_INFO_INVALID_FREE_SELF_ATTACK, Strings::ERROR_CANNOT_FREE_SELF_YET});
  return true;
}

bool TileAttack::IsOnLandOnly(const Tile& tile) {
  return LightweightTileInfo::GetTileInfoType(tile.BuildingType) != TileInfoType::VirtualObjective;
}

bool TileAttack::EndsProtection(const Tile& tile) {
  const Player& me = *PlayerState::me;
  // On a tile with a virtual objective the base's player counts, not the land's. Without a base
  // the owner is empty, which the test below takes as nobody to attack, so there is no warning.
  const std::string owner = IsOnLandOnly(tile) ? tile.PlayerId
                            : tile.TileBase    ? tile.TileBase->playerId
                                               : "";
  return me.IsUnderNewPlayerProtection && !owner.empty() && owner != me.PlayerId &&
         !AllianceData::IsAllianceMember(me.AllianceId, owner);
}

AscensionWarningDialogParameters TileAttack::TowerRequirements() const {
  const Ref<Base> tower = tile->FindTileBase();
  const MonsterTypes race = tower ? tower->RaceRestriction : MonsterTypes();
  // No tower, no restriction and RaceNone come to the same: any squad will do, and the dialog gets
  // the default value as restriction.
  const bool isForAll = race == MonsterTypes() || race == MonsterTypes::RaceNone;
  // Every squad needs at least one monster of the race: with two squads, one of them lacking it,
  // this is false. all_of is true for an empty list, hence the separate test.
  const bool hasRace = !squads.empty() && std::ranges::all_of(squads, [=](const auto& squad) {
    return HasMonsterOf(race, *squad);
  });
  const int dormant = GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerDormant];
  // May be null, and then the level counts as not met, even if the tile asks for 0.
  const Ref<AllianceData> alliance = PlayerState::me->Alliance();
  return {.raceRestriction = isForAll ? MonsterTypes() : race,
          .meetsRaceRestriction = isForAll || hasRace,
          .attackMinAllianceLevel = tile->AttackMinAllianceLevel,
          .meetsAllianceLevel =
              alliance && alliance->GetStat(Stats::Level) >= float(tile->AttackMinAllianceLevel),
          .adjacentToLinkableLand = tile->TouchesLinkableLand(),
          .isDormant = tile->IsProtected && tower && tower->SubType == dormant,
          .confirmAction = attack};
}

void TileAttack::WarnOfTile() const {
  if (tile->BuildingType != Entities::DebrisTower) {
    if (warning.empty()) return attack();
    return ConfirmationDialog::ShowConfirm({.headingText = Strings::TILE_ATTACK_WARNING_TITLE,
                                            .infoText = warning,
                                            .okAction = attack,
                                            .okText = Strings::BUTTON_ATTACK_ANYWAY,
                                            .cancelText = Strings::BUTTON_LATER});
  }
  const AscensionWarningDialogParameters tower = TowerRequirements();
  if (tower.AreMet()) return attack();
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_ascension_warning, tower});
}
