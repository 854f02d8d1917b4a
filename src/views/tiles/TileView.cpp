/*
 * Copies one tile's record into bindable values and, if asked, builds its sprites below an anchor.
 * Refresh first makes sure that it holds the right record, and may swap it and leave the rest to
 * the pass for the new one. Then the Show methods fill the values, shown_ keeps a copy of the tile
 * for the next comparison, and the sprites and buttons follow. The buttons come last because they
 * read values set before them. Between refreshes, OnLateUpdate can bring the hit points up to
 * date.
 */
#include "views/tiles/TileView.h"

#include "core/TimeUtils.h"
#include "core/scenes/ObjectUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/platform/Clock.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "enums/Terrains.h"
#include "enums/TileStates.h"
#include "model/bases/BaseState.h"
#include "model/cards/Card.h"
#include "model/map/LightweightTileInfo.h"
#include "model/map/MapData.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/reports/ReportInboxPageParameters.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "texts/StringTable.h"
#include "ui/pages/MenuSystem.h"
#include "views/tiles/TilePool.h"
#include "views/tiles/TileSprites.h"

MEMBERS(TileView, Location, Distance, StaminaCost, Terrain, Building, BuildingVariant,
        BuildingSubType, OwnerId, OccupiedBy, IsProtected, IsBeingReleased, IsDemolishingBuilding,
        IsLargeBuilding, BuildingTimeEnd, TeleportTimeEnd, ProtectionTimeEnd, CaptureTimeEnd,
        DespawnTimeEnd, ReleaseTimeEnd, BuildingTimerValid, TeleportTimerValid,
        ProtectionTimerValid, CaptureTimerValid, DespawnTimerValid, ReleaseTimerValid,
        CanSeeCaptureTimer, Effects, Loot, LandLevel, ReignCost, DegradationLevel,
        DegradationTimeEnd, DegradationTimerActive, DegradationStatus, DegradationResourceLevel,
        FieldHP, TotalFieldHP, ShowHPBar, ReinforcementCount, IncomingReinforcementCount,
        IncomingFriendlyAttackCount, IncomingEnemyAttackCount, AttackMinAllianceLevel,
        CanTeleportTo, ShowScouting, AdjacentToLinkableLand, ViableMonumentBuildTarget,
        BuildButtonVisible, CancelBuildButtonVisible, ReleaseLandButtonVisible,
        CancelReleasingLandButtonVisible, DemolishButtonVisible, CancelDemolishButtonVisible,
        IsDirty, tileVisualAnchor, spawnTile, alwaysReinstantiate, includeTileParticles,
        tileObjectLayer, tileRendererLayer, refreshAdjacency, predictHPRegeneration,
        HPRegenerationTickRate, EnableHPBar, CheckMonumentBuildValidity, ViewReportsAtLocation)

namespace {

/// The question takes back ForceRefresh, which is for the map's own views.
bool AreDifferent(Tile a, Tile b) { return Tile::AreTilesDifferent(a, b); }

// The settings hold whole percents: 25 becomes 0.25.
float Percent(GlobalSettings setting) {
  return GameDefinitions::GlobalSettingAsFloat(setting) / 100;
}

/// What a resource base adds to that of the land; none for what it doesn't gather.
std::optional<float> GatheringBonus(Resources resource) {
  static const std::pair<Resources, GlobalSettings> kBonuses[] = {
      {Resources::Wood, GlobalSettings::ResourceBaseGatheringWoodBonus},
      {Resources::Iron, GlobalSettings::ResourceBaseGatheringIronBonus},
      {Resources::Stone, GlobalSettings::ResourceBaseGatheringStoneBonus}};
  for (const auto& [gathered, bonus] : kBonuses) {
    if (gathered != resource) continue;
    // The general share and that of the resource are added, not multiplied: 50 and 25 percent give
    // 0.75.
    return Percent(GlobalSettings::ResourceBaseResourceBonusPercent) + Percent(bonus);
  }
  return {};
}

/// How much more an effect of the land gives with what stands there.
float ChangeByBase(const EffectDefinition& effect, Entities building, bool isMine) {
  const bool gathers = building == Entities::ResourceBase && isMine;
  const auto bonus = gathers ? GatheringBonus(effect.resourceType) : std::nullopt;
  // This asks whether there is a bonus, not whether it is above zero. With a delta of 10 and a
  // bonus of 0.75 the change is 7, so the land gives 17.
  if (bonus) return std::floor(effect.delta * *bonus);
  const bool takesAll =
      building == Entities::City || TileView::BaseTypeAffectsTileResources(building);
  // Taking away the whole delta leaves 0. This also happens on the player's own resource base for
  // a resource without a bonus, and on anybody else's resource base.
  return takesAll ? -effect.delta : 0;
}

}  // namespace

