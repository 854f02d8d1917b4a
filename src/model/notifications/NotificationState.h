#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Global.h"

/// The badges that tell how much new waits behind a button.
enum class NotificationBadges {
  None,
  Report,
  Gifts,
  UnopenedPacks,
  Quests,
  IncomingAttacks,
  AllianceHelp,
  AllianceRequest,
  UnseenInventoryItems,
  UnseenEquipment,
  UnseenRecipes,
  UnseenMaterials,
  MonsterPacksAfford,
  MonsterPacksOffer,
  AnyItemOffer,
  WoodPacksOffer,
  StonePacksOffer,
  IronPacksOffer,
  ManaPacksOffer,
  SpeedupsOffer,
  ChestsOffer,
  ItemsOffer,
  BuffsOffer,
  GoldOffer
};

/// The count of each badge. Features write it, icons show it, in any order.
struct NotificationState {
  static Global<DictionaryWithNew<NotificationBadges, Bindable<int>>> UnseenNotifications;

  static void SetUnseenNotifications(NotificationBadges badge, int count) {
    UnseenNotifications[badge] = count;
  }
  static void ClearUnseenNotifications(NotificationBadges badge) {
    SetUnseenNotifications(badge, 0);
  }
  /// Those that listen to the counts stay.
  static void ClearAllUnseenNotifications();
};
