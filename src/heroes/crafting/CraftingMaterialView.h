#pragma once

#include "views/resources/ResourceInventoryView.h"

struct CraftingRecipeLevelDefinition;

/// One level of a material that the player has, and how it suits the plan that he prepares.
class CraftingMaterialView : public ResourceInventoryView {
 public:
  Bindable<bool> IsOverLevel;   ///< better than the plan can use
  Bindable<bool> IsUnderLevel;  ///< too simple for it
  Bindable<bool> CanFuse;

  void SetRecipe(const Ref<CraftingRecipeLevelDefinition>& recipeLevel);
  void Refresh() override;

  /// For a button.
  void StartFusion();

  /// There is enough of it for one of the next level, if there is such a level.
  static bool CanFuseMore(Resources material, int level);

 private:
  Ref<CraftingRecipeLevelDefinition> recipeLevel_;
};

/// What the player has of one material, level by level.
class CraftingMaterialListView : public LevelledResourceInventoryListView {
 public:
  void Offer(Resources material, const Ref<CraftingRecipeLevelDefinition>& recipeLevel);

 protected:
  bool SharedShouldInclude(const ResourceInventoryInfo& stock) override;
  void ProcessView(ResourceInventoryView& view, int) override;

 private:
  Resources material_{};
  Ref<CraftingRecipeLevelDefinition> recipeLevel_;
};
