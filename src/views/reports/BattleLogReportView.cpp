/*
 * Turns a battle report into the texts, flags and pictures of one list entry, and leads from there
 * to the battle's details or its place. Refresh() fills everything from the item, using the
 * helpers in the unnamed namespace, while ShowWhetherNew() also runs by itself when a battle is
 * opened. What the list passes to SetBattleRequest() is only kept until RequestViewDetails() hands
 * it to the dialog. Places differ by origin: the map has coordinates, the city has a building, and
 * the arena has neither. The small views at the end show the report types and context types from
 * their definitions.
 */
#include "views/reports/BattleLogReportView.h"

#include <algorithm>
#include <cmath>

#include "assets/BundleRegistry.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/content/Assets.h"
#include "enums/BattleTypes.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/entities/CityFacts.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/reports/ReportState.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "views/tiles/TileSprites.h"

MEMBERS(BattleLogReportView, IsNew, IsFromArena, IsVictorious, IsDefeat, IsUndecided, Title,
        SubTitle, Summary, MapLocation, Place, HasStart, LocationIcon, RequestViewDetails,
        RequestGotoCoords, RequestGotoStartCoords)
MEMBERS(BattleReportTypeView, ReportType)
MEMBERS(BattleReportContextTypeView, ReportType)
MEMBERS(BattleReportTypeListView)
LIST(BattleReportContextTypeListView, BattleReportContextTypeView)

namespace {

// Both coordinates are rounded before they are formatted, so 11.6 and 40.2 become "12,40".
std::string Written(Vector2 place) {
  return Format("{0:N0},{1:N0}", std::round(place.x), std::round(place.y));
}

/// Land is only taken beside the attacker's own; with other places that makes no difference.
bool IsOutOfReach(const BattleLogReport& battle) {
  using enum BattleTypes;
  const bool isLand = battle.battleType == MapTile || battle.battleType == EmptyTile ||
                      battle.battleType == PlayerTile;
  return battle.IsFromMap && isLand && !battle.linkedLand;
}

/// What kept the attackers from winning, beside the others' troops, or from taking the land
/// although they won; NONE where nothing did.
Strings ReasonOf(const BattleLogReport& battle) {
  // A won battle has its own short list, since only what kept the land from being taken matters
  // then. The first that applies is told: with too little reign and no way to the land, it is the
  // reign.
  if (battle.AttackerWon()) {
    return battle.attackerReignInsufficient ? Strings::BATTLE_WHY_REIGN
           : battle.nonTraversableLand      ? Strings::BATTLE_WHY_NO_WAY
           : IsOutOfReach(battle)           ? Strings::BATTLE_WHY_NOT_BESIDE
                                            : Strings::NONE;
  }
  // The order is the priority, because only the first true entry is told. A defender both
  // entrenched and allied is reported as entrenched. The last entry catches battles that cannot be
  // viewed and have no more exact reason, so new reasons belong above it.
  const std::pair<bool, Strings> reasons[] = {
      {battle.defenderEntrenched, Strings::BATTLE_WHY_ENTRENCHED},
      {battle.defenderProtected, Strings::BATTLE_WHY_PROTECTED},
      {battle.defenderAllied, Strings::BATTLE_WHY_ALLIED},
      {battle.defenderConqueror, Strings::BATTLE_WHY_CONQUEROR},
      {battle.defenderSubjugated, Strings::BATTLE_WHY_SUBJUGATED},
      {battle.defenderMonstersDefeated, Strings::BATTLE_WHY_BEATEN},
      {battle.attackerExceedsCost, Strings::BATTLE_WHY_COST},
      {battle.attackerReignInsufficient, Strings::BATTLE_WHY_REIGN},
      {battle.nonTraversableLand, Strings::BATTLE_WHY_NO_WAY},
      {battle.guardianAbsent, Strings::BATTLE_WHY_GUARDIAN},
      {battle.unexpectedError || battle.expectedError, Strings::BATTLE_WHY_ERROR},
      {!battle.CanViewBattle(), Strings::BATTLE_WHY_OVERWHELMED}};
  // The projection compares just the flag of each pair, and the search stops at the first that is
  // true.
  const auto found = std::ranges::find(reasons, true, &std::pair<bool, Strings>::first);
  return found == std::end(reasons) ? Strings::NONE : found->second;
}

std::string SummaryOf(const BattleLogReport& battle) {
  std::string summary = battle.SubTitle;
  // The line break goes before a line, and only when something is there already, so an empty
  // subtitle leaves no blank line at the top.
  const auto add = [&](const std::string& line) {
    summary += (summary.empty() ? "" : "\n") + line;
  };
  // A single battle gets no such line; the second of three is told as battle 2 of 3.
  if (battle.numBattlesThatHappened > 1) {
    add(Format(StringTable::GetString(Strings::REPORT_WAVE), battle.battleNumber,
               battle.numBattlesThatHappened));
  }
  if (battle.battleObjectiveDamaged) {
    add(Format(StringTable::GetString(Strings::BATTLE_DAMAGE), battle.battleObjectiveDamageReceived,
               battle.battleObjectiveRemainingHP, battle.battleObjectiveTotalHP));
  }
  const Strings reason = ReasonOf(battle);
  if (reason != Strings::NONE) add(StringTable::GetString(reason));
  if (battle.TookLand()) add(StringTable::GetString(Strings::BATTLE_LAND_TAKEN));
  return summary;
}

/// Of the land, where nothing stood on it.
int LevelOfPlace(const BattleLogReport& battle) {
  const Ref<TerrainDefinition> land = GameDefinitions::Terrains[battle.mapLocationTerrainType];
  // A level below 1 counts as nothing standing there. On the map, level 0 on terrain of level 3
  // gives 3, while a building of level 5 gives 5 whatever the terrain is. Terrain without a
  // definition gives 0, which ShowPlace() leaves out.
  const bool isLand = battle.IsFromMap && battle.mapLocationEntityLevel < 1;
  return !isLand ? battle.mapLocationEntityLevel : land ? land->level : 0;
}

std::string OpponentOf(const BattleLogReport& battle) {
  return battle.attackersPerspective ? battle.GetDefenderName() : battle.attackerName;
}

}  // namespace

