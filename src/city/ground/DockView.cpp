#include "city/ground/BuildingTileValidator.h"
#include "core/DictionaryWithNew.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Ref.h"
#include "enums/ArkSizes.h"
#include "enums/ArkStates.h"
#include "model/bases/BaseState.h"
#include "model/entities/Entity.h"

namespace {

/// On the dock: the ark that belongs to it, as the template shows it. Until the server has told of
/// one, nothing changes.
class DockView : public Component {
 public:
  DictionaryWithNew<ArkSizes, Bindable<bool>> Docked;  // the one that lies there, by its size
  Bindable<bool> IsUpgrading;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};

}  // namespace

MEMBERS(DockView, Docked, IsUpgrading)

void DockView::OnEnable() {
  Listen(Object().Get<BuildingTileValidator>()->Building, &DockView::Refresh);
  Listen(BaseState::_onUpdateBaseStates, &DockView::Refresh);
}

void DockView::Refresh() {
  const Ref<Entity> dock = Object().Get<BuildingTileValidator>()->Building;
  const Ref<Base> ark = dock ? BaseState::Instance->GetBaseFromEntity(dock->ID) : nullptr;
  if (!ark) return;
  IsUpgrading = ark->IsUpgrading();
  const auto level = GameDefinitions::ArkLevelDefinitions[ark->UpgradeLevel];
  const bool isThere = level && ark->ArkState() == ArkStates::Docked;
  for (const ArkSizes size : {ArkSizes::Small, ArkSizes::Medium, ArkSizes::Large}) {
    Docked[size] = isThere && level->size == size;
  }
}
