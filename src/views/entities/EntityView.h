#pragma once

#include "definitions/EntityDefinitions.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "engine/objects/SceneEvent.h"
#include "model/entities/EntityState.h"
#include "ui/lists/DynamicListView.h"
#include "ui/lists/ManagedItemView.h"
#include "views/requirements/RequirementView.h"

enum class EntityClasses : std::int32_t;

/// A building, a research node or a skill: what it is, what its next level gives and asks for, and
/// how the player gets it. It follows its entity through the server's pushes.
///
/// The next level is the one after the present level also while that is being upgraded to. Of an
/// entity at its highest level, what removes it is shown.
class EntityView : public ManagedItemView<Ref<Entity>>, public RequirementOwner {
 public:
  /// The server has taken the entity away. A view of research goes on with what can begin anew.
  SceneEvent<> EntityDestroyed;

  /// What the player can afford, and how long things take, is looked at every second.
  bool refreshActive = true;

  Bindable<EntityCategories> Category;
  Bindable<Entities> Type;
  Bindable<EntityClasses> Class;
  Bindable<int> CurrentLevel, NextLevel, MaxLevel;
  Bindable<bool> MaxedOut;

  Bindable<bool> CurrentlyUpgrading;
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;
  Bindable<int> CurrentUpgradeLevel;
  Bindable<bool> CanInstantCompleteUpgrade, CanGetHelpForUpgrade;
  Bindable<EntityState::Upgrades> Upgrades;
  Bindable<bool> QueueFull;  // something of the entity's category is being upgraded

  Bindable<Entity::Levels> UpgradeDefinitions;
  Bindable<std::vector<EffectDefinition>> NextLevelEffects;
  Bindable<std::vector<Prerequisite>> NextLevelPrerequisites, NextLevelNonResourcePrerequisites;
  Bindable<bool> NextLevelPrerequisitesMet;                // but for costs, which can be bought
  Bindable<ResourceAmount> HighestResourceCostForUpgrade;  // without a type: there is no next level
  Bindable<std::vector<ResourceAmount>> NextLevelCosts;
  Bindable<TimeSpan> UpgradeDuration;
  Bindable<bool> CanAffordRegularUpgrade;
  // The same at once, for gold.
  Bindable<bool> InstantUpgradeAllowed;
  Bindable<ResourceAmount> SkipCost;

  Bindable<bool> IsClearing;  // an obstacle, of which nothing remains
  Bindable<bool> IsAllianceResearch;
  Bindable<int> CurrentDonations, TargetDonations;
  Bindable<float> DonationProgress;

  void RefreshImmediate() override;
  Ref<Entity> UpgradedEntity() const override { return Item(); }

  /// For the upgrade buttons. Where something else is being upgraded, the player is shown what, and
  /// may begin this one after it.
  void OnRequestResearch(bool instant);
  /// Without a look at the queue.
  void RequestEntityUpgrade(bool instant);
  void RequestEntityCancelUpgrade() { AskToCancelUpgrade(Item()); }

  /// Stops it if the player says so.
  static void AskToCancelUpgrade(const Ref<Entity>& entity);
  /// What having the next level at once is called where gold is spent.
  static std::string GetUpgradeName(const Entity& entity);
  /// Something that stands in the way, and is cleared rather than upgraded.
  static bool IsObstacle(const EntityDefinition& definition);
  /// An ark can't be upgraded on its way.
  static bool IsBaseReady(const Entity& entity);
  /// The part of a level's time that the bonuses leave.
  static float GetEntityResearchSpeedBonus(EntityCategories category);

 protected:
  void OnEnable() override;
  void OnDisable() override;

  virtual Entity::Levels GetUpgradeDefinitions() const;
  /// The first of the largest ones; of type Duration where a level costs nothing, and none without
  /// a level.
  virtual ResourceAmount GetHighestResourceCost(const Ref<EntityUpgradeDefinition>& level) const;
  /// True if the upgrade has to wait for another one, which a dialog shows now. That may call
  /// `upgrade` later.
  virtual bool ShowSpeedupMenuIfBlocked(bool instant, const Callback<void()>& upgrade);
  /// The same for any entity, whatever the view shows by now.
  static bool ShowSpeedupMenuIfBlocked(const Ref<Entity>& entity, bool instant,
                                       const Callback<void()>& upgrade);

 private:
  void OnEntitiesUpdated(const EntityState::List& entities);
  void OnEntitiesDestroyed(const EntityState::List& entities);
  void ShowBusy();
  void OnOrderChanged();

  void ShowNothing();
  void ShowKind(const Entity& entity);
  void ShowUpgrade(const Entity& entity);
  void ShowEffects(const Entity& entity, const Ref<EntityUpgradeDefinition>& next);
  void ShowNeeds(const Entity& entity, const Ref<EntityUpgradeDefinition>& next);
  void ShowDonations(const Entity& entity);

  Ref<Entity> shown_;
  TaskHandle refreshing_;
};
