// What the buttons of an inventory entry do.
#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "enums/Teleports.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "model/bases/TeleportState.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/player/PlayerState.h"
#include "model/rewards/LootDialogParameters.h"
#include "model/store/StoreBundleState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Resources.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/pages/TypePageParameters.h"
#include "views/resources/ResourceInventoryView.h"
#include "views/spending/ConsumeMultipleDialog.h"
#include "views/store/ItemUse.h"
#include "views/store/StoreBundleView.h"

namespace {

using enum GuiPageIdentifier;

// Goes to the crafting menu at the slot of what the recipe makes. A recipe whose output is no
// equipment opens nothing.
void OpenForge(const Ref<ResourceInventoryInfo>& recipe) {
  const auto product = CraftingRecipes::GetOutputItemEquipment(recipe->Type);
  if (!product) return;
  MenuSystem::MoveToPage(
      {s_menu_crafting, CraftingPageParameters{.Slot = product->slot, .Recipe = recipe}});
}

// Opens nothing when no bundle can be bought with the ticket.
void ShowOfferFor(Resources ticket) {
  const auto bundle = StoreBundleState::Instance->PurchasableBundleByResource(ticket);
  if (bundle) StoreBundleView::ShowDetailsOf(bundle->storeBundleId);
}

// Three runes each start a teleport mode of their own; for another type no request is made.
void BeginTeleport(Resources rune) {
  const auto begin = [](Teleports type) {
    TeleportState::Instance->InitiateTeleportModeRequest(type);
  };
  if (rune == Resources::AdvancedTeleportRune) begin(Teleports::AdvancedTeleport);
  if (rune == Resources::MonumentTeleportRune) begin(Teleports::MonumentTeleport);
  if (rune == Resources::AllianceTeleportRune) begin(Teleports::AllianceTeleport);
}

}  // namespace

void ResourceInventoryView::UseItem() {
  // UsingItem is true while an order to use this type is open, which keeps a second press from
  // starting another. The stock is asked of PlayerState, since the CurrentAmount of a view that
  // counts gradually may lag behind.
  if (!Item() || UsingItem || PlayerState::me->GetResourceCurrentAmount(Item()->Type) < 1) return;
  if (!ItemUse::IsConsumable(Item()->Type)) {
    // Refresh goes along as the callback for closing; of the dialogs opened there, the one for
    // crafting materials takes it.
    return TryUseNonConsumableItem(Item(), {this, &ResourceInventoryView::Refresh});
  }
  ItemUse::Choose(Item()->Type);
}

void ResourceInventoryView::TryUseNonConsumableItem(const Ref<ResourceInventoryInfo>& entry,
                                                    const Callback<void()>& closed) {
  const Ref<ResourceDefinition> item = entry ? GameDefinitions::Resources[entry->Type] : nullptr;
  if (!item) return;
  // The class of the item decides first, and its cases return. Only classes without a case get to
  // the checks for the rename token and for draw tickets below; what matches none of them does
  // nothing.
  switch (item->behaviour) {
    case ResourceClasses::CraftingRecipe:
      return OpenForge(entry);
    case ResourceClasses::CraftingMaterial:
      // Asks about a single unit at the entry's level, however many are in stock.
      return DialogSystem::ShowPage(
          {s_dialog_crafting_material_info,
           CraftingMaterialInfoDialogParameters{
               .Material = {entry->Type, 1, entry->Level}, .ItemInfo = entry, .OnClose = closed}});
    case ResourceClasses::TeleportRune:
      return BeginTeleport(item->type);
    default:
      break;
  }
  if (item->type == Resources::HeroRenameToken) {
    return DialogSystem::ShowPage(
        {s_dialog_conqueror_rename, StringPageParameters{PlayerState::me->OriginalName()}});
  }
  if (item->IsDrawTicket()) ShowOfferFor(item->type);
}

