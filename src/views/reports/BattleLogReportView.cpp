#include "views/reports/BattleLogReportView.h"

#include <algorithm>
#include <cmath>

#include "definitions/CatalogueDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/native/WebView.h"
#include "engine/platform/Clock.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "model/bases/Base.h"
#include "model/battles/BattleLogState.h"
#include "model/entities/CityFacts.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "views/tiles/TileSprites.h"

MEMBERS(BattleLogReportView, ListIndex, IsFromMap, IsFromCity, IsFromArena, IsDialog,
        IsDefenderEntrenched, IsDefenderSubjugated, IsDefenderProtected, IsDefenderAllied,
        IsDefenderConqueror, IsDefenderMonstersDefeated, IsAttackerReignInsufficient,
        IsAttackerExceedingCost, IsLinkedLand, IsNonTraversableLand, IsGuardianAbsent,
        OverwhelmingDefeat, Unfinished, ErrorOccurred, IsAttacker, IsDefender, IsVictorious,
        CanViewBattle, IsSiegable, BattleObjectiveDamaged, BattleObjectiveDamageReceived,
        BattleObjectiveTotalHP, BattleObjectiveRemainingHP, BattleNumber, NumBattlesThatHappened,
        AttackerPlayerId, DefenderPlayerId, VictorId, AttackerName, DefenderName,
        AttackerAllianceName, DefenderAllianceName, Title, SubTitle, TitleColour, SubTitleColour,
        MapLocation, MapStartLocation, MapLocationTile, MapLocationBase, MapLocationTileLevel,
        LocationIcon, AttackerCommander, DefenderCommander, AttackerHeroAvatar,
        AttackerHeroAvatarThumb, DefenderHeroAvatar, DefenderHeroAvatarThumb, CanRequestLog,
        BattleLog, RequestViewDetails, RequestViewLog, ShowRollout, RequestGotoCoords,
        RequestGotoStartCoords, OnClose)
MEMBERS(BattleReportTypeView, ReportType)
MEMBERS(BattleReportContextTypeView, ReportType)
MEMBERS(BattleReportTypeListView)
LIST(BattleReportContextTypeListView, BattleReportContextTypeView)

Global<Event<const std::string&>> BattleLogReportView::OnBattleLogView;

namespace {

constexpr double kSecondsBetweenLogRequests = 2;

std::string Written(Vector2 place) {
  return Format("{0:N0},{1:N0}", std::round(place.x), std::round(place.y));
}

}  // namespace

Ref<BattleLogReport> BattleLogReportView::Battle() const {
  return RefCast<BattleLogReport>(Item());
}

void BattleLogReportView::OnEnable() {
  ReportView::OnEnable();
  Listen(BattleLogState::_onUpdateBattleLogState, &BattleLogReportView::OnBattleLog);
  nextLogRequest_ = 0;
  allowing_ = StartTask(AllowLogRequests());
}

void BattleLogReportView::OnDisable() {
  allowing_.Stop();
  ReportView::OnDisable();
  SetItem({});
  BattleLog = Ref<::BattleLog>();
}

Task BattleLogReportView::AllowLogRequests() {
  for (;;) {
    CanRequestLog = Clock::RealTime() >= nextLogRequest_ && !BattleLogState::Instance->IsAwaiting();
    co_await Seconds(0.5f);
  }
}

