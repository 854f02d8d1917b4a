#include "alliance/joining/AllianceRequestAcceptedDialog.h"

#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(AllianceRequestAcceptedDialog, Message, Labels, AllianceData, ViewAlliance)

void AllianceRequestAcceptedDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* news = parameters.As<AllianceInterstitialsDialogParameters>();
  if (!news) return;
  Message = news->message.ToString();
  BindingUtils::ClearValues(Labels);
  BindingUtils::PopulateStrings(Labels, news->labels);
  const auto& record = news->allianceData.allianceInfo;
  AllianceData = record ? New<::AllianceData>(*record) : nullptr;
}

void AllianceRequestAcceptedDialog::ViewAlliance() {
  if (!*AllianceData) return;
  AllianceState::Instance->ShowAllianceProfilePage(AllianceData->get()->AllianceId);
  DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_alliance_request_accept});
}
