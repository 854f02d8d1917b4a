/*
 * Leads the player from a plan through its materials and an optional catalyst to a crafting
 * request. SelectedRecipe, SelectedMaterials and SelectedCatalyst form the draft: SetRecipe starts
 * it afresh, picking changes one part of it, and UpdateState derives the flags, the state and the
 * shown outcome. A change to the draft therefore has to end in UpdateState. While the request for
 * the plan is open, stock updates leave the draft alone; a successful answer clears it.
 */
#include "heroes/crafting/CraftingPage.h"

#include <algorithm>
#include <utility>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/EquipmentSlots.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "heroes/crafting/CraftingMaterialView.h"
#include "heroes/crafting/CraftingRecipeView.h"
#include "model/heroes/CraftingChances.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/CraftingRecipes.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Crafting.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/heroes/CraftingOutcomeView.h"

ENUM_MEMBERS(CraftingMaterialSlot, One, Two, Three, Four, None)
MEMBERS(CraftingPage, recipes, materials, outcome, NothingToCraft, PickingRecipe, ReadyToCraft,
        CanTakeOut, SlotName, SelectedCatalyst, HasRecipe, RecipeLevel, MaterialLevel,
        RecipeDuration, PickingMaterials, PickingCatalyst, Picking, CurrentSelectionValid,
        CatalystOverLevel, CatalystUnderLevel, SelectedEquipment, PrevLevelAvailable,
        NextLevelAvailable, StartPickingCatalyst, FinaliseChoice, ClearCatalyst,
        SetPreviousOutputLevel, SetNextOutputLevel, ShowCraftingChancesDialog, StartCrafting,
        StartCraftingInstant, GoBack)

namespace {

using enum GuiPageIdentifier;
using Entry = EntryChoicePage::Entry;

// The places that can hold a material. None is left out, as it means that no place is being picked
// for.
constexpr CraftingMaterialSlot kSlots[] = {CraftingMaterialSlot::One, CraftingMaterialSlot::Two,
                                           CraftingMaterialSlot::Three, CraftingMaterialSlot::Four};

/// As much as the player has of it by now; none where that is nothing.
Entry StillThere(const Entry& entry) {
  if (!entry) return {};
  // A piece of equipment, such as a catalyst, is looked up by its id; anything else is counted by
  // type and level.
  if (!entry->EquipmentObjectId.empty()) {
    return EquipmentState::Instance->HeroEquipment[entry->EquipmentObjectId] ? entry : nullptr;
  }
  auto now = New<ResourceInventoryInfo>(entry->Type, entry->Level);
  return now->CurrentAmount >= 1 ? now : nullptr;
}

// Keyed by the plan's type and level, so IsSending can find the order from the selected plan
// alone, even if the player went back and chose the same plan again.
PlayerOrder OrderFor(const ResourceInventoryInfo& recipe) {
  return PlayerOrder::Of<Server::StartCrafting>(Format("{0} {1}", recipe.Type, recipe.Level));
}

Server::ResourceAmount OneOf(const Entry& entry) {
  return {.type = entry->Type, .amount = 1, .level = entry->Level};
}

}  // namespace

void CraftingPage::OnEnable() {
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &CraftingPage::OnStockChanged);
  ListenWhileOpen(EquipmentState::_onUpdateEquipmentState, &CraftingPage::OnStockChanged);
  ListenWhileOpen(PlayerOrder::Changed, &CraftingPage::OnStockChanged);
}

void CraftingPage::OnShow(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<CraftingPageParameters>();
  // Drops the draft of the last visit, also where no plan has been asked for.
  SetRecipe({});
  // The default slot means that none was asked for; the one from before stays.
  if (wanted && wanted->Slot != EquipmentSlots()) SetSlot(wanted->Slot);
  if (!wanted || !wanted->Recipe) return;
  SetRecipe(wanted->Recipe);
  recipes->ScrollTo([&](const Entry& one) { return EntryChoice::IsSame(one, wanted->Recipe); });
}

