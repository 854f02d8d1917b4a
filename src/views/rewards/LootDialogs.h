#pragma once

#include "definitions/ResourceAmount.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

/// Shows what was in a chest, as far as there is room.
class LootChestRewardDialog : public GuiPageContent {
 public:
  Handle<Transform> particleRoot;  ///< under which the chest's effect plays

  Bindable<ResourceAmount> Chest;
  Bindable<std::vector<ResourceAmount>> LootGained;
  Bindable<int> NumberOfCulledItems;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  Handle<SceneObject> effect_;
};

/// Says what a thing is, and what may be in it.
class LootInfoDialog : public GuiPageContent {
 public:
  Bindable<ResourceAmount> Shown;  // one of it, for a ResourceView
  Bindable<std::vector<ResourceAmount>> Contents;
  Bindable<std::string> AboutContents;  // whether they are certain
  Bindable<std::string> WhereUsed;      // where not in the player's list of items
  Bindable<bool> IsUsedElsewhere;       // there is such a place
  Bindable<bool> IsShowMeAvailable;     // cards can be drawn for it

  /// For the button that leads to the offer that it pays for.
  void ShowMe();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
};
