#pragma once

#include "definitions/EntityDefinitions.h"
#include "model/entities/Entity.h"
#include "ui/lists/DynamicListView.h"

/// One level in the table of an entity's levels.
class EntityDefinitionUpgradeView : public ItemView<Ref<EntityUpgradeDefinition>> {
 public:
  Bindable<int> Level;
  Bindable<std::vector<EffectDefinition>> Effects;             // what the level adds
  Bindable<std::vector<EffectDefinition>> AccumulatedEffects;  // with what earlier ones gave
  Bindable<bool> WillUnlock;                                   // a skill slot opens
  Bindable<int> EntityUpgradeLevel;                            // that the entity has
  Bindable<bool> IsCurrent;                                    // it is this one

  void Refresh() override;
  void SetEntityLevel(int level);
};

/// The levels of an entity. With a ScrollRectSelection beside it, it begins at the present one.
class EntityDefinitionUpgradeListView : public DynamicListView<EntityDefinitionUpgradeView> {
 public:
  bool IncludeLevelZero = false;  ///< the one that removes the entity

  /// With all levels that it can have. SetItems may put others in their place.
  void SetEntity(const Ref<Entity>& entity);

 protected:
  void OnEnable() override;
  bool IncludeItem(const Ref<EntityUpgradeDefinition>& level) override;
  void ProcessView(EntityDefinitionUpgradeView& view, int index) override;

 private:
  void ShowPresentLevel();

  int level_ = 0;
};