// Coming back keeps the draft and only checks it against the stock, where OnShow would clear it.
void CraftingPage::OnReturn(const GuiPageParameters&) { OnStockChanged(); }

void CraftingPage::SetSlot(EquipmentSlots slot) {
  const auto definition = GameDefinitions::EquipmentSlots[slot];
  slot_ = slot;
  SlotName = definition ? StringTable::GetString(definition->Labels[LabelTypes::Name]) : "";
  recipes->SetTargetSlot(slot);
  UpdateState();
}

// The plan.

void CraftingPage::SetRecipe(const Entry& entry) {
  recipe_ = entry ? GameDefinitions::CraftingRecipes[entry->Type] : nullptr;
  recipeLevel_ = entry ? GameDefinitions::CraftingRecipeLevels[entry->Level] : nullptr;
  const bool isKnown = recipe_ && recipeLevel_;
  // Both are set or neither is, so code that has tested one of them, or the selected plan, may use
  // the other.
  if (!isKnown) recipe_ = {}, recipeLevel_ = {};
  SelectedRecipe = isKnown ? entry : nullptr;
  RecipeLevel = isKnown ? entry->Level : 0;
  MaterialLevel = isKnown ? ToText(recipeLevel_->materialMin) + "+" : "";
  RecipeDuration = isKnown ? CraftingRecipes::Duration(*recipe_) : TimeSpan();
  for (CraftingMaterialSlot slot : kSlots) {
    const std::size_t index = std::size_t(slot);
    // A plan may need fewer than four materials. A place beyond its list gets no requirement: it
    // can't be picked for, and HasAllMaterials passes it.
    const bool isUsed = isKnown && index < recipe_->material.size();
    SelectedMaterials[slot] = nullptr;
    RequiredMaterials[slot] =
        isUsed ? New<ResourceInventoryInfo>(recipe_->material[index], recipeLevel_->materialMin)
               : nullptr;
  }
  SelectedCatalyst = nullptr;
  SetSelectedOutputLevel(isKnown ? recipeLevel_->materialMin : 0);
  // Comes last because it fills the places, for which the requirements and recipeLevel_ must be
  // set. A new plan thus starts with materials already laid out.
  EndPicking();
}

/// What lies in a place stays there as long as there is enough of it, what is just being exchanged
/// before all others. The best that is left goes where nothing lies.
void CraftingPage::PutInMaterials() {
  const auto clearIfGone = [this](CraftingMaterialSlot slot) {
    const Entry& material = SelectedMaterials[slot];
    // Left has already subtracted this place, so 0 still covers it. With 2 owned and 3 places
    // holding the same, 2 - 3 = -1 clears the first one tested; the next sees 2 - 2 = 0 and stays.
    if (material && Left(material->Type, material->Level) < 0) SelectedMaterials[slot] = nullptr;
  };
  for (CraftingMaterialSlot slot : kSlots) {
    if (slot != SelectedPickingSlot) clearIfGone(slot);
  }
  // Tested last, when the other places have given back what they could. If no place is being
  // picked for, the loop above has covered them all.
  if (PickingMaterials) clearIfGone(SelectedPickingSlot);
  for (CraftingMaterialSlot slot : kSlots) {
    const Entry& needed = RequiredMaterials[slot];
    const Entry there = StillThere(SelectedMaterials[slot]);
    // Goes place by place, since Left counts what earlier places have just received, and so no
    // piece is laid out twice. If BestLeft finds nothing, the place stays empty and the plan is
    // not ready.
    SelectedMaterials[slot] = needed && !there ? BestLeft(needed->Type) : there;
  }
}

/// How much of it the player has beside what lies in the places.
int CraftingPage::Left(Resources material, int level) const {
  // With 3 owned and 2 of them laid out this gives 1. It falls below 0 when the stock has shrunk
  // or a pick has taken too many, which PutInMaterials looks for.
  const auto used = std::ranges::count_if(SelectedMaterials, [=](const auto& place) {
    const Entry& one = place.value;
    return one && one->Type == material && one->Level == level;
  });
  return PlayerState::me->GetResourceCurrentAmount(material, level) - int(used);
}

