#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Lets the player say what he wants of his alliance. Without one, he hears that he needs it.
class OpenTradeRequestDialog : public ButtonHandler {
 public:
  void OnClick() override;
};

}  // namespace

MEMBERS(OpenTradeRequestDialog)

void OpenTradeRequestDialog::OnClick() {
  DialogSystem::ShowPage({AllianceState::me ? GuiPageIdentifier::s_dialog_trade_request
                                            : GuiPageIdentifier::s_dialog_alliance_required});
}
