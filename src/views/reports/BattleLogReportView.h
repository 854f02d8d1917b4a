#pragma once

#include "enums/BattleReportContextTypes.h"
#include "enums/BattleReportTypes.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/battles/BattleLogReport.h"
#include "ui/lists/EnumTypesListView.h"
#include "views/ReportView.h"

enum class CityTiles : std::int32_t;

/// A battle in short, in a list or by itself: who won, where it was, and what the player can do
/// with it.
class BattleLogReportView : public ReportView {
 public:
  Bindable<bool> IsNew;  ///< a battle of the player's own that he has not read about yet
  Bindable<bool> IsFromArena;
  Bindable<bool> IsVictorious, IsDefeat, IsUndecided;  // one of them
  Bindable<std::string> Title, SubTitle;
  /// Line by line: its subtitle, which of several battles it was, what was damaged, and why an
  /// attack came to nothing.
  Bindable<std::string> Summary;
  Bindable<std::string> MapLocation;  // "12,40", or the building in the city
  Bindable<std::string> Place;        ///< the same, with the level of the land or building
  Bindable<bool> HasStart;            ///< whoever attacked came from another place on the map
  Bindable<Handle<Sprite>> LocationIcon;

  void Refresh() override;

  /// Which battles the player can step to from this one: see BattleLogDisplayDialogParameters.
  void SetBattleRequest(int listIndex, int battleLogCount,
                        Callback<void(BattleLogDisplayDialogData&)> getBattleLogIds,
                        Callback<void()> previousPage, Callback<void()> nextPage);

  // For buttons.
  void RequestViewDetails();
  void RequestGotoCoords() { GotoCoords(false); }
  void RequestGotoStartCoords() { GotoCoords(true); }

  /// As the server calls it, else who the others were.
  static std::string TitleOf(const BattleLogReport& battle);
  /// What was fought for.
  static Handle<Sprite> PictureOfPlace(const BattleLogReport& battle);

  /// The slots in the city where the entity stands, or those that a nest depends on.
  static std::vector<CityTiles> GetDependentCityTiles(Entities entity);

 protected:
  void OnEnable() override;

 private:
  Ref<BattleLogReport> Battle() const;
  void ShowWhetherNew();
  void ShowPlace(const BattleLogReport& battle);
  void GotoCoords(bool start);

  BattleLogDisplayDialogParameters neighbours_;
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