void BattleLogReportView::Refresh() {
  ReportView::Refresh();
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  const BattleLogReport& from = *battle;
  IsFromMap = from.IsFromMap;
  IsFromCity = from.IsFromCity;
  IsFromArena = from.IsFromArena;
  IsDialog = from.IsDialog;
  IsDefenderEntrenched = from.defenderEntrenched;
  IsDefenderSubjugated = from.defenderSubjugated;
  IsDefenderProtected = from.defenderProtected;
  IsDefenderAllied = from.defenderAllied;
  IsDefenderConqueror = from.defenderConqueror;
  IsDefenderMonstersDefeated = from.defenderMonstersDefeated;
  IsAttackerReignInsufficient = from.attackerReignInsufficient;
  IsAttackerExceedingCost = from.attackerExceedsCost;
  IsLinkedLand = from.linkedLand;
  IsNonTraversableLand = from.nonTraversableLand;
  IsGuardianAbsent = from.guardianAbsent;
  OverwhelmingDefeat = from.overwhelmingDefeat;
  Unfinished = from.unfinished;
  ErrorOccurred = from.unexpectedError || from.expectedError;
  IsVictorious = from.IsVictorious();
  CanViewBattle = from.CanViewBattle();
  IsSiegable = from.IsSiegable();
  BattleObjectiveDamaged = from.battleObjectiveDamaged;
  BattleObjectiveDamageReceived = from.battleObjectiveDamageReceived;
  BattleObjectiveTotalHP = from.battleObjectiveTotalHP;
  BattleObjectiveRemainingHP = from.battleObjectiveRemainingHP;
  BattleNumber = from.battleNumber;
  NumBattlesThatHappened = from.numBattlesThatHappened;
  Title = from.Title;
  SubTitle = from.SubTitle;
  TitleColour = from.titleColourType;
  SubTitleColour = from.subTitleColourType;
  PopulateLabels(from.Labels);
  PopulateImages(from.Images);
  ShowSides(from);
  ShowPlace(from);
}

void BattleLogReportView::ShowSides(const BattleLogReport& battle) {
  AttackerPlayerId = battle.attackerPlayerId.value_or("");
  DefenderPlayerId = battle.defenderPlayerId.value_or("");
  VictorId = battle.victorId.value_or("");
  const std::string me = PlayerState::me ? PlayerState::me->PlayerId : "";
  IsAttacker = !me.empty() && *AttackerPlayerId == me;
  IsDefender = !me.empty() && *DefenderPlayerId == me;
  AttackerName = battle.attackerName;
  DefenderName = battle.defenderName;
  AttackerAllianceName = battle.attackerAllianceName;
  DefenderAllianceName = battle.defenderAllianceName;
  AttackerCommander.SetCRC(battle.attackerCommanderImage);
  DefenderCommander.SetCRC(battle.defenderCommanderImage);
  const auto showHero = [](HeroAvatars type, HeroStates state, BindableAsset<Sprite>& avatar,
                           BindableAsset<Sprite>& thumb) {
    const Ref<HeroAvatarDefinition> definition = GameDefinitions::HeroAvatars[type];
    avatar.SetCRC(definition ? definition->Avatars[state] : 0);
    thumb.SetCRC(definition ? definition->AvatarThumbs[state] : 0);
  };
  showHero(battle.attackerHeroAvatarType, battle.attackerHeroStateType, AttackerHeroAvatar,
           AttackerHeroAvatarThumb);
  showHero(battle.defenderHeroAvatarType, battle.defenderHeroStateType, DefenderHeroAvatar,
           DefenderHeroAvatarThumb);
}

void BattleLogReportView::ShowPlace(const BattleLogReport& battle) {
  const Entities type = battle.mapLocationEntityType;
  const int level = battle.mapLocationEntityLevel;
  const Ref<Tile> tile = New<Tile>(ToInt(std::round(battle.MapLocation.x)),
                                   ToInt(std::round(battle.MapLocation.y)), nullptr);
  tile->Terrain = battle.mapLocationTerrainType;
  tile->BuildingType = type;
  tile->BuildingSubType = type == Entities::RaidBoss ? 1 : 0;
  tile->BuildingLevel = level;
  MapLocationTileLevel = level >= 1 ? level : tile->LandLevel();
  LocationIcon = TileSprites::GetSimpleTileIcon(type, level, battle.mapLocationTerrainType, 1);
  MapLocationTile = battle.IsFromMap ? tile : nullptr;
  const Ref<EntityDefinition> base = GameDefinitions::Entities[type];
  MapLocationBase = battle.IsFromMap && base ? New<Base>(base) : nullptr;
  MapLocation = battle.IsFromMap ? Written(battle.MapLocation) : "";
  MapStartLocation = battle.IsFromMap ? Written(battle.MapStartLocation) : "";
  if (battle.IsFromCity) {
    const Ref<EntityDefinition> building = GameDefinitions::Entities[battle.CityEntity];
    if (building) PopulateLabels(building->Labels);
    MapLocation = building ? definitions::GetString(building->Labels, LabelTypes::Name) : "";
  }
}

