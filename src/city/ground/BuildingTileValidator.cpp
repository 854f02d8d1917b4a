/*
 * Computes the asset id under which a building's template is found and, on the placed template,
 * whether the building is at work. Changes of Building, player or entities and a regular tick all
 * lead to Refresh, which stores the result of IsActive in ActivityEnabled. Building also triggers
 * ShowPicture, which fills an empty image.
 */
#include "city/ground/BuildingTileValidator.h"

#include "assets/BundleRegistry.h"
#include "core/CoroutineUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Image.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/ImageTypes.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

MEMBERS(BuildingTileValidator, Building, ActivityEnabled)

/// The type's own value is the hash of its name, which the text goes on from.
std::int32_t BuildingTileValidator::CalculateCRC(Entities type, int level) {
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[type];
  const std::int32_t replaced = definition ? definition->prefabOverride : 0;
  const auto seed = std::uint32_t(replaced != 0 ? replaced : std::int32_t(type));
  // For level 4 the text is "Tile-4"; begun from the type's hash it gives the id of the whole
  // name, as in "CastleTile-4". A nonzero prefabOverride takes the place of the type.
  return CRCUtils::GenerateInt(Format("Tile-{0}", level), CRCUtils::Case::Upper, seed);
}

Handle<BuildingTileValidator> BuildingTileValidator::GetDefault() {
  return BundleRegistry::LoadComponent<BuildingTileValidator>(CalculateCRC(Entities::None, 0));
}

void BuildingTileValidator::OnEnable() {
  Listen(Building, &BuildingTileValidator::Refresh);
  Listen(Building, &BuildingTileValidator::ShowPicture);
  Listen(PlayerState::_onUpdateMe, &BuildingTileValidator::Refresh);
  Listen(EntityState::EntitiesUpdated, &BuildingTileValidator::Refresh);
  StartTask(Every(1, [this] { Refresh(); }));  // it ends by itself
}

void BuildingTileValidator::ShowPicture() {
  const Handle<Image> picture = Object().Get<Image>();
  // A sprite already set stays, also when Building changes.
  if (!Building.Value() || !picture || *picture->sprite) return;
  const std::int32_t id = Building.Value()->Definition()->Images[ImageTypes::Main];
  picture->sprite = BundleRegistry::LoadAsset<Sprite>(id);
}

bool BuildingTileValidator::IsActive() const {
  const Ref<Entity> building = Building;
  const Ref<EntityDefinition> definition = building ? building->Definition() : nullptr;
  if (!definition) return false;
  // The first matching kind decides. Crafting and research are judged for the player as a whole,
  // oversight for this building alone.
  if (definition->CanCraft()) return PlayerState::me && PlayerState::me->IsCrafting;
  if (definition->CanMonsterResearch()) {
    return bool(EntityState::Instance->GetUpgradeInProgress(EntityCategories::ResearchTree));
  }
  return definition->canOversight && building->Oversight &&
         building->Oversight->EndTime > ServerTime::CurrentTime();
}
