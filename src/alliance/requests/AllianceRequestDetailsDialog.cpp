#include "alliance/requests/AllianceRequestView.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Somebody who wants to come into the player's alliance, in full. It closes with the answer.
class AllianceRequestDetailsDialog : public GuiPageContent {
 public:
  Handle<AllianceRequestView> request;

 protected:
  void OnEnable() override;
  /// With an AllianceRequest.
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

MEMBERS(AllianceRequestDetailsDialog, request)

void AllianceRequestDetailsDialog::OnEnable() {
  Listen(request->Answered,
         [] { DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_alliance_request); });
}

void AllianceRequestDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* shown = parameters.As<AllianceRequest>()) request->SetItem(*shown);
}
