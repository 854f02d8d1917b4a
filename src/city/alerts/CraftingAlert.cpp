/*
 * Announces finished equipment with its picture while the news of it is still queued. IsReady goes
 * from the queued news to the piece and on to its recipe, which holds the image; a tap shows the
 * queued news itself.
 */
#include "city/alerts/CraftingAlert.h"

#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/ImageTypes.h"
#include "enums/InterstitialTypes.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "model/interstitials/InterstitialState.h"
#include "views/interstitials/InterstitialManager.h"

MEMBERS(CraftingAlert, Image)

bool CraftingAlert::IsReady() {
  const Ref<Interstitial> news =
      InterstitialManager::Instance->GetQueuedInterstitial(InterstitialTypes::CraftingComplete);
  if (!news || !news->Data.craftingData || news->Data.craftingData->equipmentIds.empty()) {
    return false;
  }
  // If the news names several pieces, the first one gives the picture.
  const Ref<Equipment> made =
      EquipmentState::Instance->HeroEquipment[news->Data.craftingData->equipmentIds.front()];
  // The news may come before the piece is known. The recipe is then null and the alert stays off
  // until the equipment is updated.
  const Ref<ResourceDefinition> recipe =
      made ? CraftingRecipes::GetEquipmentRecipe(made->Type) : nullptr;
  if (recipe) Image.SetCRC(recipe->Images[ImageTypes::Main]);
  return bool(recipe);
}

void CraftingAlert::OnActivated() {
  InterstitialManager::Instance->ShowInterstitial(InterstitialTypes::CraftingComplete);
  // Nothing is asked of the server, so the activation ends at once.
  EndActivation();
}

void CraftingAlert::OnEnable() {
  BuildingAlert::OnEnable();
  Listen(InterstitialState::_onUpdateInterstitialState, &CraftingAlert::Refresh);
  Listen(InterstitialManager::OnInterstitialChanged, &CraftingAlert::Refresh);
  Listen(EquipmentState::_onUpdateEquipmentState, &CraftingAlert::Refresh);  // the piece may follow
}
