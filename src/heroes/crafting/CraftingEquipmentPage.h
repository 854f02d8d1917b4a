#pragma once

#include "heroes/crafting/EntryChoice.h"

class Equipment;
class EquipmentResourceInventoryListView;
enum class EquipmentSlots : std::int32_t;

/// The pieces that the player has for one place on his hero: the chosen one beside what the hero
/// wears there.
class CraftingEquipmentPage : public EntryChoicePage {
 public:
  Handle<EquipmentResourceInventoryListView> pieces;

  Bindable<std::string> SlotName;
  Bindable<Ref<Equipment>> CurrentlyEquipped, SelectedEquipment;
  Bindable<bool> HasSelected;
  Bindable<bool> Comparable;  ///< another piece is chosen than the hero wears

  void SetCurrentObject(const Entry& entry) override;
  /// For a button.
  void CraftMore();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void Refresh();

  EquipmentSlots slot_{};
};
