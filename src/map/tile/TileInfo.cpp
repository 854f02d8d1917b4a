/*
 * Works out what the player may do with the tile shown, and why not, and writes it to bindings
 * along with its description and timer. RefreshTileView leads: the base class takes the tile
 * first, then the switches, the warning and the texts are derived from what it found. News of the
 * monument or of the player runs all of that again for the same tile, while news of bases only
 * renews the list and the distance. Hit points have a path of their own through RefreshHP.
 */
#include "map/tile/TileInfo.h"

#include "core/TimeUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/ArkStates.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/MonumentStates.h"
#include "enums/Strings.h"
#include "enums/Teleports.h"
#include "enums/TileStates.h"
#include "model/bases/BaseState.h"
#include "model/bases/MonumentState.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "views/bases/BaseLists.h"
#include "views/bases/LootEventListView.h"
#include "views/tiles/TileSprites.h"
#include "views/tiles/TileView.h"

MEMBERS(TileInfo, tileView, bases, baseView, loot, Icon, LevelTypeDesc, HPTypeDesc, HPAmountDesc,
        HPRecoveryPerHour, Warning, HasTimer, CurrentTimer, CurrentTimerText, HasProtectionTimer,
        CanAttack, OnlyReinforcable, ContainsOwnArk, ShowTeleportButton, CanReturnDarkShrineSquad,
        CanDonateToMonument, CanViewDonationLog, CanCancelTeleport, ShowRewards,
        ShouldShowResources, OnBaseSelected)

namespace {

/// Hit points that were told so lately are as good as new ones.
constexpr double kFreshSeconds = 120;

// NONE becomes an empty text, so callers can pass on what they found without a check.
std::string TextOf(Strings warning, int level = 0) {
  return warning == Strings::NONE ? "" : Format(StringTable::GetString(warning), level);
}

}  // namespace

void TileInfo::OnEnable() {
  LightweightTileInfo::OnEnable();
  // What the player may do follows from his state, and from his alliance's monument.
  const auto showAnew = [this] {
    // A Ref of its own keeps the tile alive while RefreshTileView works on the binding from which
    // it came.
    const Ref<::Tile> shown = *Tile;
    if (shown && PlayerState::me) RefreshTileView(shown);  // nobody is left when the session ends
  };
  Listen(MonumentState::_onMonumentUpdate, showAnew);
  // The event names the player who changed, and news of others is ignored.
  Listen(PlayerState::_onUpdatePlayerState, [showAnew](const std::string& playerId) {
    if (PlayerState::IsMe(playerId)) showAnew();
  });
  Listen(BaseState::_onUpdateBaseStates, [this](const Server::UpdateBaseStates&) {
    ListBases();
    // The selected base may have moved or been replaced, so the distance is taken again.
    OnBaseSelected();
  });
  ListBases();
}

void TileInfo::ListBases() {
  // The list of bases is optional, and OnBaseSelected checks for it as well.
  if (!bases) return;
  std::vector<Ref<::Base>> found =
      BaseState::Instance->GetBases([](const ::Base& base) { return base.CanHoldSquads(); });
  // Stable, so that bases with equal dates don't change places from one update to the next.
  StableSort(found, &BaseState::CreationDateSort);
  bases->SetItems(std::move(found));
  // A selection that is still there after SetItems stays. The city is only the choice where there
  // is none.
  if (!*bases->SelectedItem) bases->Select(BaseState::Instance->City());
}

void TileInfo::OnBaseSelected() {
  if (bases && *bases->SelectedItem) tileView->GetDistanceFromBase(bases->SelectedItem);
}