void TileView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<::Tile> tile = Item();
  if (!tile) return;
  const IntVector2 cell{tile->X, tile->Y};
  // The record now tells of another place, so the view goes on with its own copy of what it last
  // showed. A view of (5, 7) stays there although its record has become (80, 12).
  if (cell_ && cell_ != cell) return SetItem(New<::Tile>(*shown_));  // the map has used it again
  cell_ = cell;
  const Ref<::Tile> known = MapData::MainTileContainer().GetTile(tile->X, tile->Y);
  // The map's record wins once it differs. The rest of this pass would still show the old tile,
  // hence the return; in the next pass both are the same record, so it doesn't swap again.
  if (known && known != tile && AreDifferent(*known, *tile)) return SetItem(known);

  // This has to be asked before shown_ is overwritten below, or no change would ever be seen.
  IsDirty = !shown_ || AreDifferent(*shown_, *tile);
  const bool isMine = PlayerState::IsMe(tile->PlayerId);
  Location = Vector2{float(tile->X), float(tile->Y)};
  BuildingVariant = tile->BuildingLevel;
  BuildingSubType = tile->BuildingSubType;
  OwnerId = tile->PlayerId;
  OccupiedBy = tile->OccupiedBy;
  IsProtected = tile->IsProtected;
  IsBeingReleased = tile->IsBeingReleased;
  IsDemolishingBuilding = tile->IsDemolishingBuilding;
  IsLargeBuilding = tile->IsLargeBuilding;
  CanTeleportTo = tile->CanTeleportTo;
  CanSeeCaptureTimer = isMine || tile->alliedToLocalPlayer();
  AttackMinAllianceLevel = tile->AttackMinAllianceLevel;
  ShowScouting = isMine && tile->BuildingType == Entities::FrontierBase;
  ReignCost = tile->ReignCost;
  // This reads Location, so it comes after it is set. It also replaces a distance that a caller
  // measured from another base; he has to ask again after a refresh.
  GetDistanceFromBase(BaseState::Instance->City());
  ShowTimers(*tile);
  ShowSquads(*tile);
  ShowDegradation(*tile);
  ShowTerrain(*tile);
  ShowHitPoints(*tile);
  // Without the map around it there is nothing to tell yet.
  if ((spawnTile || refreshAdjacency) && known)
    AdjacentToLinkableLand = tile->TouchesLinkableLand();
  // A copy, not a reference, since the map may fill its record anew at any time.
  shown_.emplace(*tile);
  if (spawnTile && (IsDirty || alwaysReinstantiate)) InstantiateTile();
  // It reads the owner, the building and the timers from the values above, so it must stay behind
  // them.
  RefreshButtonVisibility();
}

void TileView::ShowTimers(const ::Tile& tile) {
  auto show = [](Bindable<DateTime>& end, Bindable<bool>& isValid, std::int64_t time) {
    end = TimeUtils::FromUnixTime(time);
    // Just a missing time makes a timer invalid; one whose end has passed stays valid until the
    // record changes.
    isValid = time > 0;
  };
  show(BuildingTimeEnd, BuildingTimerValid, tile.BuildingTimeEnd);
  show(ProtectionTimeEnd, ProtectionTimerValid, tile.ProtectionTimeEnd);
  show(CaptureTimeEnd, CaptureTimerValid, tile.CaptureTimeEnd);
  show(DespawnTimeEnd, DespawnTimerValid, tile.DespawnTimeEnd);
  show(ReleaseTimeEnd, ReleaseTimerValid, tile.ReleaseTimeEnd);
  TeleportTimeEnd = TimeUtils::FromUnixTime(tile.TeleportTimeEnd);
  // Unlike the others, this one is held against the server's clock, in milliseconds, and needs a
  // place at one end of the move. It is judged at each refresh, not as time runs on.
  TeleportTimerValid = tile.TeleportTimeEnd > ServerTime::CurrentTimeMS() &&
                       (tile.TeleportingTo || tile.TeleportingFrom);
}

void TileView::ShowSquads(const ::Tile& tile) {
  const auto& attacks = tile.IncomingAttackingSquads;
  const int friendly =
      int(std::ranges::count_if(attacks, [](const Server::DetailedTileSquad& squad) {
        // A squad without a player or alliance is asked about with empty ids.
        return PlayerState::IsAllied(squad.playerId.value_or(""), squad.allianceId.value_or(""));
      }));
  ReinforcementCount = int(tile.ReinforcementSquads.size());
  IncomingReinforcementCount = int(tile.IncomingReinforcingSquads.size());
  IncomingFriendlyAttackCount = friendly;
  // Whatever isn't friendly counts as enemy: 5 attacks with 2 friendly ones leave 3. The size is
  // made an int first, so that the difference is signed.
  IncomingEnemyAttackCount = int(attacks.size()) - friendly;
}

