#pragma once

#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"
#include "model/alliance/AllianceData.h"
#include "ui/lists/DynamicListView.h"

/// For s_dialog_alliance_rank_player_selection: who shall have the role?
struct AllianceRankPlayerSelectionDialogParameters {
  AllianceMemberLevels memberLevel{};
  Ref<AllianceData> alliance;
  bool operator==(const AllianceRankPlayerSelectionDialogParameters&) const = default;
};

/// A role in the player's alliance: who holds it, and who is about to.
class AllianceMemberLevelDisplay : public ItemView<AllianceMemberLevels> {
 public:
  Bindable<std::string> Label;
  BindableAsset<Sprite> Icon;
  Bindable<std::string> Value;  ///< who holds it, or how many do; empty where nobody knows
  Bindable<bool> HasHolder, IsUnlocked;
  Bindable<int> RequiredLevel;  ///< of the alliance

  Bindable<bool> IsTransfering;
  Bindable<std::string> NewPlayerName;
  Bindable<DateTime> TransferEndTime;

  Bindable<bool> CanAssign;

  void Refresh() override;
  void AssignNewPlayerToRole();
  void ViewHolder();

 protected:
  void OnEnable() override;

 private:
  void ShowHolder(const AllianceData& alliance, bool isUnique);
  void ShowTransfer(const AllianceData& alliance);

  std::string holderId_;
};
