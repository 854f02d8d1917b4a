/*
 * Turns server records, tile data and entity definitions into one model of a map base and answers
 * questions about it: where it is, what it may do, how many troops and hit points it holds. Each
 * constructor ends up with a Type, a Definition looked up from it or given, and a build time taken
 * from that Definition, in this order. Most answers are computed on demand from the stored fields,
 * the level and state definitions, the global settings and the server clock, so nothing has to be
 * refreshed as time passes. Requests to the server go through ArkMapState.
 */
#include "model/bases/Base.h"

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Collation.h"
#include "engine/language/Format.h"
#include "engine/language/StableSort.h"
#include "engine/values/EnumInfo.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Privacy.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "enums/TileStates.h"
#include "model/StateFacts.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/BaseState.h"
#include "model/bases/SquadMovement.h"
#include "model/map/Tile.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"

using VectorExtensions::ToVector;

namespace {

// The percentage is given in whole points: 200 with 15 percent gives 230, and a negative one
// lowers the value.
float AddPercent(float value, float percent) { return value + value * percent * 0.01f; }

float Setting(GlobalSettings setting) { return GameDefinitions::GlobalSettingAsFloat(setting); }
/// Of a setting that counts whole things.
float WholeSetting(GlobalSettings setting) {
  return float(GameDefinitions::GlobalSettingAsInt(setting));
}

// Adds up the squads one by one, so an id that is listed twice counts twice. Troops in production
// stay apart, for callers that must tell them from those already there.
StateFacts::Troops TroopsOf(const std::vector<std::string>& squadIds) {
  StateFacts::Troops all;
  for (const std::string& id : squadIds) {
    const StateFacts::Troops troops = StateFacts::TroopsOfSquad(id);
    all.count += troops.count;
    all.inProduction += troops.inProduction;
  }
  return all;
}

// Checks for the label before it is read, so a null definition or one without a name gives an
// empty string, which GetName can still replace.
std::string NameOf(const Ref<EntityDefinition>& definition) {
  if (!definition || !definition->Labels.ContainsKey(LabelTypes::Name)) return {};
  return definitions::GetString(definition->Labels, LabelTypes::Name);
}

}  // namespace

// Uses the same loader as later updates, so a new base and a refreshed one are filled alike.
Base::Base(const Server::Base& record) { LoadFromDefinition(record); }

// The definition is read in the initializers and must not be null. Hit points of -1 mark them as
// unknown, which GetEstimatedHitpoints hands on instead of adding recovery to it.
Base::Base(const Ref<EntityDefinition>& definition)
    : Definition(definition),
      Type(definition->type),
      scaffoldingType(Entities::None),
      Hitpoints(-1),
      FieldHPBoost(definition->fieldHPBoost),
      LastHitpointUpdate(ServerTime::CurrentTime()),
      name(NameOf(definition)) {
  SetBuildTime();
}

// Without tile data the base stays of type None with empty ids. The body keeps an order: Type
// comes from the tile first, then Definition is looked up by it, and only then can the name, field
// hit points and build time be read.
Base::Base(const Server::BaseTileData* tileBase, Vector2 location)
    : Location(location),
      Type(Entities::None),
      scaffoldingType(Entities::None),
      LastHitpointUpdate(ServerTime::CurrentTime()),
      PrivacyType(Privacy::Tharnum) {
  if (tileBase) {
    ServerId = tileBase->baseId.value_or("");
    PlayerId = tileBase->playerId;
    Type = tileBase->baseType;
    SubType = tileBase->baseSubType;
    UpgradeLevel = tileBase->baseLevel;
    Hitpoints = tileBase->baseHitPoints;
    MaxHitpoints = tileBase->maxBaseHitPoints;
    PrivacyType = tileBase->privacyType;
    RaceRestriction = tileBase->raceRestriction;
  }
  Definition = GameDefinitions::Entities[Type];
  FieldHPBoost = Definition ? Definition->fieldHPBoost : 0;
  name = NameOf(Definition);
  SetBuildTime();
}

