/*
 * Turns stock entries of the player into bindings for single counters and for lists. A
 * ResourceInventoryView either follows one fixed resourceType, which TakeOwnEntry looks up again
 * on each stock update, or shows the item it is given; Refresh then derives amounts, rates, uses,
 * looks and equipment from the entry and its definition. The list classes filter the stocks and
 * decide with AddEntries how a stock becomes entries, whole or by level. PlayerInventory supplies
 * all of the player's stocks, and InventoryItemsMarkViewed records what has been looked at.
 */
#include "views/resources/ResourceInventoryView.h"

#include <algorithm>
#include <cmath>

#include "core/CoroutineUtils.h"
#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/FlagTypes.h"
#include "enums/Resources.h"
#include "model/events/EventState.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/EquipmentState.h"
#include "model/notifications/NotificationState.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceRates.h"
#include "model/store/StoreBundleState.h"
#include "net/ServerTime.h"
#include "protocol/Resources.h"
#include "views/resources/ResourceView.h"
#include "views/store/ItemUse.h"

MEMBERS(ResourceInventoryView, resourceType, ResourceType, Class, CurrentAmount, Level, MaxAmount,
        Headroom, IsFull, HourlyResourceRate, CityResourceRate, MapResourceRate, BonusResourceRate,
        AllianceResourceRate, TimeToNextWhole, Usable, Discardable, IsNew, CanAfford, UsingItem,
        NetworkBusy, EquipmentObject, HasEvent, Event, UseItem, ShowItemDetails, ShowHelp, Discard)
MEMBERS(ResourceInventoryListView, restrictToClasses, excludeClasses)
MEMBERS(LevelledResourceInventoryListView, MinLevel, MaxLevel, expandUpToLevel)
MEMBERS(PlayerInventory, Entries)
MEMBERS(InventoryItemsMarkViewed, notificationType)

namespace {

using Info = ResourceInventoryInfo;
using enum ResourceClasses;

constexpr double kSecondsToLook = 1;

/// What tickets pay for; none for everything else.
Ref<StoreBundleDefinition> OfferFor(const ResourceDefinition& item) {
  if (!item.IsDrawTicket()) return {};
  return StoreBundleState::Instance->PurchasableBundleByResource(item.type);
}

/// The player has enough of these tickets for it, or for one of its draws.
bool PaysFor(Resources ticket, const StoreBundleDefinition& offer) {
  // The discounted cost is searched first, and the first list that names the ticket decides: with
  // 7 tickets, a discount cost of 5 and a full cost of 10, the answer is yes. Tiers count only if
  // neither list names it.
  for (const auto* costs : {&offer.DiscountCost, &offer.ResourceCost}) {
    const auto cost = std::ranges::find(*costs, ticket, &ResourceAmount::Type);
    if (cost != costs->end()) return PlayerState::StockOf(ticket) >= cost->Amount;
  }
  return std::ranges::any_of(
      offer.Tiers, [=](const auto& tier) { return tier->resource == ticket && tier->CanAfford(); });
}

}  // namespace

void ResourceInventoryView::OnEnable() {
  // Comes before the base class is enabled, so that ItemView already finds the item there.
  TakeOwnEntry();
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResourcesWithTypes, [this](const std::vector<Resources>& all) {
    // The entry is renewed first; otherwise OnStockChanged would compare and show the old one.
    TakeOwnEntry();
    OnStockChanged(all);
  });
  Listen(PlayerOrder::Changed, &ResourceInventoryView::ShowBusy);
}

PlayerOrder ResourceInventoryView::ToDiscard(const ResourceInventoryInfo& entry) {
  // Type and level together identify the order, so discards of two levels do not block each other.
  return PlayerOrder::Of<Server::DiscardResources>(Format("{0} {1}", entry.Type, entry.Level));
}

void ResourceInventoryView::ShowBusy() {
  NetworkBusy = Item() && ToDiscard(*Item()).IsOpen();
  // Unlike a discard, use is tracked by type alone, so entries of different levels are busy
  // together.
  UsingItem = Item() && ItemUse::OrderOf(Item()->Type).IsOpen();
}

void ResourceInventoryView::TakeOwnEntry() {
  // A view without a fixed type keeps the item it was given from outside.
  if (resourceType != Resources() && PlayerState::me) {
    SetItem(PlayerState::me->GetInventoryInfo(resourceType));
  }
}

void ResourceInventoryView::OnStockChanged(const std::vector<Resources>& types) {
  if (Item() && std::ranges::count(types, Item()->Type) > 0) Refresh();
}

/// A push of the inventory brings new entries for the same levels.
void ResourceInventoryView::OnItemChanged() {
  // ResourceType and Level still hold what Refresh last wrote, so they tell a renewed entry from a
  // different item. Only for a different one are labels and images cleared, lest some of the old
  // remain where the new has none.
  if (Item() && Item()->Type == *ResourceType && Item()->Level == *Level) return;
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
}