void ResourceInventoryView::ShowItemDetails() {
  if (!Item()) return;
  const bool isPiece = Class == ResourceClasses::HeroEquippable;
  // A material has the same dialog for its details as for its use, so this takes the path of
  // UseItem.
  if (Class == ResourceClasses::CraftingMaterial) {
    return TryUseNonConsumableItem(Item(), {this, &ResourceInventoryView::Refresh});
  }
  // Recipes and wearable pieces go on to the equipment dialog below; the remaining classes get the
  // loot dialog.
  if (Class != ResourceClasses::CraftingRecipe && !isPiece) {
    return DialogSystem::ShowPage({s_dialog_loot_info, LootInfoDialogParameters{Item()->Type}});
  }
  CraftingEquipmentRecipeInfoDialogParameters parameters{
      .ItemInfo = Item(), .OnClose = {this, &ResourceInventoryView::Refresh}};
  // Inside a list the dialog also receives a way to read its entries. The lambda asks the list at
  // each call, so it gets the entries of that moment and not of this one.
  if (const auto list = Object().GetInParents<ResourceInventoryListView>()) {
    parameters.AllItems = {list.get(), [list] { return list->Items(); }};
  }
  DialogSystem::ShowPage({s_dialog_crafting_equipment_recipe_info, parameters});
}

void ResourceInventoryView::ShowHelp() {
  if (!Item()) return;
  using enum AllianceMemberLevels;
  // Mana leads to the AlchemyMaster, any other resource to the HarvestMaster.
  DialogSystem::ShowPage(
      {s_dialog_alliance_trading_help,
       AllianceTradingHelpDialogParameters{
           .Alliance = PlayerState::me->Alliance(),
           .Role = Item()->Type == Resources::Mana ? AlchemyMaster : HarvestMaster,
           .ResourceType = Item()->Type}});
}

void ResourceInventoryView::SendDiscard(const ResourceInventoryInfo& entry, int amount) {
  const PlayerOrder order = ToDiscard(entry);
  // A discard of the same type and level that is still unanswered blocks this one; another level
  // of the same type has its own order and may go.
  if (order.IsOpen()) return;
  const auto owned = [type = entry.Type, level = entry.Level] {
    return PlayerState::me->GetResourceCurrentAmount(type, level);
  };
  // The amount before is read here, ahead of sending, and the amount after when the answer
  // arrives. With 5 before and 3 after, WithResult learns that the stock has shrunk, besides the
  // status it was told.
  const auto answered = [owned, before = owned()](int, int told) {
    const int status = WithResult(told, owned() < before);
    // An answer that does not count as handled leaves the dialog open.
    if (IsHandled(status)) DialogSystem::CloseCurrentPage(s_dialog_crafting_equipment_recipe_info);
    RefusalMessage::ShowIfRefused(status);
  };
  GameServer4X::Send(
      Server::DiscardResources{.type = entry.Type, .level = entry.Level, .amount = amount},
      order.UntilAnswered({kNoOwner, answered}));
}

void ResourceInventoryView::Discard() {
  // Needs a discardable item in stock and no discard of it under way.
  if (!Item() || !Discardable || CurrentAmount < 1 || NetworkBusy) return;
  // Holds the entry itself, so the discard concerns what was shown when the button was pressed,
  // even if the view has taken another item by the time the dialog is answered. A count of 0 sends
  // nothing.
  const auto discard = [entry = Item()](int count) {
    if (count > 0) SendDiscard(*entry, count);
  };
  // With one unit there is no number to choose, so a confirmation is enough; from 2 on the player
  // picks how many in the dialog below.
  if (CurrentAmount == 1) {
    return ConfirmationDialog::ShowConfirm({.headingText = Strings::DISCARD_ALL,
                                            .infoText = Strings::DISCARD_ALL_CONFIRM,
                                            .okAction = {kNoOwner, [discard] { discard(1); }},
                                            .okText = Strings::CONSUME_DISCARD,
                                            .cancelText = Strings::BUTTON_KEEP});
  }
  DialogSystem::ShowPage(
      {s_dialog_consume_multiple,
       ConsumeMultipleDialogParameters{.ResourceToConsume = {Item()->Type, CurrentAmount},
                                       .ConsumedCallback = {kNoOwner, discard},
                                       .Discarding = true}});
}