// The tile's own PlayerId replaces the one copied from its base record, so the owner is that of
// the land, also where nothing is built.
Base::Base(const Tile& tile) : Base(tile.TileBase.get(), tile.Location) {
  PlayerId = tile.PlayerId;
  HasDebrisTowerBeenCaptured = tile.HasDebrisTowerBeenCaptured;
}

Base::~Base() = default;

// Overwrites the fields in place, so BaseState can apply an update to an object that others
// already hold. While something is being built, Definition is that of the scaffolding type and not
// of Type, and the build time follows it.
void Base::LoadFromDefinition(const Server::Base& record) {
  ServerId = record.baseId;
  Location = record.location ? ToVector(*record.location) : Vector2();
  Type = record.baseType;
  SubType = record.subType;
  // A zero value is turned into None because the choice of Definition below compares with None
  // alone.
  scaffoldingType = record.scaffoldingType == Entities() ? Entities::None : record.scaffoldingType;
  UpgradeLevel = record.upgradeLevel;
  Hitpoints = record.hitPoints;
  MaxHitpoints = record.maxHitPoints;
  LastHitpointUpdate = TimeUtils::FromUnixTime(record.lastHitPointUpdate);
  UnroutedTime = TimeUtils::FromUnixTime(record.unroutedTime);
  FieldHPBoost = record.fieldHPBoost;
  PrivacyType = record.privacyType;
  OwnedSquadIds = record.squadIds;
  MaximumAllowableSquads = record.maximumAllowableSquads;
  Definition =
      GameDefinitions::Entities[scaffoldingType == Entities::None ? Type : scaffoldingType];
  Task = record.task;
  arkState = record.state;
  EntityId = record.entityId;
  name = record.name;
  PlayerId = record.playerId;
  SetBuildTime();
  RaceRestriction = record.raceRestriction;
  // This flag comes from a Tile, not from the base record, so loading a record resets it.
  HasDebrisTowerBeenCaptured = false;
}

// Takes the duration of upgrade 1 where there is more than one entry, else that of entry 0.
// Without a definition it returns early and InitialBuildTimeSeconds keeps its value. Empty land
// has no definition by nature, so only other types are logged.
void Base::SetBuildTime() {
  if (!Definition) {
    if (Type != Entities::None) {
      VNOutput::LogError("Missing definition or upgrades for base " + EnumName(Type));
    }
    return;
  }
  const auto& upgrades = Definition->Upgrades;
  const Ref<EntityUpgradeDefinition>& first = upgrades[upgrades.size() > 1 ? 1 : 0];
  InitialBuildTimeSeconds = first ? first->duration : 0;
}

// Writes an unset ark state as Landed. Owner, subtype, scaffolding type and the two timestamps are
// not filled in, so loading the result again does not give back an equal base.
Server::Base Base::ToServerData() const {
  return {.baseId = ServerId,
          .location = Server::Coord{.x = ToInt(Location.x), .y = ToInt(Location.y)},
          .baseType = Type,
          .squadIds = OwnedSquadIds,
          .upgradeLevel = UpgradeLevel,
          .hitPoints = Hitpoints,
          .fieldHPBoost = FieldHPBoost,
          .state = ArkState(),
          .entityId = EntityId,
          .task = Task,
          .name = name,
          .maxHitPoints = MaxHitpoints,
          .raceRestriction = RaceRestriction};
}

TileStates Base::Relationship() const { return Tile::CalculateTileRelationshipToLocal(PlayerId); }

bool Base::IsArk() const { return Type == Entities::Ark; }
bool Base::IsCity() const { return Type == Entities::City; }
bool Base::IsDebrisTower() const { return Type == Entities::DebrisTower; }
bool Base::IsDarkShrine() const { return Type == Entities::DarkShrine; }