// Null when the item is not a battle report, so each caller checks it before use.
Ref<BattleLogReport> BattleLogReportView::Battle() const {
  return RefCast<BattleLogReport>(Item());
}

void BattleLogReportView::OnEnable() {
  // Opening a battle only changes whether it is new, so this listener spares the rest of
  // Refresh().
  Listen(ReportState::BattleOpened, &BattleLogReportView::ShowWhetherNew);
  ReportView::OnEnable();
}

void BattleLogReportView::Refresh() {
  ReportView::Refresh();
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  ShowWhetherNew();
  IsFromArena = battle->IsFromArena;
  IsVictorious = battle->IsVictorious();
  IsDefeat = battle->IsDefeat();
  IsUndecided = battle->unfinished;
  Title = TitleOf(*battle);
  // The opponent moves into the subtitle only if the battle has a title. Without one, TitleOf()
  // has already used the opponent's name, and it would stand there twice.
  SubTitle =
      battle->SubTitle.empty() && !battle->Title.empty() ? OpponentOf(*battle) : battle->SubTitle;
  Summary = SummaryOf(*battle);
  PopulateLabels(battle->Labels);
  PopulateImages(battle->Images);
  // Comes after the battle's own labels, because for a battle in the city ShowPlace() fills in the
  // labels of the building too.
  ShowPlace(*battle);
}

void BattleLogReportView::ShowWhetherNew() {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  // A report can also be about a battle between others, which is not marked as new, and neither is
  // one from the arena. For the rest, either sign is enough to clear the mark: the report's Read
  // flag, or the battle's id among those opened.
  const bool isOwn = PlayerState::IsMe(battle->attackerPlayerId.value_or("")) ||
                     PlayerState::IsMe(battle->defenderPlayerId.value_or(""));
  IsNew = isOwn && !battle->IsFromArena && !Item()->Read &&
          !ReportState::Instance->WasOpened(battle->battleLogId.value_or(""));
}

std::string BattleLogReportView::TitleOf(const BattleLogReport& battle) {
  return battle.Title.empty() ? OpponentOf(battle) : battle.Title;
}

Handle<Sprite> BattleLogReportView::PictureOfPlace(const BattleLogReport& battle) {
  if (battle.IsFromArena) return Assets::Find<Sprite>("icons/arena");
  // Whatever is neither from the arena nor from the city gets a tile's icon, chosen by what stood
  // there, its level and the terrain. A city building without a definition asks the registry for
  // asset 0.
  if (!battle.IsFromCity) {
    return TileSprites::GetSimpleTileIcon(battle.mapLocationEntityType,
                                          battle.mapLocationEntityLevel,
                                          battle.mapLocationTerrainType, 1);
  }
  const Ref<EntityDefinition> building = GameDefinitions::Entities[battle.CityEntity];
  return BundleRegistry::LoadAsset<Sprite>(building ? building->Images[ImageTypes::Main] : 0);
}

void BattleLogReportView::ShowPlace(const BattleLogReport& battle) {
  LocationIcon = PictureOfPlace(battle);
  MapLocation = battle.IsFromMap ? Written(battle.MapLocation) : "";
  // Compares the exact positions, not the rounded ones that are shown.
  HasStart = battle.IsFromMap && battle.MapStartLocation != battle.MapLocation;
  // Replaces the empty text set above by the building's name; a battle from the arena keeps it
  // empty.
  if (battle.IsFromCity) {
    const Ref<EntityDefinition> building = GameDefinitions::Entities[battle.CityEntity];
    if (building) PopulateLabels(building->Labels);
    MapLocation = building ? definitions::GetString(building->Labels, LabelTypes::Name) : "";
  }
  const int level = LevelOfPlace(battle);
  // Must come after MapLocation has its final value, which it repeats. Level 0 leaves "12,40"
  // alone, and level 3 makes it "12,40 · Level 3".
  Place = level < 1 ? *MapLocation
                    : Format("{0} · {1}", *MapLocation,
                             Format(StringTable::GetString(Strings::REQUIREMENT_LEVEL), level));
}

