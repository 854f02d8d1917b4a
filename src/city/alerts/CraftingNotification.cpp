/*
 * Shows that the player can craft, but not while news of a finished piece is queued. That way it
 * does not compete with CraftingAlert, which looks at the same queue.
 */
#include "city/alerts/CraftingNotification.h"

#include "engine/objects/Members.h"
#include "enums/InterstitialTypes.h"
#include "model/heroes/EquipmentState.h"
#include "model/interstitials/InterstitialState.h"
#include "model/player/PlayerState.h"
#include "views/interstitials/InterstitialManager.h"

MEMBERS(CraftingNotification, CraftingAvailable)

void CraftingNotification::Refresh() {
  const bool isToldOfAnother = bool(
      InterstitialManager::Instance->GetQueuedInterstitial(InterstitialTypes::CraftingComplete));
  CraftingAvailable = !isToldOfAnother && PlayerState::me->CanCraft();
}

void CraftingNotification::OnEnable() {
  CityMarker::OnEnable();
  // CanCraft is asked anew when the player, the resources or the crafting state change; the
  // listeners after these follow the queued news.
  Listen(PlayerState::_onUpdateMe, &CraftingNotification::Refresh);
  Listen(PlayerState::_onUpdatePlayerResources, &CraftingNotification::Refresh);
  Listen(PlayerState::_onCraftingStateUpdated, &CraftingNotification::Refresh);
  Listen(InterstitialState::_onUpdateInterstitialState, &CraftingNotification::Refresh);
  Listen(InterstitialManager::OnInterstitialChanged, &CraftingNotification::Refresh);
  Listen(EquipmentState::_onUpdateEquipmentState, &CraftingNotification::Refresh);  // of the news
}
