#include "alliance/requests/AllianceRequestDetailsDialog.h"

#include "alliance/requests/AllianceRequestView.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(AllianceRequestDetailsDialog, request)

void AllianceRequestDetailsDialog::OnEnable() {
  Listen(request->Answered,
         [] { DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_alliance_request); });
}

void AllianceRequestDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* shown = parameters.As<AllianceRequest>()) request->SetItem(*shown);
  request->Busy = false;
}