void TileView::ShowDegradation(const ::Tile& tile) {
  const bool isFresh = tile.DegradationLevel == 0;
  // Fresh land has a running timer while it is the player's, degraded land while it is empty. So
  // land at level 2 that he holds shows none, and neither does any land with a resource base.
  DegradationTimerActive = tile.BuildingType != Entities::ResourceBase &&
                           tile.OccupiedBy == (isFresh ? TileStates::Mine : TileStates::Empty);
  DegradationStatus = StringTable::GetString(isFresh ? Strings::TILE_RESOURCE_DEGREDATION
                                                     : Strings::TILE_RESOURCE_REPLENISHING);
  DegradationResourceLevel = StringTable::GetString(isFresh ? Strings::TILE_RESOURCE_ABUNDANT
                                                            : Strings::TILE_RESOURCE_DEGRADED);
  DegradationLevel = tile.DegradationLevel;
  DegradationTimeEnd = TimeUtils::FromUnixTime(tile.DegradationTimeEnd);
}

void TileView::ShowTerrain(const ::Tile& tile) {
  // Labels and images that the new terrain lacks would otherwise stay from the old one. The
  // comparison needs the old value, so it comes before the assignment.
  if (Terrain != tile.Terrain) {
    BindingUtils::ClearValues(Labels);
    BindingUtils::ClearValues(Images);
  }
  Terrain = tile.Terrain;
  Building = tile.BuildingType;
  Loot.SetListValue(GetLootForTerrainType(tile.Terrain));

  // The effects are copied from the definition. Changing them in place would add the base's share
  // again at each refresh, and for all tiles of that terrain.
  std::vector<EffectDefinition> effects;
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile.Terrain];
  LandLevel = terrain ? terrain->level : 0;
  if (terrain) {
    PopulateLabels(terrain->Labels);
    PopulateImages(terrain->Images);
    const auto level = std::size_t(tile.DegradationLevel);
    // A level beyond the list gives no effects: with two entries, levels 0 and 1 have some and 2
    // has none. A negative level turns into a huge number and fails here too.
    if (level < terrain->Levels.size()) effects = terrain->Levels[level];
  }
  for (EffectDefinition& effect : effects) {
    effect.ReducedStrength = tile.DegradationLevel > 0;
    effect.delta += ChangeByBase(effect, tile.BuildingType, tile.OccupiedBy == TileStates::Mine);
  }
  Effects.SetListValue(std::move(effects));
}

void TileView::ShowHitPoints(const ::Tile& tile) {
  const ::Tile::HitPoints hitPoints = tile.GenerateFieldHP();
  FieldHP = hitPoints.now;
  TotalFieldHP = hitPoints.total;
  // The bar compares both values, so they have to be set first.
  RefreshHpBar();
}

void TileView::RefreshHpBar() {
  // Full fields show no bar, and neither do negative hit points; 0 of 100 does show one.
  ShowHPBar = hpBarActive_ && FieldHP >= 0 && FieldHP < *TotalFieldHP;
}

/// The field recovers, also between the server's messages.
void TileView::OnLateUpdate() {
  // Once the field is full nothing is counted any more, until a refresh brings lower hit points.
  if (!Item() || !predictHPRegeneration || FieldHP >= *TotalFieldHP) return;
  sinceRegeneration_ += Clock::DeltaTime();
  if (sinceRegeneration_ < HPRegenerationTickRate) return;
  // What runs over the tick is dropped: at a rate of 1 second and frames of 0.3, the update comes
  // after 1.2, and counting starts again from 0.
  sinceRegeneration_ = 0;
  // The points are worked out anew from the record instead of being added up here, so small errors
  // can't pile up.
  ShowHitPoints(*Item());
}

void TileView::GetDistanceFromBase(const Ref<Base>& base) {
  // The distance is a straight line in cells: from (0, 0) to (3, 4) it is 5. Without a base both
  // distance and cost are 0.
  Distance = base ? (base->Location - *Location).Length() : 0;
  StaminaCost = Distance > 0 ? FloorToInt(Card::CalculateStaminaCost(Distance)) : 0;
}

bool TileView::BaseTypeAffectsTileResources(Entities type) {
  using enum Entities;
  // City is not among them; ChangeByBase adds it for itself.
  return type == DefenceBase || type == Catapult || type == ResourceBase || type == FrontierBase;
}

