#pragma once

#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

/// Tells the player that an alliance has let him in.
class AllianceRequestAcceptedDialog : public GuiPageContent {
 public:
  Bindable<std::string> Message;
  LabelCells Labels;
  Bindable<Ref<::AllianceData>> AllianceData;  ///< as the news have it

  void ViewAlliance();

 protected:
  /// With AllianceInterstitialsDialogParameters.
  void OnShow(const GuiPageParameters& parameters) override;
};
