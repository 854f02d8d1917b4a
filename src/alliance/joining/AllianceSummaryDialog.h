#pragma once

#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"
#include "ui/pages/GuiPageContent.h"

/// What an alliance is like that is not the player's own. What he can do about it is the business
/// of its AllianceView.
class AllianceSummaryDialog : public GuiPageContent {
 public:
  Bindable<Ref<AllianceData>> Alliance;

  void ShowLeaderProfile();
  void BookmarkAlliance();

 protected:
  /// With AlliancePageParameters.
  void OnShow(const GuiPageParameters& parameters) override;
};