std::vector<ResourceAmount> TileView::GetLootForTerrainType(Terrains terrain) {
  std::vector<ResourceAmount> loot;
  const Ref<TerrainDefinition>& definition = GameDefinitions::Terrains[terrain];
  if (!definition) return loot;
  for (const Server::Loot& one : definition->Loot) {
    // Loot that isn't an amount of a resource is left out of the list.
    if (one.resourceAmount) loot.emplace_back(*one.resourceAmount, one.lootImportance);
  }
  // Equal amounts keep the order of the definition, so the list doesn't jump between refreshes.
  StableSort(loot, [](const ResourceAmount& a, const ResourceAmount& b) {
    return ResourceAmount::Compare(a, b) < 0;
  });
  return loot;
}

/// An alliance's leader builds it on land that is all the alliance's own.
void TileView::CheckMonumentBuildValidity() {
  const Ref<Player>& me = PlayerState::me;
  // This dereferences me, so it may be called only after the check for null below. An unknown
  // owner counts as not ours.
  auto isOurs = [&](const std::string& ownerId) {
    const Ref<Player> owner = PlayerState::GetPlayer(ownerId, false);
    return owner && owner->AllianceId == me->AllianceId;
  };
  const Ref<::Tile> tile = Item();
  ViableMonumentBuildTarget =
      tile && me && !me->AllianceId.empty() &&
      me->AllianceMemberLevel == AllianceMemberLevels::Leader && isOurs(tile->PlayerId) &&
      std::ranges::all_of(MapData::MainTileContainer().GetAdjacentTiles(tile->X, tile->Y, true),
                          [&](const ::Tile* near) {
                            return !near || (isOurs(near->PlayerId) &&
                                             Base::IsValidToBuildMonumentOver(near->BuildingType));
                          });
}

void TileView::RefreshButtonVisibility() {
  const TileInfoType kind = LightweightTileInfo::GetTileInfoType(Building);
  const bool isMine = OccupiedBy == TileStates::Mine;
  // Both are needed: an end time alone, or the mark alone, doesn't count as releasing.
  const bool isReleasing = ReleaseTimerValid && IsBeingReleased;
  const bool isBuilding = BuildingTimerValid, isLarge = IsLargeBuilding;
  const bool isFree = !isBuilding && Building != Entities::Monument && !isLarge;
  // Land that isn't the player's can still offer this button, if his alliance may put its monument
  // there.
  BuildButtonVisible =
      !isReleasing && isFree && kind == TileInfoType::Land && (isMine || ViableMonumentBuildTarget);
  // Building and demolishing share one timer; IsDemolishingBuilding decides which of the two
  // cancel buttons shows, so they never show together.
  CancelBuildButtonVisible = isBuilding && isMine && !IsDemolishingBuilding;
  // A virtual objective can be released, though nothing can be built on it.
  ReleaseLandButtonVisible = isMine && !isReleasing && isFree &&
                             (kind == TileInfoType::Land || kind == TileInfoType::VirtualObjective);
  CancelReleasingLandButtonVisible = isReleasing && isMine;
  DemolishButtonVisible = kind == TileInfoType::Building && isMine && !isBuilding && !isLarge &&
                          Building != Entities::City;
  CancelDemolishButtonVisible = isBuilding && IsDemolishingBuilding && isMine;
}

void TileView::ViewReportsAtLocation() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_report_inbox,
       ReportInboxPageParameters{.FilterLocation = IntVector2::FromVector2(Location)}});
}

void TileView::CleanTile() {
  // Everything below the anchor goes, so nothing that should last may be hung there.
  if (tileVisualAnchor) TilePool::Instance->DisposeOfPooledData(tileVisualAnchor->Object());
}

void TileView::InstantiateTile() {
  // The old sprites go back first, or the new ones would be put on top of them.
  CleanTile();
  // The mark is cleared even if no sprite comes of it, as with a tile that has no picture.
  IsDirty = false;
  const Handle<SceneObject> tile =
      tileVisualAnchor && Item() ? TileSprites::SpawnTile(*Item(), tileVisualAnchor) : nullptr;
  if (!tile) return;
  if (tileObjectLayer) ObjectUtils::SetLayerRecursively(*tile, *tileObjectLayer);
  for (const Handle<Renderer>& renderer : tile->GetAllInChildren<Renderer>()) {
    if (tileRendererLayer) renderer->sortingLayer = *tileRendererLayer;
    Transform& place = renderer->GetTransform();
    // Depth is flattened for every renderer, whether or not layers were given.
    place.SetLocalPosition({place.LocalPosition().x, place.LocalPosition().y, 0});
  }
  // The depth and perhaps the layers have been changed above, so the pool must restore them before
  // the parts serve another tile.
  for (const Handle<PooledPart>& part : tile->GetAllInChildren<PooledPart>()) part->wasMoved = true;
  for (const Handle<ParticleSystem>& effect : tile->GetAllInChildren<ParticleSystem>()) {
    // It is set both ways, because a pooled effect may come with the setting of its last use.
    effect->emits = includeTileParticles;
  }
}
