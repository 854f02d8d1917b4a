/*
 * Defines the one table of badge counts that the whole client shares, and the reset that goes over
 * its entries.
 */
#include "model/notifications/NotificationState.h"

#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(NotificationBadges, None, Report, Gifts, UnopenedPacks, Quests, IncomingAttacks,
             AllianceHelp, AllianceRequest, UnseenInventoryItems, UnseenEquipment, UnseenRecipes,
             UnseenMaterials, MonsterPacksAfford, MonsterPacksOffer, AnyItemOffer, WoodPacksOffer,
             StonePacksOffer, IronPacksOffer, ManaPacksOffer, SpeedupsOffer, ChestsOffer,
             ItemsOffer, BuffsOffer, GoldOffer)

Global<DictionaryWithNew<NotificationBadges, Bindable<int>>> NotificationState::UnseenNotifications;

void NotificationState::ClearAllUnseenNotifications() {
  // Entries are set to 0 rather than removed, since listeners are bound to the Bindable inside
  // them.
  for (auto& [badge, count] : UnseenNotifications) count = 0;
}
