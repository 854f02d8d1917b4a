#pragma once

#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageData.h"

/// A page of somebody's list of battles.
struct BattleLogDisplayDialogData {
  std::vector<std::string> logIds;
  int logBaseIndex = 0;  // the place of the first one in the whole list
};

/// For s_dialog_battle_report and the replay, s_menu_battle_anamatic: the battle to show, and how
/// to get to those before and behind it.
struct BattleLogDisplayDialogParameters {
  BattleLogDisplayDialogParameters() = default;
  explicit BattleLogDisplayDialogParameters(std::string logId)
      : BattleLogDisplayDialogParameters(std::vector{std::move(logId)}) {}
  explicit BattleLogDisplayDialogParameters(std::vector<std::string> logIds, int baseIndex = 0)
      : logData(New<BattleLogDisplayDialogData>(std::move(logIds), baseIndex)) {}

  Ref<BattleLogDisplayDialogData> logData = New<BattleLogDisplayDialogData>();
  int logIndex = 0;       // among these; outside of them while another page is on its way
  int totalLogCount = 1;  // in the whole list; 0 where it is not known
  Callback<void(BattleLogDisplayDialogData&)> getBattleLogIds;  // fills in the present page
  Callback<void()> onPreviousPage, onNextPage;
  bool showDetailsDialogOnClose = false;   // of the replay
  std::vector<GuiPageData> dialogsBehind;  // that one, the hindmost first

  bool operator==(const BattleLogDisplayDialogParameters&) const = default;
};
