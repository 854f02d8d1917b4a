/*
 * Sends a request to join one alliance together with the player's message. OnShow takes the
 * alliance from the page parameters and empties the message; RequestJoinAlliance sends both and
 * closes pages according to the status that comes back.
 */
#include "engine/objects/Bindable.h"
#include "engine/widgets/InputField.h"
#include "enums/ErrorTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "net/AckStatus.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The player asks an alliance to let him in, with a word to those who decide.
class AllianceJoinDialog : public GuiPageContent {
 public:
  Handle<InputField> messageInput;

  Bindable<Ref<AllianceData>> Alliance;

  void RequestJoinAlliance();

 protected:
  /// With AlliancePageParameters.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};

}  // namespace

MEMBERS(AllianceJoinDialog, messageInput, Alliance, RequestJoinAlliance)

using enum GuiPageIdentifier;

void AllianceJoinDialog::OnShow(const GuiPageParameters& parameters) {
  // Without such parameters the alliance shown before stays.
  if (const auto* about = parameters.As<AlliancePageParameters>()) Alliance = about->Alliance;
  messageInput->text = "";
}

void AllianceJoinDialog::RequestJoinAlliance() {
  const Ref<AllianceData> alliance = Alliance;
  // Nothing is sent without an alliance, or while it is marked busy.
  if (!alliance || alliance->NetworkBusy) return;
  AllianceState::Instance->RequestJoinAlliance(
      alliance->AllianceId, messageInput->text, false,
      {kNoOwner, [wait = std::make_shared<AnswerSpinner>()](int status) {
         // An alliance that no longer exists makes its summary pointless as well, so both pages
         // close. The handler uses no member of the dialog and therefore needs no owner.
         if (status == int(ErrorTypes::ALLIANCE_NOT_FOUND)) {
           DialogSystem::ClosePages({s_dialog_alliance_join, s_dialog_alliance_summary});
         }
         AllianceState::TellIfRefused(status);
         if (IsHandled(status)) DialogSystem::CloseCurrentPage(s_dialog_alliance_join);
       }});
}
