#pragma once

#include "model/alliance/Subjugator.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

/// Who holds a player or an alliance.
class SubjugatorView : public NetworkItemView<ItemView<Ref<Subjugator>>> {
 public:
  Bindable<std::string> Name;

  void Refresh() override;
  void ViewSubjugator();
};

/// A player or an alliance that is held, and that the local player may be able to release.
class VassalView : public NetworkItemView<ItemView<Ref<Vassal>>> {
 public:
  Bindable<std::string> Name, VassalId;
  Bindable<std::string> AllianceName;  // that a player is in
  Bindable<bool> IsPlayer, ShowReleaseButton;

  void Refresh() override;
  void ViewVassal();
  void ShowPowerBreakdown();
  /// Asks first.
  void ReleaseVassal();

 protected:
  void OnEnable() override;
};

/// Alliances or players, by their names. Long lists are `onlyVisible`.
class VassalListView : public DynamicListView<VassalView> {
 public:
  enum class VassalType { Player, Alliance, All };
  VassalType vassalType{};

 protected:
  bool IncludeItem(const Ref<Vassal>& vassal) override {
    return vassalType == VassalType::All || vassal->IsPlayer == (vassalType == VassalType::Player);
  }
};