void ResourceInventoryView::Refresh() {
  ItemView::Refresh();
  const Ref<ResourceDefinition> definition =
      Item() ? GameDefinitions::Resources[Item()->Type] : nullptr;
  ValidItemSet = bool(definition);
  // Without an item or a definition the remaining bindings keep their last values; ValidItemSet
  // tells that they do not count.
  if (!definition) {
    EquipmentObject = nullptr;
    return;
  }
  const Info& entry = *Item();
  ResourceType = entry.Type;
  Class = definition->behaviour;
  CurrentAmount = ToInt(entry.CurrentAmount);
  Level = entry.Level;
  MaxAmount = definition->MaxAmount();
  // Stock may exceed the maximum: 130 of 100 gives a headroom of 0, not -30, and counts as full.
  Headroom = std::max(0, MaxAmount - CurrentAmount);
  IsFull = Headroom == 0;
  IsNew = entry.IsNew;
  ShowBusy();
  EquipmentObject = GetEquipmentFromResourceInventoryInfo(entry, equipmentLevel_);
  ShowRates(*definition);
  ShowUses(*definition);
  ShowLooks(*definition);
  FollowProduction();
}

void ResourceInventoryView::ShowRates(const ResourceDefinition& definition) {
  CityResourceRate = definition.resourceRate;
  MapResourceRate = definition.mapResourceRate;
  // The percentage applies to the base rate: 25 percent of 200 is a bonus of 50.
  BonusResourceRate =
      RoundToInt(ResourceDefinition::GetCityProductionBonusPercentage(definition.type) * 0.01f *
                 float(definition.resourceRate));
  HourlyResourceRate = ResourceRates::HourlyResourceRate(definition);
  AllianceResourceRate = FloorToInt(ResourceRates::AllianceBonusRate(definition));
  const double wait = (Item()->NextWholeResourceTick() - ServerTime::CurrentTime()).TotalSeconds();
  const double whole = HourlyResourceRate > 0 ? 3600.0 / *HourlyResourceRate : 0;
  // Rounded up, so 2.4 seconds show as 3. Once the tick is due, a whole interval is shown instead,
  // which at 1200 an hour is 3 seconds; a rate of 0 gives 0.
  TimeToNextWhole = TimeSpan::FromSeconds(std::ceil(wait > 0 ? wait : whole));
}

void ResourceInventoryView::ShowUses(const ResourceDefinition& definition) {
  const ResourceClasses itsClass = definition.behaviour;
  const Ref<StoreBundleDefinition> offer = OfferFor(definition);
  // Covers what UseItem can act on: consumables, and the classes and types that
  // TryUseNonConsumableItem handles. A ticket counts only while there is an offer for it.
  Usable = ItemUse::IsConsumable(definition.type) || offer || itsClass == CraftingMaterial ||
           itsClass == TeleportRune || itsClass == CraftingRecipe ||
           definition.type == Resources::HeroRenameToken;
  Discardable = definition.discardable;
  // What has no offer is never marked as too expensive.
  CanAfford = !offer || PaysFor(definition.type, *offer);
  HasEvent = !definition.eventId.empty();
  Event = HasEvent ? EventState::Instance->Events[definition.eventId] : nullptr;
}

void ResourceInventoryView::ShowLooks(const ResourceDefinition& definition) {
  PopulateLabels(definition.Labels);
  ResourceView::ProcessLabels(Labels, definition.type);
  const ResourceClasses itsClass = definition.behaviour;
  const bool isCrafted =
      itsClass == CraftingMaterial || itsClass == HeroEquippable || itsClass == CraftingRecipe;
  // Only crafted things have a look of their own per level; the others get an empty map beside
  // their own images.
  const auto level = isCrafted ? GameDefinitions::CraftingRecipeLevels[Item()->Level] : nullptr;
  PopulateImages(definition.Images, level ? level->Images : ImageMap());
}

/// PlayerState works out what is produced, and tells nobody.
void ResourceInventoryView::FollowProduction() {
  const auto definition = GameDefinitions::Resources[Item()->Type];
  const bool grows = definition->tick || Item()->Type == Resources::Mana;
  if (!grows) return following_.Stop();
  // Refresh itself ends here, so without the check each tick would start a further task. The call
  // is virtual, so a derived view can hold it back.
  if (!following_) following_ = StartTask(Every(1, [this] { Refresh(); }));
}

void ResourceInventoryView::SetEquipmentLevel(int level) {
  // Remembered because each later Refresh builds the equipment again with it.
  equipmentLevel_ = level;
  if (Item()) EquipmentObject = GetEquipmentFromResourceInventoryInfo(*Item(), level);
}

