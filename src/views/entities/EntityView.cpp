/*
 * Shows an entity and its next step in bindables, and carries the player's requests to upgrade or
 * cancel to EntityState. Pushed entities, changed orders and a timer lead to a refresh, in which
 * RefreshImmediate works everything out from Item() through the Show methods, some of which need
 * values that earlier ones have set. A regular upgrade first looks for a running one of the same
 * category and may leave its callback with a dialog, while an instant one goes through SpendGate.
 * Such callbacks hold the entity and not the view, and look up its newest state before they
 * request anything.
 */
#include "views/entities/EntityView.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/entities/EntityPageParameters.h"
#include "model/store/SpendGate.h"
#include "net/PlayerOrder.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(EntityView, EntityDestroyed, refreshActive, Category, Type, Class, CurrentLevel, NextLevel,
        MaxLevel, MaxedOut, CurrentlyUpgrading, CurrentUpgrade, CurrentUpgradeLevel,
        CanInstantCompleteUpgrade, CanGetHelpForUpgrade, Upgrades, QueueFull, UpgradeDefinitions,
        NextLevelEffects, NextLevelPrerequisites, NextLevelNonResourcePrerequisites,
        NextLevelPrerequisitesMet, HighestResourceCostForUpgrade, NextLevelCosts, UpgradeDuration,
        CanAffordRegularUpgrade, InstantUpgradeAllowed, SkipCost, IsClearing, IsAllianceResearch,
        CurrentDonations, TargetDonations, DonationProgress, OnRequestResearch,
        RequestEntityCancelUpgrade)
LIST(EntityListView, EntityView)

namespace {

/// The level of a linked entity whose effects come with the next level of this one.
Ref<EntityUpgradeDefinition> LinkedLevel(const Entity& entity) {
  const Ref<EntityDefinition> linked =
      GameDefinitions::Entities[entity.Definition()->secondaryType];
  if (!linked) return {};
  // Upgrades is indexed by level: with 4 entries, level 2 takes entry 3, and level 3 gets
  // Demolish(). The cast makes the size less 1 of an empty list -1 instead of a huge unsigned
  // number.
  const bool hasMore = entity.Level < int(linked->Upgrades.size()) - 1;
  return hasMore ? linked->Upgrades[entity.Level + 1] : linked->Demolish();
}

/// Some types have no levels. Skills get theirs from their monster, which may come later.
bool IsDefined(const Entity& entity) {
  using enum EntityCategories;
  const EntityCategories category = entity.Category();
  const bool needsMonster = category == MonsterSkill || category == MonsterSkillSlot;
  return entity.Definition() && !(needsMonster && entity.UpgradeDefinitions().empty());
}

std::string NameOf(const LabelMap& labels) {
  return StringTable::GetString(labels[LabelTypes::Name]);
}

/// To the level that the player was asked about, whatever his view shows by now.
void Upgrade(const Ref<Entity>& entity, bool instant) {
  // An upgrade may have ended while a dialog stood open. Asked at level 4 and answered at level 5,
  // this requests nothing, where it would otherwise ask for level 6.
  const Ref<Entity> now = EntityState::Instance->Newest(entity);
  if (now->Level == entity->Level) EntityState::Instance->RequestEntityUpgrade(now, instant);
}

}  // namespace

void EntityView::OnEnable() {
  ManagedItemView::OnEnable();
  // Brings the view up to the present state at once, without waiting for the next push.
  OnEntitiesUpdated(EntityState::Instance->Entities);
  Listen(EntityState::EntitiesUpdated, &EntityView::OnEntitiesUpdated);
  Listen(EntityState::EntitiesDestroyed, &EntityView::OnEntitiesDestroyed);
  Listen(PlayerOrder::Changed, &EntityView::OnOrderChanged);
  // What the player has grows, and time runs.
  if (refreshActive) refreshing_ = StartTask(Every(1, [this] { Refresh(); }));
}

void EntityView::ShowBusy() { NetworkBusy = Item() && EntityState::Instance->IsDirty(*Item()); }

/// What can be done next depends on it.
void EntityView::OnOrderChanged() {
  // Taken before ShowBusy writes over it. A change that leaves this entity as busy as before needs
  // no refresh.
  const bool wasBusy = NetworkBusy;
  ShowBusy();
  if (NetworkBusy != wasBusy) Refresh();
}

void EntityView::OnDisable() {
  refreshing_.Stop();
  ManagedItemView::OnDisable();
}

