/*
 * On a click, opens the tile and unit details dialog at its tab of incoming enemy attacks, with
 * the player's own id for whose attacks to list. Before the player is loaded, a click does
 * nothing.
 */
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

/// Lists all who march on the player's land.
class ShowIncomingAttacks : public ButtonHandler {
 public:
  void OnClick() override {
    if (!PlayerState::me) return;
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_tile_unit_details,
         TileUnitDetailsDialogParameters{.tabToSelect = ManoeuvreTypes::IncomingEnemyAttacks,
                                         .playerId = PlayerState::me->PlayerId}});
  }
};
MEMBERS(ShowIncomingAttacks)

}  // namespace