// The raw field may be 0. Use this one to look up definitions; the tests below that read arkState
// directly handle the unset value in their own way.
ArkStates Base::ArkState() const { return arkState == ArkStates() ? ArkStates::Landed : arkState; }

// Works out the position from the journey's two ends and times, without changing Location. An ark
// that stands still, is preparing or has no Task is at its stored cell.
Vector2 Base::LiveLocation() const {
  if (!IsMoving() || !Task) return Location;
  return SquadMovement::GetLiveLocation(StartLocation(), EndLocation(),
                                        TimeUtils::FromUnixTime(Task->startTime),
                                        TimeUtils::FromUnixTime(Task->endTime));
}
// Either end falls back to the stored cell, so a Task that names only one of them still gives a
// usable route.
Vector2 Base::StartLocation() const {
  return Task && Task->startLocation ? ToVector(*Task->startLocation) : Location;
}
Vector2 Base::EndLocation() const {
  return Task && Task->endLocation ? ToVector(*Task->endLocation) : Location;
}

// A preparing ark is already working but has not left yet.
bool Base::IsMoving() const { return IsWorking() && arkState != ArkStates::Preparing; }
bool Base::IsWorking() const {
  return IsArk() && arkState != ArkStates() && arkState != ArkStates::Landed &&
         arkState != ArkStates::Docked;
}
// Compares the raw state, so an ark whose state is unset counts as away, in line with ArkState
// taking it as landed.
bool Base::IsAwayFromCity() const { return IsArk() && arkState != ArkStates::Docked; }
// Covers only the way out: once an ark has landed or is returning there is nothing left to cancel.
bool Base::CanCancel() const {
  return IsArk() && (arkState == ArkStates::Preparing || arkState == ArkStates::Deploying);
}
// True for every base that is no ark; an ark must be docked.
bool Base::ValidToUpgrade() const { return !IsAwayFromCity(); }
bool Base::CanTransferSquads() const {
  return IsCity() || (IsArk() && arkState == ArkStates::Docked);
}
bool Base::IsAllied() const {
  const TileStates owner = Relationship();
  return owner == TileStates::Mine || owner == TileStates::AlliedPlayerMatch;
}
bool Base::IsPlayerMapBase() const {
  return PlayerState::IsMe(PlayerId) && !IsDarkShrine() && !IsArk() && !IsDebrisTower();
}
bool Base::IsUpgrading() const { return !EntityId.empty() && StateFacts::IsUpgrading(EntityId); }
// The waiting time holds back docked arks only, since RedeployTime gives the earliest date for a
// landed one. The ark may go from the very moment the time is reached, unless its entity is being
// upgraded.
bool Base::CanDeploy() const {
  if (!IsArk() || RedeployTime() > ServerTime::CurrentTime()) return false;
  return (ArkState() == ArkStates::Landed || ArkState() == ArkStates::Docked) && !IsUpgrading();
}

// May be null for a level without a definition; each caller supplies its own fallback.
Ref<ArkLevelDefinition> Base::LevelDefinition() const {
  return GameDefinitions::ArkLevelDefinitions[UpgradeLevel];
}
Ref<ArkStateDefinition> Base::StateDefinition() const {
  return GameDefinitions::ArkStateDefinitions[ArkState()];
}

// The level's bonus is added before the percentage, so the percentage raises both: 1000 and a
// bonus of 200 with 10 percent give 1320. Bases that are neither city nor ark hold none.
int Base::GetMaxTroops() const {
  if (IsCity()) return GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxTroopsPerBase);
  if (!IsArk()) return 0;
  const Ref<ArkLevelDefinition> level = LevelDefinition();
  const float troops =
      WholeSetting(GlobalSettings::ArkMaxMonsters) + (level ? level->maxTroopsBonus : 0);
  return RoundToInt(AddPercent(troops, WholeSetting(GlobalSettings::ArkMaxMonstersPercent)));
}

