#include "city/ground/BuildingTileValidator.h"

#include "assets/BundleRegistry.h"
#include "city/ground/CityMapView.h"
#include "city/ground/CityTile.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

MEMBERS(BuildingTileValidator, type, upgradeLevel, highlightOffset, highlightScale, Building,
        ActivityEnabled, OnSelected, EnableHighlight, EnableButtons)

std::string BuildingTileValidator::GetCorrectName() const {
  return Format("{0}Tile-{1}", type, upgradeLevel);
}

/// The type's own value is the hash of its name, which the text goes on from.
std::int32_t BuildingTileValidator::CalculateCRC(Entities type, int level) {
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[type];
  const std::int32_t replaced = definition ? definition->prefabOverride : 0;
  const auto seed = std::uint32_t(replaced != 0 ? replaced : std::int32_t(type));
  return CRCUtils::GenerateInt(Format("Tile-{0}", level), CRCUtils::Case::Upper, seed);
}

Handle<BuildingTileValidator> BuildingTileValidator::GetDefault() {
  return BundleRegistry::LoadComponent<BuildingTileValidator>(CalculateCRC(Entities::None, 0));
}

Handle<CityTile> BuildingTileValidator::Tile() const { return Object().GetInParents<CityTile>(); }

void BuildingTileValidator::OnSelected(bool selected) {
  if (const auto tile = Tile()) tile->OnSelected(selected);
}

void BuildingTileValidator::EnableHighlight(bool enable) {
  if (const auto& city = CityMapView::Instance) {
    city->EnableHighlight(enable, GetTransform(), highlightOffset, highlightScale);
  }
}

void BuildingTileValidator::EnableButtons(bool enable) {
  for (const auto& button : Object().GetAllInChildren<Button>()) button->SetEnabled(enable);
}

void BuildingTileValidator::OnEnable() {
  Listen(Building, &BuildingTileValidator::Refresh);
  Listen(PlayerState::_onUpdateMe, &BuildingTileValidator::Refresh);
  Listen(EntityState::EntitiesUpdated, &BuildingTileValidator::Refresh);
}

bool BuildingTileValidator::IsActive() const {
  const Ref<Entity> building = Building;
  const Ref<EntityDefinition> definition = building ? building->Definition() : nullptr;
  if (!definition) return false;
  if (definition->CanCraft()) return PlayerState::me && PlayerState::me->IsCrafting;
  if (definition->CanMonsterResearch()) {
    return bool(EntityState::Instance->GetUpgradeInProgress(EntityCategories::ResearchTree));
  }
  return definition->canOversight && building->Oversight &&
         building->Oversight->EndTime > ServerTime::CurrentTime();
}
