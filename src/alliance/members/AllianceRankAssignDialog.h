#pragma once

#include "definitions/AllianceDefinitions.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

/// The player gives a member another rank, and sees what that one may do then.
class AllianceRankAssignDialog : public GuiPageContent {
 public:
  Bindable<std::string> PlayerName;
  Bindable<int> PlayerRank;            ///< so far
  Bindable<int> CurrentRankSelection;  ///< 1 is the highest
  Bindable<bool> RankAvailable;        ///< the player may give it
  Bindable<std::vector<int>> Ranks;
  /// Those that the highest ranks alone have come first.
  Bindable<std::vector<Ref<AlliancePermissionDefinition>>> Permissions;

  /// Whether the local player may give a rank at all.
  static bool MayGive(int rank);
  /// Asks first.
  void ConfirmSelection();

 protected:
  void OnEnable() override;
  /// With AllianceRankAssignDialogParameters.
  void OnShow(const GuiPageParameters& parameters) override;
  /// What the player has chosen stays while he is asked about it.
  void OnReturn(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();

  std::string playerId_;
};

/// A rank to choose, in the dialog for it.
class AllianceRankView : public ItemView<int> {
 public:
  Bindable<bool> IsChosen, IsAvailable;
  Bindable<bool> IsCurrent;  ///< false for the member's present rank alone, which can't be given

  void Refresh() override;
  void Choose();

 protected:
  void OnEnable() override;

 private:
  Handle<AllianceRankAssignDialog> dialog_;
};

/// Something that members may do, and whether they may with the rank that is chosen.
class AlliancePermissionView : public ItemView<Ref<AlliancePermissionDefinition>> {
 public:
  Bindable<int> RankRequired;
  Bindable<bool> Available;

  void Refresh() override;

 protected:
  void OnEnable() override;

 private:
  Handle<AllianceRankAssignDialog> dialog_;
};