/// Of the best level that counts, else of the next one above it, else of the next one below.
EntryChoicePage::Entry CraftingPage::BestLeft(Resources material) const {
  // With materialMin 2, materialMax 4 and 6 as the highest defined level, the order is 4, 5, 6, 3,
  // 2; level 1 is never taken. Needs a plan, which a place with a requirement implies.
  const int best = recipeLevel_->materialMax;
  const int highest = PlayerState::me->GetInventoryInfo(material)->MaxDefinedLevel();
  for (int level = best; level <= highest; ++level) {
    if (Left(material, level) > 0) return New<ResourceInventoryInfo>(material, level);
  }
  for (int level = best - 1; level >= recipeLevel_->materialMin; --level) {
    if (Left(material, level) > 0) return New<ResourceInventoryInfo>(material, level);
  }
  return {};
}

// Sets the level at which the product is displayed; the crafting request does not contain it.
// Between materialMin 2 and materialMax 4, level 2 allows only the next, 4 only the previous and 3
// both. Without a plan neither is available.
void CraftingPage::SetSelectedOutputLevel(int level) {
  const auto product =
      recipe_ ? CraftingRecipes::GetOutputItemResource(recipe_->resourceType) : nullptr;
  outputLevel_ = level;
  SelectedEquipment = product ? New<Equipment>(product->type, level) : nullptr;
  PrevLevelAvailable = recipeLevel_ && level > recipeLevel_->materialMin;
  NextLevelAvailable = recipeLevel_ && level < recipeLevel_->materialMax;
}

void CraftingPage::ShowCraftingChancesDialog() {
  if (HasRecipe) DialogSystem::ShowPage({s_dialog_crafting_chances, Choice()});
}

// What goes into it.

void CraftingPage::SetCurrentObject(const Entry& entry) {
  if (IsSending() || !entry) return;
  if (PickingCatalyst) {
    SelectedCatalyst = entry;
  } else if (!PickingMaterials) {
    return SetRecipe(entry);
  } else if (entry->Level >= recipeLevel_->materialMin) {
    // This may claim a piece that already lies in another place. PutInMaterials settles that when
    // picking ends, in favour of this place.
    SelectedMaterials[SelectedPickingSlot] = entry;
  }
  UpdateState();
}

void CraftingPage::StartPickingMaterials(CraftingMaterialSlot slot) {
  const Entry needed = RequiredMaterials[slot];
  // One picking at a time, as before_ can remember only one former content for GoBack.
  if (Picking || IsSending() || !needed) return;
  before_ = SelectedMaterials[slot];
  SelectedPickingSlot = slot;
  materials->Offer(needed->Type, recipeLevel_);
  UpdateState();
}

void CraftingPage::StartPickingCatalyst() {
  if (Picking || IsSending() || !HasRecipe) return;
  before_ = SelectedCatalyst;
  PickingCatalyst = true;
  UpdateState();
}

void CraftingPage::FinaliseChoice() {
  if (!Picking || !CurrentSelectionValid) return;
  const Entry& catalyst = SelectedCatalyst;
  const bool isWorn = PickingCatalyst && catalyst &&
                      EquipmentState::Instance->IsEquipped(catalyst->EquipmentObjectId);
  if (!isWorn) return EndPicking();
  // Either answer ends the picking: OK leaves the worn piece in the draft, cancel takes it out.
  ConfirmationDialog::ShowConfirm({.headingText = Strings::CRAFTING_EQUIPPED_CATALYST_TITLE,
                                   .infoText = Strings::CRAFTING_EQUIPPED_CATALYST_MESSAGE,
                                   .okAction = {this, &CraftingPage::EndPicking},
                                   .cancelAction = {this, &CraftingPage::ClearCatalyst},
                                   .okText = Strings::BUTTON_TAKE,
                                   .cancelText = Strings::BUTTON_KEEP});
}

void CraftingPage::ClearCatalyst() {
  // The open request already names its catalyst, so the draft stays as it was sent.
  if (IsSending()) return;
  SelectedCatalyst = nullptr;
  EndPicking();
}