void TileInfo::RefreshTileView(const Ref<::Tile>& shown) {
  // This has to be asked before the base class takes the new tile, after which both locations
  // would be the same.
  const bool isAnother = !*Tile || (*Tile)->Location != shown->Location;
  LightweightTileInfo::RefreshTileView(shown);
  const ::Tile& tile = **Tile;
  const Entities type = tile.BuildingType;
  const Ref<::Base>& base = *Base;
  // An ally's land is on the player's side only while the land is what is shown. A building on it
  // may still be a target.
  const bool isPlayersSide =
      LocalHeldDarkShrine || (Allied && CurrentTileInfoType == TileInfoType::Land);
  CanAttack = Attackable && !isPlayersSide;
  // The player's own city isn't offered for reinforcement, except while OwnCitySubbed is set.
  const bool isHome = type == Entities::City && IsOwn() && !OwnCitySubbed;
  OnlyReinforcable = Reinforcable && !CanAttack && !isHome;
  ContainsOwnArk = type == Entities::Ark && IsOwn();
  ShowTeleportButton = type == Entities::None && Traversable;
  // The base is read only once LocalHeldDarkShrine holds. With no squad or with two of them the
  // switch stays off.
  CanReturnDarkShrineSquad = LocalHeldDarkShrine && base->OwnedSquadIds.size() == 1;
  const bool isOthers = CanAttack && !OwnCitySubbed;
  ShowRewards = isOthers || IsHeldDebrisTower();
  ShouldShowResources =
      ::Base::ShouldShowResourceEffects(type) && !IsFTUELand && (CanAttack || IsOwn());
  // A default value stands for no teleport that the player could cancel.
  CanCancelTeleport = CancelableTeleport() != Teleports();
  // This needs CanAttack from above: for a target the text warns about the attack, elsewhere it
  // tells what is in the way.
  Warning = CanAttack ? TextOf(FindWarning()) : FindObstacle(isPlayersSide);
  tileView->CheckMonumentBuildValidity();
  tileView->Refresh();
  ShowMonument();
  ShowDescription();
  ShowTimer();
  OnBaseSelected();
  if (loot && baseView) {
    baseView->Refresh();  // it may still be hidden, and show the place before
    loot->SetUp(*baseView);
  }
  const TimeSpan age = ServerTime::CurrentTime() - tile.LastFieldHPUpdate;
  // An age of exactly 120 seconds still counts as fresh. The same tile shown again skips this, so
  // a mere update doesn't mark its details as known.
  if (isAnother && age <= TimeSpan::FromSeconds(kFreshSeconds)) DetailsAreKnown();
}

bool TileInfo::IsOwn() const { return PlayerState::IsMe((*Tile)->PlayerId); }

bool TileInfo::IsHeldDebrisTower() const {
  const Ref<::Base>& base = *Base;
  return base && base->IsDebrisTower() && base->IsAllied() &&
         base->SubType == GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerHeld];
}

/// Land binds some of the player's reign, and so does what stands on it.
bool TileInfo::SufficientReign() const {
  int cost = (*Tile)->ReignCost;
  const Ref<::Base>& base = *Base;
  if (base && base->Definition) {
    // A level without an entry adds nothing. Land that costs 10 with a building whose level costs
    // 25 needs reign for 35.
    const auto level = base->Definition->MapBuildings[base->UpgradeLevel];
    if (level) cost += level->reignCost;
  }
  return PlayerState::HasReignFor(cost);
}

// The first reason that applies is the only one told, so the order ranks them: a tile that isn't
// linked says so even if reign is short too, and ordinary protection comes last.
Strings TileInfo::FindWarning() const {
  const ::Tile& tile = **Tile;
  const bool isVassals = tile.OccupiedBy == TileStates::MyVassal;
  const bool isCity = tile.BuildingType == Entities::City;
  if (IsOwn() || CurrentTileInfoType == TileInfoType::VirtualObjective) return Strings::NONE;
  const Ref<::Player>& owner = *Player;
  if (owner && owner->IsUnderNewPlayerProtection) return Strings::NEW_PLAYER_PROTECTED_INFO;
  if (!tileView->AdjacentToLinkableLand) return Strings::TILE_WARNING_NOT_LINKED;
  if (isCity && PlayerState::me->IsSubjugated()) return Strings::TILE_WARNING_SUBJUGATED;
  if (isCity && isVassals) return Strings::TILE_WARNING_OWN_VASSAL;
  if (!SufficientReign()) return Strings::TILE_WARNING_REIGN;
  // The flag alone isn't enough: allies, vassals, the player's conqueror and arks get no such
  // warning.
  const bool isProtected = tile.IsProtected && !Allied && !isVassals &&
                           tile.OccupiedBy != TileStates::MyConqueror &&
                           tile.BuildingType != Entities::Ark;
  return isProtected ? Strings::TILE_WARNING_PROTECTED : Strings::NONE;
}

