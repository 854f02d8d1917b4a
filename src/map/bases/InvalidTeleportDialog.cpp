#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "map/bases/TeleportDialog.h"
#include "model/bases/TeleportState.h"
#include "protocol/Teleports.h"

namespace {

/// Why the city can't be teleported now.
class InvalidTeleportDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Server::ValidationReason>> ValidationList;
  Bindable<Resources> Rune;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<InvalidTeleportDialogParameters>();
    if (!opened || !opened->response) return;
    Rune = TeleportRune::For(opened->response->teleportType).resource;
    ValidationList = opened->response->validationList;
  }
};
MEMBERS(InvalidTeleportDialog, ValidationList, Rune)

}  // namespace