Ref<Equipment> ResourceInventoryView::GetEquipmentFromResourceInventoryInfo(const Info& entry,
                                                                            int level) {
  if (!entry.EquipmentObjectId.empty()) {
    const Ref<Equipment> owned = EquipmentState::Instance->HeroEquipment[entry.EquipmentObjectId];
    // A negative level means none in particular. An owned piece of level 3 is returned itself for
    // -1 or 3; for 5 a new piece is made, which keeps the Shiny of the owned one.
    if (owned && (level < 0 || level == owned->Level)) return owned;
    return New<Equipment>(entry.Type, level < 0 ? entry.Level : level, owned ? owned->Shiny : 0);
  }
  if (entry.Class == HeroEquippable) {
    return New<Equipment>(entry.Type, level < 0 ? entry.Level : level);
  }
  const Ref<ResourceDefinition> output = CraftingRecipes::GetOutputItemResource(entry.Type);
  if (!output) return {};
  // From here on the entry is a recipe. A requested level is shown as it is; otherwise the piece
  // gets the lowest material level of the recipe and is marked as planned. What has no output
  // yields no equipment.
  if (level >= 0) return New<Equipment>(output->type, level);
  const auto recipeLevel = GameDefinitions::CraftingRecipeLevels[entry.Level];
  auto planned = New<Equipment>(output->type, recipeLevel ? recipeLevel->materialMin : 0);
  planned->IsPlanned = true;
  return planned;
}

// Lists.

void ResourceInventoryListView::SetItems(const std::vector<Ref<Info>>& stocks) {
  // Kept as given, before filtering, so that ReloadSameItems can judge anew the stocks that were
  // left out.
  stocks_ = stocks;
  DynamicListView::SetItems(EntriesOf(stocks_));
}

std::vector<Ref<Info>> ResourceInventoryListView::EntriesOf(const std::vector<Ref<Info>>& stocks) {
  std::vector<Ref<Info>> entries;
  for (const Ref<Info>& stock : stocks) {
    if (stock && SharedShouldInclude(*stock)) AddEntries(stock, entries);
  }
  return entries;
}

// Hands over a copy, so that SetItems does not assign stocks_ from a reference to itself.
void ResourceInventoryListView::ReloadSameItems() { SetItems(std::vector(stocks_)); }

bool ResourceInventoryListView::SharedShouldInclude(const Info& stock) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[stock.Type];
  if (!definition || !definition->Flags[FlagTypes::ShowInInventory]) return false;
  if (!StoreBundleState::RestrictionSatisfied(definition->restriction)) return false;
  if (stock.CurrentAmount <= 0 || stock.Type == Resources::Power) return false;
  // An empty restrictToClasses admits all classes, and excludeClasses wins over it: a class in
  // both lists is left out.
  const bool isWanted =
      restrictToClasses.empty() || std::ranges::count(restrictToClasses, stock.Class) > 0;
  return isWanted && std::ranges::count(excludeClasses, stock.Class) == 0;
}

void ResourceInventoryListView::AddEntries(const Ref<Info>& stock,
                                           std::vector<Ref<Info>>& entries) {
  // Stocks with levels are skipped here; the levelled list below overrides this to split them.
  if (!stock->HasLevels()) entries.push_back(stock);
}

void LevelledResourceInventoryListView::AddEntries(const Ref<Info>& stock,
                                                   std::vector<Ref<Info>>& entries) {
  const std::vector<std::int32_t> amounts = stock->GetAmountSplitByLevel(expandUpToLevel);
  // A negative MaxLevel sets no limit. The loop also stops at the end of amounts, so a MaxLevel
  // beyond it is harmless, and index 0 is left out in any case.
  const int highest = MaxLevel < 0 ? int(amounts.size()) : MaxLevel;
  for (int level = std::max(MinLevel, 1); level <= highest && level < int(amounts.size());
       ++level) {
    // The index is the level. With amounts of 0, 2, 0, 1 and expandUpToLevel 0, levels 1 and 3 are
    // listed; with expandUpToLevel 2, level 2 is listed as well, although none is owned.
    if (amounts[std::size_t(level)] < 1 && level > expandUpToLevel) continue;
    entries.push_back(New<Info>(stock, level));
  }
}

void PlayerInventory::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &PlayerInventory::Refresh);
  // Fills the entries right away instead of waiting for the next update.
  Refresh();
}

void PlayerInventory::Refresh() {
  // Before there is a player the list is empty.
  Entries = PlayerState::me ? GetValues(PlayerState::me->GetResources()) : std::vector<Ref<Info>>();
}

void InventoryItemsMarkViewed::OnEnable() {
  // Reset each time, so that an earlier look does not count for this one.
  isViewed_ = false;
  StartTask(Every(kSecondsToLook, [this] { MarkAsViewed(); }));
}

/// More may come while he looks.
void InventoryItemsMarkViewed::MarkAsViewed() {
  // Set ahead of the check, so the entries are marked on closing even when no notification was
  // open.
  isViewed_ = true;
  if (*NotificationState::UnseenNotifications[notificationType] < 1) return;
  PlayerState::Instance->UpdateInventoryItemsViewed(notificationType);
}

void InventoryItemsMarkViewed::OnDisable() {
  const auto list = Object().Get<ResourceInventoryListView>();
  // Marked only on closing, so what is new stays recognisable while the player looks. If
  // MarkAsViewed has not run by then, none is marked.
  if (!isViewed_ || !list) return;
  for (const Ref<Info>& entry : list->Items()) entry->MarkAsSeen(0);
}
