#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

struct AllianceTradingHelpDialogParameters;

/// What one of the alliance's masters does for all members: its trade, alchemy or harvest is
/// better.
class AllianceTradingHelpDialog : public GuiPageContent {
 public:
  Bindable<std::string> StrHeader, StrBody;
  Bindable<bool> HasMaster;
  Bindable<std::string> MasterPlayerId;
  Bindable<std::string> StrMasterLabel, StrMasterNotSet;
  Bindable<std::string> StrYourEfficiency, FormattedMyEfficiency;  // without the master
  Bindable<std::string> StrMasterEfficiency, FormattedMasterBonus;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
