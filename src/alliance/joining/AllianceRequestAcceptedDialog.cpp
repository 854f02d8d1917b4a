/*
 * Shows the news that an alliance has accepted the player, and leads to its profile. OnShow
 * unpacks the parameters into the message, the labels and an AllianceData built from the record in
 * the news; ViewAlliance uses that object's id.
 */
#include "engine/objects/Bindable.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Tells the player that an alliance has let him in.
class AllianceRequestAcceptedDialog : public GuiPageContent {
 public:
  Bindable<std::string> Message;
  LabelCells Labels;
  // The leading colons are needed because the member has the same name as the class and hides it
  // here.
  Bindable<Ref<::AllianceData>> AllianceData;  ///< as the news have it

  void ViewAlliance();

 protected:
  /// With AllianceInterstitialsDialogParameters.
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

MEMBERS(AllianceRequestAcceptedDialog, Message, Labels, AllianceData, ViewAlliance)

void AllianceRequestAcceptedDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* news = parameters.As<AllianceInterstitialsDialogParameters>();
  if (!news) return;
  Message = news->message.ToString();
  // Cleared first, so that labels from earlier news do not remain where the new ones have no
  // value.
  BindingUtils::ClearValues(Labels);
  BindingUtils::PopulateStrings(Labels, news->labels);
  const auto& record = news->allianceData.allianceInfo;
  AllianceData = record ? New<::AllianceData>(*record) : nullptr;
}

void AllianceRequestAcceptedDialog::ViewAlliance() {
  // News without an alliance record leave this null, and then the button does nothing.
  if (!*AllianceData) return;
  AllianceState::Instance->ShowAllianceProfilePage(AllianceData->get()->AllianceId);
  DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_alliance_request_accept});
}