// Only the player's own arks are computed from the settings. Another player's ark uses the maximum
// the server sent, as do the kinds in UseBaseHitPoints; the rest show the field's hit points.
int Base::GetMaxHitpoints() const {
  if (!IsArk() || !PlayerState::IsMe(PlayerId)) {
    return UseBaseHitPoints(Type, SubType) ? MaxHitpoints : FieldHPBoost;
  }
  const Ref<ArkLevelDefinition> level = LevelDefinition();
  const float hitPoints =
      WholeSetting(GlobalSettings::ArkMaxHP) + (level ? level->maxHitPointsBonus : 0);
  return RoundToInt(AddPercent(hitPoints, Setting(GlobalSettings::ArkMaxHPPercent)));
}

// An ark recovers a share of its maximum: with a maximum of 1000, a setting of 0.1, a state
// multiplier of 2 and a bonus of 50 percent, the share is 0.3, or 300 an hour. A state without a
// definition recovers nothing.
float Base::GetHitpointRecoveryPerHour() const {
  const auto maximum = float(GetMaxHitpoints());
  if (IsArk()) {
    const Ref<ArkStateDefinition> state = StateDefinition();
    const float part = Setting(GlobalSettings::ArkHPRecoveryPerHour) *
                       (state ? state->hitPointsRecoveryMultiplier : 0);
    return maximum * AddPercent(part, Setting(GlobalSettings::ArkRepairSpeedBonus));
  }
  if (!Definition || Definition->fieldHPRecoveryPerHour <= 0) return 0;
  // What has hit points of its own gets no field recovery. Arks have returned by now.
  if (UseBaseHitPoints(Type, SubType)) return 0;
  // The rate grows with the level: 0.05 at level 4 with a level multiplier of 0.25 doubles to 0.1,
  // so a maximum of 1000 regains 100 an hour.
  return Definition->fieldHPRecoveryPerHour *
         (float(UpgradeLevel) * Definition->fieldHPRecoveryLevelMultiplier + 1) * maximum;
}

// Projects the last known value forward and stores nothing. From 400, with 300 an hour, 2.5 hours
// give 1150, which a maximum of 1000 cuts to 1000.
float Base::GetEstimatedHitpoints() const {
  if (Hitpoints < 0) return float(Hitpoints);
  // A clock that was set back takes none away.
  const TimeSpan elapsed = std::max(TimeSpan(), ServerTime::CurrentTime() - LastHitpointUpdate);
  const float now = float(Hitpoints) + float(elapsed.TotalHours()) * GetHitpointRecoveryPerHour();
  return std::min(now, float(GetMaxHitpoints()));
}

// The level multiplies the speed here, so a level without a definition gives 0 and not the plain
// setting.
float Base::GetArkSpeed() const {
  const Ref<ArkLevelDefinition> level = LevelDefinition();
  const float speed =
      WholeSetting(GlobalSettings::ArkTravelSpeed) * (level ? level->speedMultiplier : 0);
  return AddPercent(speed, Setting(GlobalSettings::ArkSpeedBonus));
}

// Counts from UnroutedTime: with 12:00 and a redeploy time of 600 seconds the ark may leave at
// 12:10.
DateTime Base::RedeployTime() const {
  if (!IsArk() || arkState != ArkStates::Docked) return DateTime::Min;
  const Ref<ArkLevelDefinition> level = LevelDefinition();
  return UnroutedTime + TimeSpan::FromSeconds(level ? level->redeployTime : 0);
}

StateFacts::Troops Base::GetTroops() const { return TroopsOf(OwnedSquadIds); }

