#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/language/TimeSpan.h"
#include "heroes/crafting/EntryChoice.h"

class CraftingMaterialListView;
class CraftingOutcomeView;
class CraftingRecipeListView;
class Equipment;
struct CraftingChoice;
struct CraftingRecipeDefinition;
struct CraftingRecipeLevelDefinition;
enum class EquipmentSlots : std::int32_t;

enum class CraftingPageState {
  NothingToCraft,  // there are no plans
  PickingRecipe,
  PickingMaterials,  // or the catalyst; or the player lacks some
  ReadyToCraft,
  SendingCraftingRequest
};

/// Places for the materials of a plan, in their order.
enum class CraftingMaterialSlot { One, Two, Three, Four, None };

/// Prepares a craft. The player takes a plan, and the forge puts in the best materials that he has.
/// He can exchange each, and give up a piece of equipment, the catalyst, to make good results
/// likelier.
class CraftingPage : public EntryChoicePage {
 public:
  Handle<CraftingRecipeListView> recipes;
  Handle<CraftingMaterialListView> materials;
  Handle<CraftingOutcomeView> outcome;

  Bindable<CraftingPageState> State;
  Bindable<bool> NothingToCraft, PickingRecipe, ReadyToCraft;  ///< the same for widgets
  Bindable<std::string> SlotName;

  Bindable<Entry> SelectedRecipe, SelectedCatalyst;
  Bindable<bool> HasRecipe, HasCatalyst;
  Bindable<int> RecipeLevel;
  Bindable<std::string> MaterialLevel;  ///< "3+": that it needs at least
  Bindable<TimeSpan> RecipeDuration;
  DictionaryWithNew<CraftingMaterialSlot, Bindable<Entry>> RequiredMaterials;  ///< at the least
  DictionaryWithNew<CraftingMaterialSlot, Bindable<Entry>> SelectedMaterials;

  // What the player is exchanging. Until he takes it, he sees what it would change.
  Bindable<CraftingMaterialSlot> SelectedPickingSlot{CraftingMaterialSlot::None};
  Bindable<bool> PickingMaterials, PickingCatalyst, Picking;
  Bindable<bool> CurrentSelectionValid, CanTakeOut;
  Bindable<bool> CatalystOverLevel, CatalystUnderLevel;

  // The piece that may come of it, at the levels between which the player can step.
  Bindable<Ref<Equipment>> SelectedEquipment;
  Bindable<bool> PrevLevelAvailable, NextLevelAvailable;

  /// Takes a plan or, while the player picks, what he may put in.
  void SetCurrentObject(const Entry& entry) override;

  // For buttons.
  void StartPickingMaterials(CraftingMaterialSlot slot);
  void StartPickingCatalyst();
  void FinaliseChoice();
  void ClearCatalyst();
  void SetPreviousOutputLevel() { SetSelectedOutputLevel(outputLevel_ - 1); }
  void SetNextOutputLevel() { SetSelectedOutputLevel(outputLevel_ + 1); }
  void ShowCraftingChancesDialog();
  void StartCrafting();
  /// For gold, also while the forge works on something else.
  void StartCraftingInstant();
  /// From what is being picked to the choice before it, from a plan to the list of them, and then
  /// from the page.
  void GoBack();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void SetSlot(EquipmentSlots slot);
  void SetRecipe(const Entry& entry);
  void SetSelectedOutputLevel(int level);
  void PutInMaterials();
  int Left(Resources material, int level) const;
  Entry BestLeft(Resources material) const;
  void EndPicking();
  void OnStockChanged();

  /// The plan is on its way to the smith.
  bool IsSending() const;
  void UpdateState();
  CraftingPageState StateNow() const;
  bool HasAllMaterials() const;
  CraftingChoice Choice() const;

  void SendCraftingRequest(bool instant);
  void OnAnswered(const Entry& recipe, int status);

  EquipmentSlots slot_{};
  Ref<CraftingRecipeDefinition> recipe_;
  Ref<CraftingRecipeLevelDefinition> recipeLevel_;
  Entry before_;  // what the player is exchanging
  int outputLevel_ = 0;
};
