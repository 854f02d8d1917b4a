#pragma once

#include "definitions/HeroDefinitions.h"
#include "model/heroes/Equipment.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"
#include "views/resources/ResourceInventoryView.h"

/// The lines of what a piece of equipment does.
enum class EquipmentEffectSlot { One, Two, Three, Four };

/// A piece of equipment, the player's own or one that is only shown, and what he can do with it.
class EquipmentView : public NetworkItemView<ItemView<Ref<Equipment>>> {
 public:
  using Effect = Bindable<EffectDefinition>;

  Bindable<Resources> Type;
  Bindable<EquipmentSlots> Slot;
  Bindable<int> Level, Shiny;
  Bindable<int> ShinyChance;  ///< percent, for a piece of this level to become a shiny one
  Bindable<ResourceAmount> Resource;
  Bindable<int> HeroLevelRequired;
  Bindable<bool> HeroLevelMet;
  Bindable<bool> IsEquipment;  ///< and not what a plan would make
  Bindable<bool> IsOwned;      ///< by the player
  Bindable<bool> IsEquipped, IsNew;
  Bindable<std::vector<ResourceAmount>> DismantleResources;

  /// With what this very piece adds to its kind.
  Bindable<std::vector<EffectDefinition>> EffectList;
  // The same for places that stay where they are.
  DictionaryWithNew<EquipmentEffectSlot, Effect> Effects;
  DictionaryWithNew<EquipmentEffectSlot, Bindable<bool>> HasEffect;

  void Refresh() override;

  // Buttons.
  void EquipItem();
  void UnequipItem();
  /// Takes it apart for its materials, if the player is sure.
  void DestroyItem();

 protected:
  void OnEnable() override;

 private:
  void ShowLooks(const Equipment& piece);
  void ShowKind(const Ref<Equipment>& piece);
  void ShowEffects(const std::vector<EquipmentEffect>& effects);
};

/// Tells of each line of a piece whether it is better than the same line of another piece.
class EquipmentComparisonView : public Component {
 public:
  enum class StatComparisonResult { None = -1, Same, Higher, Lower, Added, Missing };
  template <class T>
  using Lines = DictionaryWithNew<EquipmentEffectSlot, Bindable<T>>;

  Handle<EquipmentView> equipmentView, comparisonEquipmentView;
  bool equipped = false;  ///< the hero wears the first one, and may lose by the other

  Lines<StatComparisonResult> StatComparisons;
  Lines<bool> IsBetter, IsWorse;

  void Refresh();

 protected:
  void OnEnable() override;
};

/// A place on the player's hero, with what he wears there.
class EquipmentSlotView : public ItemView<Ref<EquipmentSlotDefinition>> {
 public:
  EquipmentSlots equipmentSlot{};

  Bindable<Ref<Equipment>> Worn;
  Bindable<bool> HasEquipped;
  Bindable<bool> EquipmentOwned;  ///< the player has something for it

  void Refresh() override;
  void SetEquipmentSlot(EquipmentSlots slot);
  void OpenEquipmentMenu();

 protected:
  void OnEnable() override;
};

/// The player's equipment, piece by piece. SetItems takes his whole inventory.
class EquipmentResourceInventoryListView : public ResourceInventoryListView {
 public:
  bool requiresSlotRestriction = false;  ///< shows nothing until it is told a slot
  bool includeEmptyEntry = false;        ///< for "none", before the others

  /// 0 for all.
  void SetSlotRestriction(EquipmentSlots slot);

 protected:
  void OnEnable() override;
  std::vector<Ref<ResourceInventoryInfo>> EntriesOf(
      const std::vector<Ref<ResourceInventoryInfo>>& stocks) override;
  void AddEntries(const Ref<ResourceInventoryInfo>& stock,
                  std::vector<Ref<ResourceInventoryInfo>>& entries) override;

 private:
  EquipmentSlots slot_{};
};
