#include "alliance/joining/AllianceJoinDialog.h"

#include "engine/widgets/InputField.h"
#include "enums/ErrorTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"

MEMBERS(AllianceJoinDialog, messageInput, Alliance, Busy, RequestJoinAlliance)

using enum GuiPageIdentifier;

void AllianceJoinDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* about = parameters.As<AlliancePageParameters>()) Alliance = about->Alliance;
  messageInput->text = "";
}

void AllianceJoinDialog::RequestJoinAlliance() {
  const Ref<AllianceData> alliance = Alliance;
  if (!alliance || Busy) return;
  Busy = true;
  GlobalSpinner::BeginSpinnerBlocking();
  AllianceState::Instance->RequestJoinAlliance(
      alliance->AllianceId, messageInput->text, false,
      {kNoOwner, [dialog = Handle(*this)](int status) {
         GlobalSpinner::EndSpinnerBlocking();
         if (dialog) dialog->Busy = false;
         if (status == int(ErrorTypes::ALLIANCE_NOT_FOUND)) {
           DialogSystem::CullPage(s_dialog_alliance_join);
           DialogSystem::CullPage(s_dialog_alliance_summary);
         } else if (!IsLost(status)) {
           // Also after a refusal: the alliance shows what has become of it.
           DialogSystem::CloseCurrentPage(s_dialog_alliance_join);
         }
       }});
}
