#pragma once

#include "engine/language/DateTime.h"
#include "enums/ResourceClasses.h"
#include "model/events/EventItem.h"
#include "model/heroes/Equipment.h"
#include "model/player/ResourceInventoryInfo.h"
#include "net/PlayerOrder.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

enum class NotificationBadges;
struct ResourceDefinition;

/// An entry of the player's inventory, with what he can do with it: a resource, an item, one level
/// of it, or a piece of equipment. It follows his stock.
class ResourceInventoryView : public ItemView<Ref<ResourceInventoryInfo>> {
 public:
  /// For a place that always shows the same resource: nobody has to give it its entry.
  Resources resourceType{};

  Bindable<Resources> ResourceType;
  Bindable<ResourceClasses> Class;
  Bindable<int> CurrentAmount, Level;  ///< level 0: the whole stock
  Bindable<int> MaxAmount, Headroom;   ///< what can be stored, and how much of that is free
  Bindable<bool> IsFull;
  // In an hour: all in all, and its parts.
  Bindable<int> HourlyResourceRate, CityResourceRate, MapResourceRate, BonusResourceRate,
      AllianceResourceRate;
  Bindable<TimeSpan> TimeToNextWhole;  // in whole seconds; 0 where nothing comes in

  Bindable<bool> Usable;  ///< there is a use for it
  Bindable<bool> Discardable, IsNew;
  Bindable<bool> CanAfford;    ///< there is enough of it for what it pays for
  Bindable<bool> UsingItem;    ///< until the server has answered
  Bindable<bool> NetworkBusy;  ///< some are being thrown away
  /// A piece of equipment, or what a plan would make.
  Bindable<Ref<Equipment>> EquipmentObject;
  Bindable<bool> HasEvent;
  Bindable<Ref<EventItem>> Event;  ///< that the item belongs to

  void Refresh() override;
  /// Shows its equipment at another level; below 0 at its own.
  void SetEquipmentLevel(int level);

  // Buttons.
  /// Asks how many where there are several, or leads to where the item is of use.
  void UseItem();
  void ShowItemDetails();
  /// What the master of the player's alliance does for it.
  void ShowHelp();
  /// Asks how many, too.
  void Discard();

  /// For what is not used up: opens the forge, the offer that tickets pay for, the map. `closed`
  /// hears when a dialog about it closes.
  static void TryUseNonConsumableItem(const Ref<ResourceInventoryInfo>& entry,
                                      const Callback<void()>& closed = {});
  /// None for what is no equipment. Without a level it is that of the entry.
  static Ref<Equipment> GetEquipmentFromResourceInventoryInfo(const ResourceInventoryInfo& entry,
                                                              int level = -1);

 protected:
  void OnEnable() override;
  void OnItemChanged() override;
  virtual void OnStockChanged(const std::vector<Resources>& types);
  void TakeOwnEntry();

 private:
  static PlayerOrder ToDiscard(const ResourceInventoryInfo& entry);
  static void SendDiscard(const ResourceInventoryInfo& entry, int amount);
  void ShowBusy();
  void ShowRates(const ResourceDefinition& definition);
  void ShowUses(const ResourceDefinition& definition);
  void ShowLooks(const ResourceDefinition& definition);
  void FollowProduction();

  int equipmentLevel_ = -1;
  TaskHandle following_;
};

/// What the player has, by class. SetItems takes his whole inventory, as PlayerInventory has it.
class ResourceInventoryListView : public DynamicListView<ResourceInventoryView> {
 public:
  std::vector<ResourceClasses> restrictToClasses;  ///< empty for all
  std::vector<ResourceClasses> excludeClasses;

  void SetItems(const std::vector<Ref<ResourceInventoryInfo>>& stocks) override;
  /// After a change of what the list shows.
  void ReloadSameItems();

 protected:
  /// Whether anything of that stock is shown.
  virtual bool SharedShouldInclude(const ResourceInventoryInfo& stock);
  virtual std::vector<Ref<ResourceInventoryInfo>> EntriesOf(
      const std::vector<Ref<ResourceInventoryInfo>>& stocks);
  /// Adds what the list shows of one.
  virtual void AddEntries(const Ref<ResourceInventoryInfo>& stock,
                          std::vector<Ref<ResourceInventoryInfo>>& entries);

 private:
  std::vector<Ref<ResourceInventoryInfo>> stocks_;  // as they were given
};

/// Items that have levels, each level by itself.
class LevelledResourceInventoryListView : public ResourceInventoryListView {
 public:
  int MinLevel = -1, MaxLevel = -1;  ///< -1: no limit
  int expandUpToLevel = 0;           ///< these levels are shown also where the player has none

 protected:
  void AddEntries(const Ref<ResourceInventoryInfo>& stock,
                  std::vector<Ref<ResourceInventoryInfo>>& entries) override;
};

/// All that the player has, for lists of it on a page.
class PlayerInventory : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<ResourceInventoryInfo>>> Entries;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();
};

/// Beside a list of what the player has: takes a badge away once he has had a moment to look at
/// what it counts. The list's own marks stay until he leaves it.
class InventoryItemsMarkViewed : public Component {
 public:
  NotificationBadges notificationType{};

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void MarkAsViewed();

  bool isViewed_ = false;
};
