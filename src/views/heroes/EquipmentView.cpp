/*
 * Shows pieces of equipment, compares two of them, and shows the hero's slots and the player's
 * inventory piece by piece. Views copy the state into bindables in Refresh(), which the events of
 * EquipmentState set off again. Actions go the other way: the buttons send requests to
 * EquipmentState, and its events bring the outcome back to the views. The comparison hangs on the
 * effect lists of two EquipmentViews and not on the state itself.
 */
#include "views/heroes/EquipmentView.h"

#include <algorithm>
#include <utility>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/EquipmentSlots.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/EquipmentState.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/rewards/LootDialogParameters.h"
#include "net/AckStatus.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

ENUM_MEMBERS(EquipmentEffectSlot, One, Two, Three, Four)
ENUM_MEMBERS(EquipmentComparisonView::StatComparisonResult, None, Same, Higher, Lower, Added,
             Missing)
MEMBERS(EquipmentView, Type, Slot, Level, Shiny, ShinyChance, Resource, HeroLevelRequired,
        HeroLevelMet, IsEquipment, IsOwned, IsEquipped, IsNew, DismantleResources, EffectList,
        Effects, HasEffect, EquipItem, UnequipItem, DestroyItem)
MEMBERS(EquipmentComparisonView, equipmentView, comparisonEquipmentView, equipped, StatComparisons,
        IsBetter, IsWorse)
MEMBERS(EquipmentSlotView, equipmentSlot, Worn, HasEquipped, EquipmentOwned, OpenEquipmentMenu)
MEMBERS(EquipmentResourceInventoryListView, requiresSlotRestriction, includeEmptyEntry)

namespace {

using enum GuiPageIdentifier;

// The values of the enum serve as indexes into the effects, so One stands for the first effect, at
// index 0.
constexpr EquipmentEffectSlot kLines[] = {EquipmentEffectSlot::One, EquipmentEffectSlot::Two,
                                          EquipmentEffectSlot::Three, EquipmentEffectSlot::Four};

// Without a player or hero the level is 0, so any requirement above 0 counts as not met.
int HeroLevel() {
  const Ref<Player>& me = PlayerState::me;
  return me && me->HeroInfo ? me->HeroInfo->HeroLevel : 0;
}

void ShowGain(const Equipment& piece, const std::vector<ResourceAmount>& materials) {
  DialogSystem::CloseCurrentPage(s_dialog_crafting_equipment_recipe_info);
  DialogSystem::ShowPage(
      {s_dialog_loot_chest_reward, LootChestRewardDialogParameters{piece.Type, materials}});
}

/// The server tells what it gave in a push of its own, which a refused request never brings.
void TakeApart(const Ref<Equipment>& piece) {
  using Pieces = std::vector<Ref<Equipment>>;
  using Listener = Callback<void(const Pieces&, const std::vector<ResourceAmount>&)>;
  // Held through a shared pointer because the listener must be able to remove itself, and the
  // answer handler must reach the same one.
  const auto listener = std::make_shared<Listener>();
  *listener = {kNoOwner, [piece, listener](const Pieces& pieces,
                                           const std::vector<ResourceAmount>& materials) {
                 // The event also reports pieces that other requests destroyed; the listener goes
                 // on waiting until its own piece is among them.
                 if (std::ranges::count(pieces, piece) == 0) return;
                 // Emptying the holder also breaks the cycle in which the listener owns the
                 // pointer to itself.
                 EquipmentState::_onEquipmentDestroyed -= std::exchange(*listener, {});
                 ShowGain(*piece, materials);
               }};
  // Listens before the request goes out, so the push cannot arrive unheard.
  EquipmentState::_onEquipmentDestroyed += *listener;
  EquipmentState::Instance->RequestDestroy(piece, true, {kNoOwner, [listener](int status) {
                                                           // A handled request leaves the listener in place for
                                                           // the push; after any other status it is removed
                                                           // here, since no push would do it.
                                                           if (IsHandled(status)) return;
                                                           EquipmentState::_onEquipmentDestroyed -=
                                                               std::exchange(*listener, {});
                                                         }});
}

}  // namespace