void BattleLogReportView::SetBattleRequest(
    int listIndex, int battleLogCount, Callback<void(BattleLogDisplayDialogData&)> getBattleLogIds,
    Callback<void()> previousPage, Callback<void()> nextPage) {
  neighbours_.logIndex = listIndex;
  neighbours_.totalLogCount = battleLogCount;
  neighbours_.getBattleLogIds = std::move(getBattleLogIds);
  neighbours_.onPreviousPage = std::move(previousPage);
  neighbours_.onNextPage = std::move(nextPage);
}

void BattleLogReportView::RequestViewDetails() {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  // A copy, so that the neighbours stay as the list set them and the button works again. Only
  // logData is replaced, taken from parameters built for this battle's id, while index, count and
  // callbacks go along unchanged.
  BattleLogDisplayDialogParameters shown = neighbours_;
  shown.logData = BattleLogDisplayDialogParameters(battle->battleLogId.value_or("")).logData;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_battle_report, shown});
}

// Its place.

void BattleLogReportView::GotoCoords(bool start) {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  // On the map the pages close first, and then the view moves to the chosen end of the attack and
  // selects the tile.
  if (battle->IsFromMap) {
    DialogSystem::CloseAllPages();
    return MapFacts::ViewCoordinates(
        {.DesiredFocusPoint = start ? battle->MapStartLocation : battle->MapLocation,
         .SelectTile = true});
  }
  // A battle from the arena has no place to go to, so the button does nothing.
  if (!battle->IsFromCity) return;
  const std::vector<CityTiles> tiles = GetDependentCityTiles(battle->CityEntity);
  // Checked before any page closes, so that a failed search leaves the player where he was.
  if (tiles.empty()) {
    return VNOutput::LogError("Nothing in the city shows " + EnumName(battle->CityEntity));
  }
  DialogSystem::CloseAllPages();
  // Only the first of the tiles is used, even if the entity stands on several.
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map, CityPageParameters{tiles.front()}},
                         {.flattenStack = true});
}

std::vector<CityTiles> BattleLogReportView::GetDependentCityTiles(Entities entity) {
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[entity];
  std::vector<CityTiles> tiles = CityFacts::TilesOf(entity);
  // Anything but a nest is done here, even with no tiles found. Only nests are followed further.
  if (!definition || !definition->IsMonsterNest()) return tiles;
  // Kept apart from the loop, which moves entity along the chain; the fallback at the end needs
  // the nest that was asked for.
  const Ref<EntityPreExistingDefinition> nest = GameDefinitions::EntityPreExisting[entity];
  std::vector<Entities> visited;  // two of them may name each other
  // Each round goes from an entity to the one whose first location is this one's second, until one
  // stands in the city. If A leads to B and B back to A, the third check finds A among the visited
  // and the loop ends without tiles.
  while (tiles.empty() && !std::ranges::count(visited, entity)) {
    visited.push_back(entity);
    const Ref<EntityPreExistingDefinition> own = GameDefinitions::EntityPreExisting[entity];
    if (!own || own->cityLocation.size() < 2) break;
    const CityTiles location = own->cityLocation[1];
    const auto stands =
        std::ranges::find_if(GameDefinitions::EntityPreExisting, [&](const auto& at) {
          return !at.value->cityLocation.empty() && at.value->cityLocation.front() == location;
        });
    // No pre-existing entity has its first location there, so the slot itself is the answer.
    if (stands == GameDefinitions::EntityPreExisting.end()) return {location};
    entity = (*stands).key;
    tiles = CityFacts::TilesOf(entity);
  }
  const bool hasPlace = nest && !nest->cityLocation.empty();
  if (tiles.empty() && hasPlace) tiles = {nest->cityLocation.front()};  // it was beaten
  return tiles;
}

void BattleReportTypeView::Refresh() {
  ItemView::Refresh();
  // Set even where the type has no definition; only the labels are missing then.
  ReportType = Item();
  const auto definition = GameDefinitions::BattleReportTypeDefinitions[Item()];
  if (definition) PopulateLabels(definition->Labels);
}

void BattleReportTypeListView::ShowAll() {
  std::vector<BattleReportTypes> all;
  // The definitions decide what can be picked, so a type without one does not appear in the list.
  for (const auto& [type, definition] : GameDefinitions::BattleReportTypeDefinitions) {
    all.push_back(type);
  }
  Show(all);
}

void BattleReportContextTypeView::Refresh() {
  ItemView::Refresh();
  ReportType = Item();
  const auto definition = GameDefinitions::BattleReportContextTypeDefinitions[Item()];
  if (definition) PopulateLabels(definition->Labels);
}
