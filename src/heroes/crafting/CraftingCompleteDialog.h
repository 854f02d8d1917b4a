#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class Equipment;

/// The forge has made a piece of equipment.
class CraftingCompleteDialog : public GuiPageContent {
 public:
  Bindable<Ref<Equipment>> CraftedItem;  ///< none where the player has not got it yet

  /// Leads to where he can put it on.
  void EquipCraftedItem();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Refresh();

  std::string id_;
};