void EquipmentView::OnEnable() {
  NetworkItemView::OnEnable();
  // Wearing or taking off a piece changes IsEquipped without changing the item, so the view has to
  // listen for it.
  Listen(EquipmentState::_onUpdateEquippedState, &EquipmentView::Refresh);
}

// Every value gets a default when there is no piece, so nothing of the former item stays. Slot and
// Level are set early because IsEquipped and ShowKind() read them.
void EquipmentView::Refresh() {
  NetworkItemView::Refresh();
  const Ref<Equipment>& piece = Item();
  Type = piece ? piece->Type : Resources();
  Slot = piece ? piece->Slot : EquipmentSlots();
  Level = piece ? piece->Level : 0;
  Shiny = piece ? piece->Shiny : 0;
  Resource = ResourceAmount(Type, piece ? 1 : 0, Level);
  IsEquipment = piece && !piece->IsPlanned;
  // The inventory must hold this very object under the id; another object with the same id does
  // not count as owned.
  IsOwned =
      piece && !piece->Id.empty() && EquipmentState::Instance->HeroEquipment[piece->Id] == piece;
  IsEquipped = piece && !piece->Id.empty() && EquipmentState::Instance->IsEquipped(Slot, piece->Id);
  IsNew = piece && piece->IsNew;
  ShowEffects(piece ? piece->Effects() : std::vector<EquipmentEffect>());
  // Cleared first, because a piece without a definition fills in no labels and would otherwise
  // keep those of the one before.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  if (piece) ShowLooks(*piece);
  ShowKind(piece);
}

void EquipmentView::ShowLooks(const Equipment& piece) {
  const Ref<ResourceDefinition> item = GameDefinitions::Resources[piece.Type];
  const auto level = GameDefinitions::CraftingRecipeLevels[piece.Level];
  if (item) PopulateLabels(item->Labels);
  // Images come from two sources, the resource and the recipe level of the piece, and either may
  // be missing.
  PopulateImages(item ? item->Images : ImageMap(), level ? level->Images : ImageMap());
}

void EquipmentView::ShowKind(const Ref<Equipment>& piece) {
  const auto kind = piece ? GameDefinitions::HeroEquipment[piece->Type] : nullptr;
  HeroLevelRequired = kind ? kind->reqHeroLevel : 0;
  // Such a piece has no id and is no plan, so the hero's level does not matter for it. Owned and
  // planned pieces are measured against the hero.
  const bool isOnlyShown = piece && piece->Id.empty() && !piece->IsPlanned;
  HeroLevelMet = piece && (isOnlyShown || HeroLevel() >= HeroLevelRequired);
  // Level 1 reads entry 0. Level 0 wraps around to a huge index, which fails the size test below
  // and gives a chance of 0.
  const std::size_t index = std::size_t(Level - 1);
  ShinyChance = kind && index < kind->shinyChance.size() ? kind->shinyChance[index] : 0;
  std::vector<ResourceAmount> materials =
      kind ? kind->DismantleResources : std::vector<ResourceAmount>();
  // The definition lists the materials without regard to the piece, so each takes the piece's
  // level. This changes a copy and leaves the definition as it is.
  for (ResourceAmount& material : materials) material.Level = Level;
  DismantleResources = std::move(materials);
}

void EquipmentView::ShowEffects(const std::vector<EquipmentEffect>& effects) {
  std::vector<EffectDefinition> lines;
  for (const EquipmentEffect& effect : effects) {
    lines.push_back(effect);
    // The kind gives the base and the piece its own share: a delta of 10 with a modifier of 2 is
    // shown as 12.
    lines.back().delta += effect.Modifier;
  }
  // Fills all four places, so those beyond the last effect are emptied. With two effects, Three
  // and Four get a blank definition and HasEffect false; a fifth effect would appear in EffectList
  // only.
  for (EquipmentEffectSlot line : kLines) {
    const bool isThere = std::size_t(line) < lines.size();
    Effects[line] = isThere ? lines[std::size_t(line)] : EffectDefinition();
    HasEffect[line] = isThere;
  }
  // Comes last, because the loop above still reads the lines that are moved away here.
  EffectList = std::move(lines);
}