void BattleLogReportView::SetBattleRequest(
    int listIndex, int battleLogCount, Callback<void(BattleLogDisplayDialogData&)> getBattleLogIds,
    Callback<void()> previousPage, Callback<void()> nextPage) {
  ListIndex = listIndex;
  neighbours_.logIndex = listIndex;
  neighbours_.totalLogCount = battleLogCount;
  neighbours_.getBattleLogIds = std::move(getBattleLogIds);
  neighbours_.onPreviousPage = std::move(previousPage);
  neighbours_.onNextPage = std::move(nextPage);
}

// The written log, and the details.

void BattleLogReportView::OnBattleLog(const Ref<::BattleLog>& log) {
  if (!Item()) SetItem(log->Report);
  const Ref<BattleLogReport> battle = Battle();
  if (battle && battle->battleLogId == log->Id) BattleLog = log;
}

void BattleLogReportView::RequestViewDetails() {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  BattleLogDisplayDialogParameters shown = neighbours_;
  shown.logData = BattleLogDisplayDialogParameters(battle->battleLogId.value_or("")).logData;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_battle_report, shown});
}

void BattleLogReportView::OpenLog(const ::BattleLog& log) {
  OnBattleLogView(log.Id);
  VNPlugin::WebView::OpenWebViewWithHTML(log.HTML, log.HTMLHost, "veshmoor://exit");
}

void BattleLogReportView::RequestViewLog() {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle || !CanRequestLog) return;
  CanRequestLog = false;
  nextLogRequest_ = Clock::RealTime() + kSecondsBetweenLogRequests;
  const std::string id = battle->battleLogId.value_or("");
  const Ref<::BattleLog> known = BattleLogState::Instance->GetBattleLog(id);
  if (known && known->Log) return OpenLog(*known);
  BattleLogState::Instance->RequestBattleLog(id, true,
                                             {this, [this, id](const Ref<::BattleLog>& log) {
                                                if (log) return OpenLog(*log);
                                                VNOutput::LogError("There is no battle log " + id);
                                              }});
}

void BattleLogReportView::ShowRollout() {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  const std::string id = battle->battleLogId.value_or("");
  BattleLog = BattleLogState::Instance->GetBattleLog(id);
  if (!*BattleLog) BattleLogState::Instance->RequestBattleLog(id, true);
}

// Its place.

void BattleLogReportView::GotoCoords(bool start) {
  const Ref<BattleLogReport> battle = Battle();
  if (!battle) return;
  if (battle->IsFromMap) {
    DialogSystem::CloseAllPages();
    return MapFacts::ViewCoordinates(
        {.DesiredFocusPoint = start ? battle->MapStartLocation : battle->MapLocation,
         .SelectTile = true});
  }
  if (!battle->IsFromCity) return;
  const std::vector<CityTiles> tiles = GetDependentCityTiles(battle->CityEntity);
  if (tiles.empty()) {
    return VNOutput::LogError("Nothing in the city shows " + EnumName(battle->CityEntity));
  }
  DialogSystem::CloseAllPages();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map, CityPageParameters{tiles.front()}},
                         {.flattenStack = true});
}

std::vector<CityTiles> BattleLogReportView::GetDependentCityTiles(Entities entity) {
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[entity];
  std::vector<CityTiles> tiles = CityFacts::TilesOf(entity);
  if (!definition || !definition->IsMonsterNest()) return tiles;
  std::vector<Entities> visited;  // two of them may name each other
  while (tiles.empty() && !std::ranges::count(visited, entity)) {
    visited.push_back(entity);
    const Ref<EntityPreExistingDefinition> own = GameDefinitions::EntityPreExisting[entity];
    if (!own || own->cityLocation.size() < 2) break;
    const CityTiles location = own->cityLocation[1];
    const auto stands =
        std::ranges::find_if(GameDefinitions::EntityPreExisting, [&](const auto& at) {
          return !at.value->cityLocation.empty() && at.value->cityLocation.front() == location;
        });
    if (stands == GameDefinitions::EntityPreExisting.end()) return {location};
    entity = (*stands).key;
    tiles = CityFacts::TilesOf(entity);
  }
  return tiles;
}

void BattleReportTypeView::Refresh() {
  ItemView::Refresh();
  ReportType = Item();
  const auto definition = GameDefinitions::BattleReportTypeDefinitions[Item()];
  if (definition) PopulateLabels(definition->Labels);
}

void BattleReportTypeListView::ShowAll() {
  std::vector<BattleReportTypes> all;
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
