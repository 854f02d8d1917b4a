#pragma once

#include "definitions/EntityDefinitions.h"
#include "engine/language/DateTime.h"
#include "model/entities/Entity.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

/// An upgrade that is running: to what it leads, and what can be done about the time that it takes.
/// When its entity has come to the end of it, the view goes on with the next one, or shows none.
class EntityUpgradeView : public NetworkItemView<ItemView<Ref<EntityUpgrade>>> {
 public:
  Bindable<EntityCategories> Category;
  Bindable<int> Level;
  Bindable<std::string> Title;  // the name with that level, or what is taken away
  Bindable<DateTime> StartTime, EndTime;
  Bindable<bool> CanSpeedUpForFree, CanBeHelped;
  Bindable<Ref<Entity>> ParentEntity;
  Bindable<std::vector<EffectDefinition>> AccumulatedEffects;  // of the level; of skills none
  Bindable<bool> IsSkill;
  Bindable<bool> IsClearing;  // an obstacle is removed

  void Refresh() override;
  /// "{0} {1}", for example, of its name and the level that it gets; at 0, that it is taken away.
  static std::string TitleOf(const EntityDefinition& kind, int level, std::string_view withLevel);
  /// Skills have no large one.
  static std::int32_t PictureOf(const EntityDefinition& kind);
  /// What the alliance can help with comes first, then what can be ended at once for nothing.
  int CompareTo(const EntityUpgradeView* other) const;

  // For buttons.
  void RequestInstantComplete();
  void RequestAllianceHelp();
  void ShowSpeedups();
  void ShowMe();

 protected:
  void OnEnable() override;

 private:
  void Follow(const std::vector<Ref<Entity>>& entities);
  void ShowAnew();
  void ShowLevel(const Ref<EntityUpgradeDefinition>& level);

  Ref<EntityUpgrade> shown_;
};