void EntityView::OnEntitiesUpdated(const EntityState::List& entities) {
  if (!Item()) return;
  // Compared with IsSameEntity and not by Ref, since a push may bring a new object for the same
  // entity. A new object becomes the item, while the same one is only refreshed.
  const auto same = std::ranges::find_if(
      entities, [this](const Ref<Entity>& one) { return one->IsSameEntity(*Item()); });
  if (same == entities.end()) return;
  *same == Item() ? Refresh() : SetItem(*same);
}

void EntityView::OnEntitiesDestroyed(const EntityState::List& entities) {
  // Holds its own Ref, because listeners of EntityDestroyed may change the item, and the entity is
  // still read after them.
  const Ref<Entity> entity = Item();
  if (!entity || std::ranges::none_of(entities, [&](const Ref<Entity>& one) {
        return one->IsSameEntity(*entity);
      })) {
    return;
  }
  EntityDestroyed();
  if (entity->Category() == EntityCategories::ResearchTree) SetItem(New<Entity>(entity->Type, 0));
}

void EntityView::RefreshImmediate() {
  const Ref<Entity> entity = Item();
  // Cleared only when another entity comes, so that no label or picture of the former one remains
  // where the new one has no entry.
  if (entity != shown_) {
    BindingUtils::ClearValues(Labels);
    BindingUtils::ClearValues(Images);
    shown_ = entity;
  }
  if (!entity || !IsDefined(*entity)) {
    ShowNothing();
  } else {
    ShowBusy();
    const Ref<EntityUpgradeDefinition> next = entity->NextStep();
    // ShowKind has to come first: ShowUpgrade reads MaxedOut from it, and ShowNeeds reads
    // Category.
    ShowKind(*entity);
    ShowUpgrade(*entity);
    ShowEffects(*entity, next);
    ShowNeeds(*entity, next);
    ShowDonations(*entity);
  }
  // Category has been set on either path by now. For an empty tile it is City, so the flag then
  // tells whether an upgrade of that category is running.
  QueueFull = bool(EntityState::Instance->CurrentUpgrade(Category));
}

void EntityView::ShowNothing() {
  Category = EntityCategories::City;
  Type = Entities::None;
  Labels[LabelTypes::Name] = StringTable::GetString(Strings::EMPTY_TILE);
  for (auto* level : {&CurrentLevel, &NextLevel, &MaxLevel, &CurrentUpgradeLevel}) *level = 0;
  for (auto* flag : {&NetworkBusy, &MaxedOut, &CurrentlyUpgrading, &CanInstantCompleteUpgrade,
                     &CanGetHelpForUpgrade, &NextLevelPrerequisitesMet, &CanAffordRegularUpgrade,
                     &InstantUpgradeAllowed, &IsClearing}) {
    *flag = false;
  }
  CurrentUpgrade = Ref<EntityUpgrade>();
  UpgradeDefinitions.SetListValue({});
  NextLevelEffects.SetListValue({});
  NextLevelPrerequisites.SetListValue({});
  NextLevelNonResourcePrerequisites.SetListValue({});
  HighestResourceCostForUpgrade = ResourceAmount();
  NextLevelCosts.SetListValue({});
  SkipCost = ResourceAmount::Gold(0);
  UpgradeDuration = TimeSpan();
}

void EntityView::ShowKind(const Entity& entity) {
  const EntityDefinition& definition = *entity.Definition();
  Category = definition.category;
  Type = entity.Type;
  Class = definition.class_;
  CurrentLevel = entity.Level;
  MaxLevel = std::max(entity.MaxLevel(), 0);
  NextLevel = std::max(entity.NextLevel(), 0);
  MaxedOut = entity.Level >= entity.MaxLevel();
  IsClearing = IsObstacle(definition);

  const Ref<EntityUpgradeDefinition> level = entity.CurrentLevelDefinition();
  PopulateLabels(definition.Labels);
  if (level) PopulateLabels(level->Labels);
  PopulateImages(definition.Images, level ? level->Images : ImageMap());
}

void EntityView::ShowUpgrade(const Entity& entity) {
  const Ref<EntityUpgrade> upgrade = entity.CurrentUpgrade();
  CurrentlyUpgrading = bool(upgrade);
  // Keeps its last value when no upgrade runs, so it has a meaning only while CurrentlyUpgrading
  // is true.
  if (upgrade) CurrentUpgradeLevel = upgrade->Level;
  CurrentUpgrade = upgrade;
  CanInstantCompleteUpgrade = upgrade && upgrade->CanInstantComplete();
  CanGetHelpForUpgrade = upgrade && upgrade->CanBeHelped();
  Upgrades.SetListValue(entity.Upgrades());
  // Gold buys no level while one is already on its way, at the highest level, or where the
  // definition forbids it.
  InstantUpgradeAllowed = !entity.Definition()->preventInstant && !upgrade && !MaxedOut;
}

