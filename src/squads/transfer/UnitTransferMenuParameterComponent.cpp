/*
 * Turns a dock entity into the parameters of the transfer page, with the base found by the dock's
 * ID; no dock, another entity type or no base gives empty parameters.
 */
#include "squads/transfer/UnitTransferMenuParameterComponent.h"

#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "model/bases/BaseState.h"
#include "model/squads/UnitTransfer.h"

MEMBERS(UnitTransferMenuParameterComponent, DockEntity)

GuiPageParameters UnitTransferMenuParameterComponent::PageParameters() const {
  const Ref<Entity>& dock = *DockEntity;
  if (!dock || dock->Type != Entities::Dock) return {};
  const Ref<Base> base = BaseState::Instance->GetBaseFromEntity(dock->ID);
  return base ? GuiPageParameters(UnitTransferMenuParameters{base}) : GuiPageParameters();
}