// Tries the swap on a copy of the ids. If the removed squad is not in this base, the new one
// simply comes on top. Troops in production take up room too, and an exact fit is allowed: 600 and
// 350 with 50 in production fill a maximum of 1000.
bool Base::CanFitSquad(const std::string& newSquadId, const std::string& removedSquadId) const {
  std::vector<std::string> ids = OwnedSquadIds;
  ids.push_back(newSquadId);
  if (auto removed = std::ranges::find(ids, removedSquadId); removed != ids.end()) {
    ids.erase(removed);
  }
  const StateFacts::Troops troops = TroopsOf(ids);
  return GetMaxTroops() >= troops.count + troops.inProduction;
}

// Looks for this very object, not for an equal id, so a Base that a view made for itself gets 0
// while count is still set. Sorting first keeps the numbers independent of the order in which the
// bases are stored.
int Base::GetArkIndex(int& count) const {
  std::vector<Ref<Base>> arks =
      BaseState::Instance->GetBases([](const Base& base) { return base.IsArk(); });
  count = int(arks.size());
  StableSort(arks, BaseState::CreationDateSort);
  auto self = std::find(arks.begin(), arks.end(), this);
  return self == arks.end() ? 0 : int(self - arks.begin()) + 1;
}

// An ark's own name is returned as it is, without number or state. Otherwise the name is built in
// steps: the definition's label, a more specific one from the map building, a number if there are
// several arks, and the state if asked for, as in "Ark 2 (Upgrading)".
std::string Base::GetName(bool includeArkState) const {
  if (IsArk() && !name.empty()) return name;
  std::string shown = NameOf(Definition);
  const Ref<MapBuildingDefinition> looks =
      Definition ? Definition->MapBuildings[UpgradeLevel] : nullptr;
  if (looks) {
    const MapBuildingDefinition inState = looks->InSubState(UpgradeLevel, SubType);
    if (inState.Labels.ContainsKey(LabelTypes::Name)) {
      shown = definitions::GetString(inState.Labels, LabelTypes::Name);
    }
  }
  if (!IsArk()) return shown;
  int count = 0;
  const int index = GetArkIndex(count);
  if (count > 1) shown += Format(" {0}", index);
  if (!includeArkState) return shown;
  // An upgrade replaces the state's label only while the ark is at rest; a journey is shown first.
  if (!IsWorking() && IsUpgrading()) {
    return shown + Format(" ({0})", StringTable::GetString(Strings::BUILDING_STATE_UPGRADING));
  }
  const Ref<ArkStateDefinition> state = StateDefinition();
  if (!state || !state->Labels.ContainsKey(LabelTypes::State)) return shown;
  return shown + Format(" ({0})", definitions::GetString(state->Labels, LabelTypes::State));
}

// The price depends on the time left until the journey ends, so it must be asked for anew while it
// is on display. An ark that is not returning costs 0 gold.
ResourceAmount Base::QuickReturnCost() const {
  const Ref<StoreItem> item = GameDefinitions::StoreItems[StoreItems::QuickReturnArk];
  if (!item || !Task || arkState != ArkStates::Returning) return ResourceAmount::Gold(0);
  return item->Cost * SquadMovement::QuickReturnMultiplier(TimeUtils::FromUnixTime(Task->endTime) -
                                                           ServerTime::CurrentTime());
}

// Nothing is sent until the player confirms. The callback is captured by value because the
// dialog's answer comes after this call has returned.
void Base::QuickReturn(Callback<void()> onRequest) {
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = Strings::MENU_CONFIRM_QUICK_RETURN,
                                   .okAction = {this,
                                                [this, onRequest] {
                                                  ArkMapState::Instance->RequestArkQuickReturn(
                                                      *this, onRequest);
                                                }},
                                   .okText = Strings::BUTTON_AT_ONCE,
                                   .cancelText = Strings::BUTTON_LATER});
}

// A null base sorts before all others. Bases without an entity share the empty EntityId, so
// ServerId decides between them and keeps their order steady.
int Base::CompareTo(const Base* other) const {
  if (!other) return 1;
  const int order = Collate(EntityId, other->EntityId);
  return order != 0 ? order : Collate(ServerId, other->ServerId);
}