void EntityView::ShowEffects(const Entity& entity, const Ref<EntityUpgradeDefinition>& next) {
  std::vector<EffectDefinition> effects;
  // Either may be null and is then left out. The entity's own effects come before those of the
  // linked one.
  for (const Ref<EntityUpgradeDefinition>& level : {next, LinkedLevel(entity)}) {
    if (level) effects.insert(effects.end(), level->Effects.begin(), level->Effects.end());
  }
  NextLevelEffects.SetListValue(std::move(effects));
}

void EntityView::ShowNeeds(const Entity& entity, const Ref<EntityUpgradeDefinition>& next) {
  UpgradeDefinitions.SetListValue(GetUpgradeDefinitions());
  // Takes the next level and not the next step, which at the highest level is the removal. The
  // amount then stays without a type.
  HighestResourceCostForUpgrade = GetHighestResourceCost(entity.NextLevelDefinition());
  std::vector<ResourceAmount> costs;
  if (next) {
    for (const auto& [type, cost] : next->GetResourceCosts()) costs.emplace_back(type, cost);
  }
  NextLevelCosts.SetListValue(std::move(costs));
  SkipCost = ResourceAmount::Gold(EntityState::MainSkipCost(next));
  const float seconds = next ? float(next->duration) : 0;
  // The bonus is a factor on the time: 3600 seconds with a factor of 0.75 become 2700.
  UpgradeDuration = TimeSpan::FromSeconds(seconds * GetEntityResearchSpeedBonus(Category));

  if (next) {
    NextLevelPrerequisites.SetListValue(next->Prerequisites);
    NextLevelNonResourcePrerequisites.SetListValue(next->NonResourcePrerequisites);
  }
  // The null check has to stand first, as there may be no next step. CanAffordRegularUpgrade
  // includes this result, so it stays false while other conditions are unmet, however much the
  // player has.
  const bool met = next && EntityState::PrerequisitesMet(next, true, false) && IsBaseReady(entity);
  NextLevelPrerequisitesMet = met;
  CanAffordRegularUpgrade = met && EntityState::CanAfford(next, false);
}

void EntityView::ShowDonations(const Entity& entity) {
  const Ref<EntityUpgradeDefinition> next = entity.NextLevelDefinition();
  IsAllianceResearch = entity.IsAllianceResearch();
  CurrentDonations = entity.ResearchPoints;
  TargetDonations = next ? next->researchPoints : 0;
  // The divisor is at least 1, since the target is 0 without a next level. 150 of 600 points give
  // 0.25, and 700 of 600 are held at 1.
  DonationProgress =
      std::clamp(float(entity.ResearchPoints) / float(std::max(*TargetDonations, 1)), 0.0f, 1.0f);
}

Entity::Levels EntityView::GetUpgradeDefinitions() const {
  return Item() ? Item()->UpgradeDefinitions() : Entity::Levels();
}

ResourceAmount EntityView::GetHighestResourceCost(const Ref<EntityUpgradeDefinition>& level) const {
  if (!level) return {};
  ResourceAmount highest(Resources::Duration, 0);
  for (const Prerequisite& needed : level->Prerequisites) {
    // The counts of other prerequisites are not amounts of a resource, so they must not take part
    // in the comparison.
    if (needed.prerequisiteType != PrerequisiteTypes::ResourceAmount) continue;
    // Only a larger count replaces the highest: of 200, 500 and 500, the first 500 is kept.
    if (needed.count > highest.Amount) highest = {needed.resource, needed.count};
  }
  return highest;
}

bool EntityView::IsObstacle(const EntityDefinition& definition) {
  using enum EntityPlacementTypes;
  const bool becomesOther = definition.secondaryType != Entities::None;
  // With a secondary type, an Obstruction is an obstacle and an Attackable is not; without one it
  // is the other way round.
  return becomesOther ? definition.placement == Obstruction : definition.placement == Attackable;
}

bool EntityView::IsBaseReady(const Entity& entity) {
  // Only an entity with a real ID is looked up. Where no base is found, nothing holds the upgrade
  // back.
  const Ref<::Base> base =
      entity.HasRealID() ? BaseState::Instance->GetBaseFromEntity(entity.ID) : nullptr;
  return !base || base->ValidToUpgrade();
}