void EquipmentView::EquipItem() {
  // While a request is under way a second press does nothing.
  if (!Item() || NetworkBusy) return;
  Item()->MarkAsSeen();
  EquipmentState::Instance->RequestEquip(Item());
}

void EquipmentView::UnequipItem() {
  if (!Item() || NetworkBusy) return;
  Item()->MarkAsSeen();
  // Names the slot and not the piece, as a slot is what gets emptied.
  EquipmentState::Instance->RequestUnequip(Slot);
}

// Only asks; the request goes out when the player confirms. The callback holds the piece that was
// shown at the time of asking, so a view that shows another item by then does not change what is
// taken apart.
void EquipmentView::DestroyItem() {
  if (!Item() || NetworkBusy) return;
  ConfirmationDialog::ShowConfirm(
      {.headingText = IsEquipped ? Strings::EQUIPMENT_WORN : Strings::EQUIPMENT_DISMANTLE_TITLE,
       .infoText = Strings::EQUIPMENT_DISMANTLE_BODY,
       .okAction = {kNoOwner, [piece = Item()] { TakeApart(piece); }},
       .okText = Strings::EQUIPMENT_DISMANTLE_TITLE,
       .cancelText = Strings::BUTTON_KEEP});
}

// Comparing.

void EquipmentComparisonView::OnEnable() {
  // Refresh() reads both views without a test, so it is not hooked up unless both are there.
  if (!equipmentView || !comparisonEquipmentView) return;
  Listen(std::tie(equipmentView->EffectList, comparisonEquipmentView->EffectList),
         &EquipmentComparisonView::Refresh);
}

namespace {

using Result = EquipmentComparisonView::StatComparisonResult;

/// They change the same setting or, where they change none, have the same name.
bool IsSameLine(const EffectDefinition& a, const EffectDefinition& b) {
  // The setting of the first line decides: if it has one, names are not looked at, and a line
  // without a setting never matches it.
  if (a.settingType != GlobalSettings()) return a.settingType == b.settingType;
  const Strings* name = a.Labels.Find(LabelTypes::Name);
  const Strings* other = b.Labels.Find(LabelTypes::Name);
  // Two lines without names are not the same.
  return name && other && *name == *other;
}

/// By what the kinds of the pieces do.
Result Compare(const EquipmentEffect& effect, const std::vector<EquipmentEffect>& others,
               Result without) {
  // The first matching line counts. The caller says through the last argument what a line without
  // a match means.
  const auto other = std::ranges::find_if(
      others, [&](const EquipmentEffect& line) { return IsSameLine(effect, line); });
  if (other == others.end()) return without;
  // The deltas are compared without the modifiers: 10 against 8 is Higher, even if the modifiers
  // would turn the shown sums around.
  if (effect.delta == other->delta) return Result::Same;
  return effect.delta > other->delta ? Result::Higher : Result::Lower;
}

std::vector<EquipmentEffect> EffectsOf(const EquipmentView& view) {
  return view.Item() ? view.Item()->Effects() : std::vector<EquipmentEffect>();
}

}  // namespace

void EquipmentComparisonView::Refresh() {
  const std::vector<EquipmentEffect> effects = EffectsOf(*equipmentView);
  const std::vector<EquipmentEffect> others = EffectsOf(*comparisonEquipmentView);
  for (EquipmentEffectSlot line : kLines) {
    const auto index = std::size_t(line);
    // Goes by the lines of the first piece, so an effect that only the second one has is not
    // reported. A line without a match is Missing if the first piece is worn, since changing would
    // lose it, and Added if it is not. Places beyond its effects get None, which is neither better
    // nor worse.
    const Result result =
        index < effects.size()
            ? Compare(effects[index], others, equipped ? Result::Missing : Result::Added)
            : Result::None;
    StatComparisons[line] = result;
    IsBetter[line] = result == Result::Higher || result == Result::Added;
    IsWorse[line] = result == Result::Lower || result == Result::Missing;
  }
}

