#pragma once

#include "engine/objects/Bindable.h"
#include "model/entities/Entity.h"
#include "ui/pages/actions/GuiPageParameterComponent.h"

/// Opens the transfer page with the base that lies at a dock of the city.
class UnitTransferMenuParameterComponent : public GuiPageParameterComponent {
 public:
  Bindable<Ref<Entity>> DockEntity;

  GuiPageParameters PageParameters() const override;
};
