#include "alliance/trade/OpenTradeRequestDialog.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(OpenTradeRequestDialog)

void OpenTradeRequestDialog::OnClick() {
  DialogSystem::ShowPage({AllianceState::me ? GuiPageIdentifier::s_dialog_trade_request
                                            : GuiPageIdentifier::s_dialog_alliance_required});
}