// Places on the hero.

void EquipmentSlotView::OnEnable() {
  SetItem(GameDefinitions::EquipmentSlots[equipmentSlot]);
  ItemView::OnEnable();
  Listen(EquipmentState::_onUpdateEquippedState, &EquipmentSlotView::Refresh);
  // Besides what is worn, EquipmentOwned depends on the whole inventory, which has an event of its
  // own.
  Listen(EquipmentState::_onUpdateEquipmentState, &EquipmentSlotView::Refresh);
}

void EquipmentSlotView::SetEquipmentSlot(EquipmentSlots slot) {
  equipmentSlot = slot;
  SetItem(GameDefinitions::EquipmentSlots[slot]);
}

void EquipmentSlotView::Refresh() {
  ItemView::Refresh();
  const EquipmentState& state = *EquipmentState::Instance;
  Worn = state.GetEquipped(equipmentSlot);
  // Read from the value just set; an empty slot gives no piece.
  HasEquipped = bool(*Worn);
  // Looks through all of the player's pieces, so one that is worn counts as well.
  EquipmentOwned =
      std::any_of(state.HeroEquipment.begin(), state.HeroEquipment.end(),
                  [this](const auto& entry) { return entry.value->Slot == equipmentSlot; });
  if (!Item()) return;
  PopulateLabels(Item()->Labels);
  PopulateImages(Item()->Images);
}

void EquipmentSlotView::OpenEquipmentMenu() {
  if (!Item()) return;
  MenuSystem::MoveToPage(
      {s_menu_crafting_equipment, CraftingEquipmentPageParameters{.Slot = equipmentSlot}});
}

// Lists.

void EquipmentResourceInventoryListView::SetSlotRestriction(EquipmentSlots slot) {
  // Stores the new slot and compares it with the old one in one step; the same slot again causes
  // no reload.
  if (slot == std::exchange(slot_, slot)) return;
  ReloadSameItems();
}

void EquipmentResourceInventoryListView::OnEnable() {
  ResourceInventoryListView::OnEnable();
  // Pieces may come after the stock that counts them.
  Listen(EquipmentState::_onUpdateEquipmentState,
         &EquipmentResourceInventoryListView::ReloadSameItems);
}

std::vector<Ref<ResourceInventoryInfo>> EquipmentResourceInventoryListView::EntriesOf(
    const std::vector<Ref<ResourceInventoryInfo>>& stocks) {
  auto entries = ResourceInventoryListView::EntriesOf(stocks);
  // The null entry stands for "none". It is put in front after the others are collected, and left
  // out when there is no stock at all.
  if (includeEmptyEntry && !stocks.empty()) entries.insert(entries.begin(), nullptr);
  return entries;
}

// Turns one stock into an entry for each of its pieces. Three swords of the same type and level
// become three entries, each with its own id, so they can be told apart.
void EquipmentResourceInventoryListView::AddEntries(
    const Ref<ResourceInventoryInfo>& stock, std::vector<Ref<ResourceInventoryInfo>>& entries) {
  const bool showsAll = slot_ == EquipmentSlots();
  // Without a slot, a list that requires one stays without pieces.
  if (showsAll && requiresSlotRestriction) return;
  for (const Ref<Equipment>& piece :
       EquipmentState::Instance->GetEquipmentByResourceType(stock->Type, stock->Level)) {
    if (!showsAll && piece->Slot != slot_) continue;
    entries.push_back(New<ResourceInventoryInfo>(piece->Type, piece->Level, piece->Id));
    // The mark belongs to the single piece, so it is carried over from there and not from the
    // stock.
    entries.back()->IsNew = piece->IsNew;
  }
}
