#pragma once

#include "heroes/crafting/CraftingPage.h"

class Animator;

/// One level of a material, of which several pieces become one of the next level. What the player
/// fuses shows at once; the server hears of it all together, when he leaves.
class CraftingMaterialInfoDialog : public GuiPageContent {
 public:
  Handle<Animator> animator;  ///< plays "fuse"

  Bindable<Ref<ResourceInventoryInfo>> Material, NextMaterial;
  Bindable<int> NumberOwned, NextNumberOwned;  ///< counting what was fused here
  Bindable<int> NumberRequiredToFuse;
  Bindable<bool> IsHighestLevel;
  Bindable<bool> CanFuse;
  /// Which of the places for those that become one show a piece.
  DictionaryWithNew<CraftingMaterialSlot, Bindable<bool>> HasMaterial;

  // For buttons.
  void DoFusion();
  void ShowFuseHelp();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void Refresh();
  Task Animate();
  void SendFuseRequest();

  int numberOfFusions_ = 0;  // that the server has not heard of
  TaskHandle fusing_;
};
