#include "engine/objects/Members.h"
#include "model/bases/TeleportState.h"
#include "protocol/Teleports.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// Why the city can't be teleported now.
class InvalidTeleportDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Server::ValidationReason>> ValidationList;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<InvalidTeleportDialogParameters>();
    if (opened && opened->response) ValidationList = opened->response->validationList;
  }
};
MEMBERS(InvalidTeleportDialog, ValidationList)

}  // namespace