/// Why the player can't do here what he could do otherwise.
std::string TileInfo::FindObstacle(bool isPlayersSide) const {
  // On the player's own side the tile isn't asked for a hurdle, and NoTarget leads to the default
  // case.
  const auto hurdle = isPlayersSide ? ::Tile::Hurdle::NoTarget : (*Tile)->FindHurdle();
  switch (hurdle) {
    using enum ::Tile::Hurdle;
    case HordeLevel:
      // The text names the level below: for a horde of level 5 it is 4.
      return TextOf(Strings::TILE_WARNING_HORDE, (*Base)->UpgradeLevel - 1);
    case MonumentLevel:
      return TextOf(
          Strings::TILE_WARNING_MONUMENT,
          GameDefinitions::GlobalSettingAsInt(GlobalSettings::MinimumAttackableMonumentLevel));
    case OwnProtection:
      return TextOf(PlayerState::WhatKeepsSquadsHome());
    default:
      // No hurdle lies in the tile here, so on the player's own side the reason can only be what
      // keeps his squads at home. Elsewhere the text is empty.
      return IsOnOwnSide ? TextOf(PlayerState::WhatKeepsSquadsHome()) : "";
  }
}

// Both ends of the move count, the monument itself and the land within its teleport location, but
// only for the lord of the alliance.
bool TileInfo::MayCancelMonumentTeleport() const {
  return Allied && PlayerState::me->IsAllianceLord() &&
         ((*Tile)->BuildingType == Entities::Monument ||
          MonumentState::Instance->IsLocationWithinMonumentTeleportLocation((*Tile)->Location));
}

Teleports TileInfo::CancelableTeleport() const {
  const ::Tile& tile = **Tile;
  if (!tile.TeleportingTo && !tile.TeleportingFrom) return {};
  // The alliance's teleport goes first: where the tile is also the player's own, his own teleport
  // is not looked at.
  if (MayCancelMonumentTeleport()) return Teleports::MonumentTeleport;
  const auto& own = PlayerState::me->TeleportingInfo;
  return IsOwn() && own ? own->teleportType : Teleports();
}

void TileInfo::ShowMonument() {
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  using enum MonumentStates;
  // The monument may be null, and isOurs covers that for each read below.
  const bool isOurs = AlliedMonument && monument;
  const MonumentStates state = isOurs ? monument->State : MonumentStates();
  const bool takes = state == ResourceDonation || state == SoulDonation;
  const bool canGrow = state == AllGuardiansDefeated || state == Completed;
  // Either a donation is under way or the state allows further growth, and in both cases the
  // highest level rules it out.
  CanDonateToMonument = isOurs && !monument->IsAtMaxLevel() && (takes || canGrow);
  CanViewDonationLog =
      state == AllGuardiansDefeated || state == Guardian || state == GuardianDefeated;
}