void CraftingPage::EndPicking() {
  before_ = {};
  // Has to run while SelectedPickingSlot still names the place, or the fresh choice would lose its
  // precedence over the others.
  PutInMaterials();
  SelectedPickingSlot = CraftingMaterialSlot::None;
  PickingCatalyst = false;
  UpdateState();
}

void CraftingPage::GoBack() {
  // The material goes back unchecked because EndPicking tests the places against the stock. It
  // does not test the catalyst, hence StillThere below.
  if (PickingMaterials) SelectedMaterials[SelectedPickingSlot] = before_;
  if (PickingCatalyst) SelectedCatalyst = StillThere(before_);
  if (Picking) return EndPicking();
  if (!HasRecipe) return MenuSystem::MoveToPreviousPage();
  // Each call goes back one step: first out of the picking, then from the plan, and only then off
  // the page.
  SetRecipe({});
}

/// The server judges the request that is on its way by what there was.
void CraftingPage::OnStockChanged() {
  // The flags still need updating: sending does not set them itself, so State becomes
  // SendingCraftingRequest through the order's change arriving here.
  if (IsSending()) return UpdateState();
  // Without its plan the rest of the draft has no meaning, so all of it goes.
  if (!StillThere(SelectedRecipe)) return SetRecipe({});
  PutInMaterials();
  SelectedCatalyst = StillThere(SelectedCatalyst);
  UpdateState();
}

// Where the player stands.

bool CraftingPage::IsSending() const {
  // Once the player has gone back from the plan nothing counts as sending, even if its order is
  // still open.
  const Entry& recipe = SelectedRecipe;
  return recipe && OrderFor(*recipe).IsOpen();
}

void CraftingPage::UpdateState() {
  const Entry& catalyst = SelectedCatalyst;
  // The order matters: Picking, HasRecipe and HasCatalyst must be up to date before StateNow and
  // Choice read them below.
  PickingMaterials = SelectedPickingSlot != CraftingMaterialSlot::None;
  Picking = PickingMaterials || PickingCatalyst;
  HasRecipe = bool(SelectedRecipe.Value());
  HasCatalyst = bool(catalyst);
  // A catalyst implies a plan: picking one requires it, and SetRecipe clears the catalyst along
  // with the old plan. That is why recipeLevel_ is not tested.
  CatalystOverLevel = catalyst && catalyst->Level > recipeLevel_->materialMax;
  CatalystUnderLevel = catalyst && catalyst->Level < recipeLevel_->materialMin;
  CurrentObject = PickingMaterials  ? SelectedMaterials[SelectedPickingSlot].Value()
                  : PickingCatalyst ? catalyst
                                    : SelectedRecipe.Value();
  CanTakeOut = PickingCatalyst && HasCatalyst;
  // A picked place must hold something, whereas a catalyst may be missing, since both level flags
  // are then false. With materialMax 4, a catalyst of level 5 keeps FinaliseChoice from ending the
  // picking.
  CurrentSelectionValid =
      PickingMaterials ? bool(CurrentObject.Value()) : !CatalystOverLevel && !CatalystUnderLevel;
  State = StateNow();
  NothingToCraft = State == CraftingPageState::NothingToCraft;
  PickingRecipe = State == CraftingPageState::PickingRecipe;
  ReadyToCraft = State == CraftingPageState::ReadyToCraft;
  outcome->Show(Choice(), Picking);
}

CraftingPageState CraftingPage::StateNow() const {
  using enum CraftingPageState;
  if (IsSending()) return SendingCraftingRequest;
  // The false asks for plans alone, whether or not the player has the materials for them.
  if (!CraftingRecipes::PlayerOwnsRecipesForEquipmentSlot(slot_, false)) return NothingToCraft;
  if (!HasRecipe) return PickingRecipe;
  // Because of the using enum, PickingMaterials is the state here and not the page's flag of that
  // name. It also covers picking a catalyst and a plan with an empty place.
  return !Picking && HasAllMaterials() ? ReadyToCraft : PickingMaterials;
}

