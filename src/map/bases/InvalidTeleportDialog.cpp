/*
 * Shows why a teleport was refused: on each showing it copies the reasons out of the response in
 * its parameters and reads from the player's stock how many runes of that teleport's kind he has.
 */
#include "engine/objects/Members.h"
#include "map/bases/TeleportDialog.h"
#include "model/bases/TeleportState.h"
#include "model/player/PlayerState.h"
#include "protocol/Teleports.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Why the city can't be teleported now. The runes for it stay the player's.
class InvalidTeleportDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Server::ValidationReason>> ValidationList;
  Bindable<int> RunesOwned;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<InvalidTeleportDialogParameters>();
    // Without a response both fields keep what they held before.
    if (!opened || !opened->response) return;
    ValidationList = opened->response->validationList;
    RunesOwned = PlayerState::StockOf(TeleportRune::For(opened->response->teleportType).resource);
  }
};
MEMBERS(InvalidTeleportDialog, ValidationList, RunesOwned)

}  // namespace
