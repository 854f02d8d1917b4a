#pragma once

#include "assets/BindableAsset.h"
#include "enums/BattleLogColourTypes.h"
#include "enums/BattleReportContextTypes.h"
#include "enums/BattleReportTypes.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/battles/BattleLogReport.h"
#include "ui/lists/EnumTypesListView.h"
#include "views/ReportView.h"

class Base;
class BattleLog;
class Tile;
enum class CityTiles : std::int32_t;

/// A battle in short, in a list or by itself: who won, where it was, and what the player can do
/// with it. By itself, it shows the first battle log that arrives.
class BattleLogReportView : public ReportView {
 public:
  /// Somebody reads the written log of a battle, whose id this is; empty when he has closed it.
  static Global<Event<const std::string&>> OnBattleLogView;

  Bindable<int> ListIndex{-1};
  Bindable<bool> IsFromMap, IsFromCity, IsFromArena, IsDialog;
  Bindable<bool> IsDefenderEntrenched, IsDefenderSubjugated, IsDefenderProtected, IsDefenderAllied,
      IsDefenderConqueror, IsDefenderMonstersDefeated, IsAttackerReignInsufficient,
      IsAttackerExceedingCost, IsLinkedLand, IsNonTraversableLand, IsGuardianAbsent,
      OverwhelmingDefeat, Unfinished, ErrorOccurred;
  Bindable<bool> IsAttacker, IsDefender;  // the player
  Bindable<bool> IsVictorious, CanViewBattle, IsSiegable;
  Bindable<bool> BattleObjectiveDamaged;
  Bindable<int> BattleObjectiveDamageReceived, BattleObjectiveTotalHP, BattleObjectiveRemainingHP,
      BattleNumber, NumBattlesThatHappened;
  Bindable<std::string> AttackerPlayerId, DefenderPlayerId, VictorId, AttackerName, DefenderName,
      AttackerAllianceName, DefenderAllianceName, Title, SubTitle;
  Bindable<BattleLogColourTypes> TitleColour, SubTitleColour;
  Bindable<std::string> MapLocation, MapStartLocation;  // "12,40", or the building in the city
  Bindable<Ref<Tile>> MapLocationTile;
  Bindable<Ref<Base>> MapLocationBase;
  Bindable<int> MapLocationTileLevel;
  Bindable<Handle<Sprite>> LocationIcon;
  BindableAsset<Sprite> AttackerCommander, DefenderCommander, AttackerHeroAvatar,
      AttackerHeroAvatarThumb, DefenderHeroAvatar, DefenderHeroAvatarThumb;
  Bindable<bool> CanRequestLog;
  Bindable<Ref<::BattleLog>> BattleLog;  // once it is there

  void Refresh() override;

  /// Which battles the player can step to from this one: see BattleLogDisplayDialogParameters.
  void SetBattleRequest(int listIndex, int battleLogCount,
                        Callback<void(BattleLogDisplayDialogData&)> getBattleLogIds,
                        Callback<void()> previousPage, Callback<void()> nextPage);

  // For buttons.
  void RequestViewDetails();
  void RequestViewLog();
  void ShowRollout();
  void RequestGotoCoords() { GotoCoords(false); }
  void RequestGotoStartCoords() { GotoCoords(true); }
  void OnClose() { OnBattleLogView(""); }

  /// The slots in the city where the entity stands, or those that a nest depends on.
  static std::vector<CityTiles> GetDependentCityTiles(Entities entity);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<BattleLogReport> Battle() const;
  void ShowPlace(const BattleLogReport& battle);
  void ShowSides(const BattleLogReport& battle);
  void OnBattleLog(const Ref<::BattleLog>& log);
  void OpenLog(const ::BattleLog& log);
  void GotoCoords(bool start);
  Task AllowLogRequests();

  BattleLogDisplayDialogParameters neighbours_;
  double nextLogRequest_ = 0;
  TaskHandle allowing_;
};

/// A kind of battles that the inbox can be narrowed to.
class BattleReportTypeView : public ItemView<BattleReportTypes> {
 public:
  Bindable<BattleReportTypes> ReportType;
  void Refresh() override;
};

/// What the player picks one from, in a SortFilterDialog.
class BattleReportTypeListView : public EnumTypesListView<BattleReportTypeView> {
 public:
  void ShowAll();
};

/// Whose battles it can be narrowed to.
class BattleReportContextTypeView : public ItemView<BattleReportContextTypes> {
 public:
  Bindable<BattleReportContextTypes> ReportType;
  void Refresh() override;
};