void TileInfo::ShowDescription() {
  const ::Tile& tile = **Tile;
  Icon = TileSprites::GetSimpleIcon(tile);
  const Ref<::Base>& base = *Base;
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];
  // Without a base the tile is described as land whatever the type says, so the base is only read
  // where isLand is false.
  const bool isLand = CurrentTileInfoType == TileInfoType::Land || !base;
  const int level = !isLand ? base->UpgradeLevel : terrain ? terrain->level : 0;
  const std::string name = !isLand   ? base->GetName(false)
                           : terrain ? definitions::GetString(terrain->Labels, LabelTypes::Name)
                                     : "";
  const bool isPlayersBase = CurrentTileInfoType == TileInfoType::Building && !base->IsCity();
  // Buildings other than cities, land that can't be crossed and tutorial land show the bare name.
  const bool hasLevel = !isPlayersBase && Traversable && !IsFTUELand;
  LevelTypeDesc =
      hasLevel
          ? Format("{0} {1}", Format(StringTable::GetString(Strings::GENERIC_LVL), level), name)
          : name;

  // Only on the allied side do a tower or a monument with its guardian count as guarded, which
  // labels the hit points as those of a boss.
  const bool isGuarded =
      Allied && base &&
      ((base->IsDebrisTower() &&
        base->SubType == GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerGuardian]) ||
       (base->Type == Entities::Monument &&
        base->SubType == GameDefinitions::BaseSubTypeValues[BaseSubTypes::MonumentGuardianFullHP]));
  const Entities type = base ? base->Type : Entities::None;
  HPTypeDesc =
      StringTable::GetString(type == Entities::Horde                   ? Strings::MENU_TROOPS
                             : type == Entities::RaidBoss || isGuarded ? Strings::MENU_BOSS_HP
                                                                       : Strings::MENU_FHP);
}

void TileInfo::RefreshHP() {
  LightweightTileInfo::RefreshHP();
  const bool isFreeLand = CurrentTileInfoType == TileInfoType::Land && *Tile &&
                          (*Tile)->OccupiedBy == TileStates::Empty;
  // An amount of -1 means not known and is tested first, so even free land shows question marks
  // until the amount is there.
  HPAmountDesc = ActiveHitPointValue == -1 ? StringTable::GetString(Strings::TEXT_QUESTION_MARKS)
                 : isFreeLand              ? "0"
                                           : Format("{0:N0}", *ActiveHitPointValue);
  // What belongs to the land recovers at the same rate as what the building adds.
  const Ref<::Base>& base = *Base;
  const int ofBase = base ? base->GetMaxHitpoints() : 0;
  const int total = std::max(0, *ActiveTotalHitPointValue);
  // The base's rate is scaled up to the whole: a base of 1000 that recovers 100 an hour gives 150
  // when the total is 1500. Without a base, or with a maximum of 0, the result is 0 and nothing is
  // divided.
  HPRecoveryPerHour =
      ofBase > 0 ? base->GetHitpointRecoveryPerHour() * float(total) / float(ofBase) : 0;
}

void TileInfo::ShowTimer() {
  const TileView& tile = *tileView;
  const Ref<::Base>& base = *Base;
  // Cleared first, since the branches below only ever set it. If none applies, the old text and
  // end stay in their bindings and HasTimer tells that they don't count.
  HasTimer = false;
  // Set apart from the choice below, so it can be true while another timer is the one shown.
  HasProtectionTimer = ShowProtection && tile.ProtectionTimeEnd > ServerTime::CurrentTime();
  // There is room for one timer, and the first that applies wins: with a demolition and a despawn
  // at once, the demolition shows. Protection has the last place.
  if (base && base->ArkState() == ArkStates::Preparing && base->Task) {
    ShowTimer(Strings::ARK_PREP_TIMER, TimeUtils::FromUnixTime(base->Task->endTime));
  } else if (tile.IsDemolishingBuilding) {
    ShowTimer(Strings::DEMOLISH_TIMER, tile.BuildingTimeEnd);
  } else if (tile.CaptureTimerValid && tile.CanSeeCaptureTimer) {
    ShowTimer(Strings::CAPTURE_TIMER, tile.CaptureTimeEnd);
  } else if (tile.DespawnTimerValid) {
    ShowTimer(Strings::DESPAWN_TIMER, tile.DespawnTimeEnd);
  } else if (tile.ReleaseTimerValid && tile.CancelReleasingLandButtonVisible) {
    ShowTimer(Strings::RELEASE_TIMER, tile.ReleaseTimeEnd);
  } else if (HasProtectionTimer) {
    ShowTimer(Strings::TILE_PROTECTED, tile.ProtectionTimeEnd);
  }
}

void TileInfo::ShowTimer(Strings text, DateTime end) {
  HasTimer = true;
  CurrentTimerText = StringTable::GetString(text);
  CurrentTimer = end;
}