float EntityView::GetEntityResearchSpeedBonus(EntityCategories category) {
  // The setting is a percentage: 25 gives 1 - 25 / 100 = 0.75. Without the float, the division of
  // whole numbers would give 0.
  const auto without = [](GlobalSettings percent) {
    return 1 - float(GameDefinitions::GlobalSettingAsInt(percent)) / 100;
  };
  switch (category) {
    case EntityCategories::MonsterSkill:
    case EntityCategories::MonsterSkillSlot:
      return without(GlobalSettings::SkillResearchSpeedBonus);
    case EntityCategories::ResearchTree:
      return without(GlobalSettings::ResearchSpeedBonus);
    case EntityCategories::City:
      return without(GlobalSettings::EntityBuildSpeedBonus);
    default:
      // Other categories, such as AllianceResearch, take their full time.
      return 1;
  }
}

std::string EntityView::GetUpgradeName(const Entity& entity) {
  using enum EntityCategories;
  const std::string name = NameOf(entity.Definition()->Labels);
  const auto text = [](Strings id) { return StringTable::GetString(id); };
  switch (entity.Category()) {
    case ResearchTree:
    case AllianceResearch:
      return Format(text(Strings::INSTANT_RESEARCH_PURCHASE_CONFIRM), name);
    case City:
      // Names the level to be bought and not the present one: at level 4 the text gets 5.
      return Format(text(Strings::BUILDING_INSTANT_UPGRADE_PURCHASE_CONFIRM), name,
                    entity.Level + 1);
    case MonsterSkill: {
      const Ref<Monster> owner = CardInventoryState::Instance->GetMonsterBySkillId(
          entity.ID, CardInventoryState::Group::Real);
      // The longer text needs the monster's name too, so without an owner the skill's name has to
      // do.
      if (!owner) return name;
      return Format(text(Strings::SKILL_INSTANT_RESEARCH_PURCHASE_CONFIRM), NameOf(owner->Labels),
                    name, entity.Level + 1);
    }
    default:
      return name;
  }
}

void EntityView::OnRequestResearch(bool instant) {
  if (!Item()) return;
  // Holds the entity itself, since it may be called when the view shows another one. Upgrade then
  // checks that the level is still the same.
  const Callback<void()> upgrade{kNoOwner, [entity = Item()] { Upgrade(entity, false); }};
  if (!ShowSpeedupMenuIfBlocked(instant, upgrade)) RequestEntityUpgrade(instant);
}

void EntityView::RequestEntityUpgrade(bool instant) {
  const Ref<Entity> entity = Item();
  if (!entity) return;
  if (!instant) return Upgrade(entity, false);
  // SkipCost is the price as of the last refresh. The request is made in the callback, so callers
  // can't count on it having been sent when this method returns.
  SpendGate::CanAffordOrPromptForGold({SkipCost}, GetUpgradeName(*entity),
                                      {kNoOwner, [=] {
                                         Upgrade(entity, true);
                                         DialogSystem::CloseAllPages();
                                       }});
}

bool EntityView::ShowSpeedupMenuIfBlocked(bool instant, const Callback<void()>& upgrade) {
  // Item() must not be null here, as the static form reads its category at once. OnRequestResearch
  // checks that before it calls.
  return ShowSpeedupMenuIfBlocked(Item(), instant, upgrade);
}

bool EntityView::ShowSpeedupMenuIfBlocked(const Ref<Entity>& entity, bool instant,
                                          const Callback<void()>& upgrade) {
  const EntityCategories category = entity->Category();
  const Ref<EntityUpgrade> first = EntityState::Instance->CurrentUpgrade(category);
  // A single running upgrade of the category blocks a regular one, but an instant one doesn't wait
  // for it.
  if (instant || !first) return false;
  // An entity that is itself being upgraded gets its own speedup dialog, and the callback is
  // dropped. Otherwise the callback goes along to the dialog about the other upgrade.
  if (entity->IsSameEntity(*first->Parent())) {
    DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_speedup, EntitySpeedupParameters{entity}});
  } else {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_speedup_request, SpeedupRequestParameters{upgrade, category}});
  }
  return true;
}

void EntityView::AskToCancelUpgrade(const Ref<Entity>& entity) {
  if (!entity) return;
  using enum EntityCategories;
  const EntityCategories category = entity->Category();
  const bool isResearch = category == MonsterSkill || category == ResearchTree;
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = isResearch ? Strings::MENU_CONFIRM_CANCEL_RESEARCH
                                                          : Strings::MENU_CONFIRM_CANCEL_UPGRADE,
                                   .okAction = {kNoOwner,
                                                [=] {
                                                  // Looked up only when the player agrees, since a
                                                  // push may have replaced the entity while the
                                                  // question stood open.
                                                  EntityState& state = *EntityState::Instance;
                                                  state.RequestEntityCancelUpgrade(
                                                      state.Newest(entity));
                                                }},
                                   .okText = Strings::BUTTON_STOP,
                                   .cancelText = Strings::BUTTON_GO_ON});
}