bool CraftingPage::HasAllMaterials() const {
  return std::ranges::all_of(RequiredMaterials, [this](const auto& needed) {
    const auto* taken = SelectedMaterials.Find(needed.key);
    return !needed.value.Value() || (taken && taken->Value());
  });
}

CraftingChoice CraftingPage::Choice() const {
  CraftingChoice choice{.recipe = recipe_, .recipeLevel = recipeLevel_};
  for (const auto& [slot, material] : SelectedMaterials) {
    // Empty places are skipped, so there may be fewer levels than the plan has materials.
    if (material.Value()) choice.materialLevels.push_back(material.Value()->Level);
  }
  if (HasCatalyst) choice.catalystLevel = SelectedCatalyst.Value()->Level;
  return choice;
}

// Crafting.

void CraftingPage::StartCrafting() {
  const Ref<CraftingState>& forge = PlayerState::me->CraftingState;
  // Only a timed craft has to wait for the one that is running; StartCraftingInstant does not ask
  // for this.
  if (forge && forge->IsRunning()) return DialogSystem::ShowPage({s_dialog_already_crafting});
  SendCraftingRequest(false);
}

void CraftingPage::StartCraftingInstant() {
  if (!ReadyToCraft) return;
  const std::string name = Format(
      StringTable::GetString(Strings::CRAFTING_PURCHASE_CONFIRMATION),
      StringTable::GetString(
          GameDefinitions::Resources[SelectedEquipment.Value()->Type]->Labels[LabelTypes::Name]),
      "", SelectedRecipe.Value()->Level);
  SpendGate::CanAffordOrPromptForGold({outcome->SelectedSkipCost}, name,
                                      {this, [this] { SendCraftingRequest(true); }});
}

void CraftingPage::SendCraftingRequest(bool instant) {
  // Tested again for the instant craft, as the draft may have changed while the player was being
  // asked about the cost.
  if (!ReadyToCraft) return;
  const Entry recipe = SelectedRecipe;
  Server::StartCrafting request{.recipe = OneOf(recipe), .instant = instant};
  for (const auto& [slot, material] : SelectedMaterials) {
    // Each filled place sends one piece, so the same material in two places makes two entries of
    // amount 1.
    if (material.Value()) request.materials.push_back(OneOf(material));
  }
  if (HasCatalyst) request.catalystId = SelectedCatalyst.Value()->EquipmentObjectId;
  const auto plans = [recipe] {  // the smith takes one as he begins
    return PlayerState::me->GetResourceCurrentAmount(recipe->Type, recipe->Level);
  };
  // The plan and its count are captured by value, since another plan may be selected when the
  // answer comes. If there were 3 before and 2 are left, the craft has begun, and WithResult adds
  // that to the status.
  GameServer4X::Send(request, OrderFor(*recipe).UntilAnswered(
                                  {this, [this, recipe, plans, before = plans()](int, int status) {
                                     OnAnswered(recipe, WithResult(status, plans() < before));
                                   }}));
}

/// The player may have gone back meanwhile, and have begun another one.
void CraftingPage::OnAnswered(const Entry& recipe, int status) {
  // The draft then belongs to something else and is not touched; the player only hears of a
  // refusal.
  if (!EntryChoice::IsSame(SelectedRecipe, recipe)) return RefusalMessage::ShowIfRefused(status);
  if (IsHandled(status)) {
    SetRecipe({});
    // If the player has moved elsewhere in the meantime, the draft is cleared but he is not taken
    // away from there.
    if (MenuSystem::CurrentlyOpenPage() == s_menu_crafting) {
      MenuSystem::CullPage(s_menu_crafting_main_menu);  // it may have been opened with a record
      MenuSystem::MoveToPage({s_menu_crafting_main_menu}, {.replaceCurrent = true});
    }
    return;
  }
  // Neither a lost nor a refused request clears the draft, so the player can try again with the
  // same choices.
  if (IsLost(status)) return RefusalMessage::ShowLost();
  GeneralInfoDialog::ShowAtOnce({Strings::CRAFTING_REFUSED_TITLE, Strings::CRAFTING_REFUSED});
}
