/*
 * Fills the bindable fields that menus and dialogs read about one building, and carries out the
 * buttons pressed there. RefreshImmediate derives the fields from the item in a fixed order, since
 * later steps read fields set by earlier ones. The buttons check the item, may ask for
 * confirmation, and pass through BeginWhenFree to BuildingOrders, which pays and sends the
 * request. Unlocking takes the same orders but skips BeginWhenFree, and runs by itself only when
 * it is free.
 */
#include "city/buildings/BuildingView.h"

#include <algorithm>

#include "city/buildings/BuildingOrders.h"
#include "city/buildings/BuildingPageParameters.h"
#include "city/ground/CityMapView.h"
#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/EntityPlacementTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/Tasks.h"
#include "model/arena/CityRewardDialogParameters.h"
#include "model/entities/EntityPageParameters.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"

MEMBERS(BuildingView, CurrentCount, MaxCount, HasUpgrades, NewBuild, Locked, Open, IsMonsterNest,
        CanUpgrade, CanUnlock, CanClear, CanDemolish, Obstruction, ObstructedPlotCount, HasReward,
        Attackable, CanDelete, DemolishPrerequisitesMet, DemolishDuration, DemolishPrerequisites,
        DemolishInProgress, CanOversight, IsOversightUnLocked, IsOversightActive,
        IsOversightCooldown, OversightStartTime, OversightEndTime, OversightCooldownEndTime,
        ArkDocked, CanDeployArk, IsArkRepairing, ArkCompleteRepairEndTime, IsCrafting,
        OnBuildingCreatePressed, OnBuildingUpgradePressed, OnBuildingInstantCompletePressed,
        OnBuildingDestroyPressed, RequestHelp, Unlock, ShowDetails, ShowRequirements, ShowSpeedups,
        ShowReward, ShowUpgradeBreakdown, OpenOversightDetails, ShowAttack)
MEMBERS(BuildingViewManager)

namespace {

using Placement = EntityPlacementTypes;

bool LeavesSomething(const EntityDefinition& kind) { return kind.secondaryType != Entities::None; }

/// It has to go before anything can be built there, so there is nothing to regret.
bool IsInTheWay(const EntityDefinition& kind) {
  // Attackable things count here as well as obstructions, so neither can be upgraded or demolished
  // like a building; they are removed without a question.
  return kind.placement == Placement::Obstruction || kind.placement == Placement::Attackable;
}

int CoveredSlots(Entities type) {
  const Ref<EntityPreExistingDefinition> places = GameDefinitions::EntityPreExisting[type];
  // One location is the building's own slot: four locations give 3 more, one gives 0. The cast to
  // int comes before the subtraction, because an empty list would otherwise wrap around to a huge
  // number instead of reaching -1 and then 0.
  return places ? std::max(int(places->cityLocation.size()) - 1, 0) : 0;
}

/// Whether the player could still store so much of it without the building.
bool CanLoseStorage(const Entity& building, Resources type, int amount) {
  // Adds up what each level from 1 to the present one contributes, as the effects are increments.
  // With a maximum of 500 and 200 of it from this building, 300 may be held but 301 may not. A
  // building that stores less than 1, or a resource with a negative maximum or no definition,
  // never stands in the way.
  float storage = 0;
  for (const Ref<EntityUpgradeDefinition>& level : building.UpgradeDefinitions()) {
    if (level->level < 1 || level->level > building.Level) continue;
    for (const EffectDefinition& effect : level->Effects) {
      const bool counts =
          effect.type == EffectTypes::MaxResourceAmount && effect.resourceType == type;
      if (counts) storage += effect.delta;
    }
  }
  const Ref<ResourceDefinition> resource = GameDefinitions::Resources[type];
  const bool isLimited = resource && resource->MaxAmount() >= 0;
  return storage < 1 || !isLimited || float(resource->MaxAmount()) - storage >= float(amount);
}

void Show(GuiPageIdentifier page, GuiPageParameters parameters) {
  DialogSystem::ShowPage({page, std::move(parameters)});
}

/// The city goes on behind it, with a preview of what is chosen.
void ShowOverCity(GuiPageIdentifier page, GuiPageParameters parameters) {
  DialogSystem::ShowPage({page, std::move(parameters)}, {.applyBackgroundProcess = false});
}

}  // namespace

ViewQueue* BuildingView::Manager() const { return BuildingViewManager::Instance.get(); }

void BuildingView::RefreshImmediate() {
  EntityView::RefreshImmediate();
  const Ref<Entity> building = Item() && Item()->Definition() ? Item() : nullptr;
  // These come before the early return, so that they also run with null when the item or its
  // definition is gone.
  ShowOversight(building.get());
  ShowArk(building.get());
  IsCrafting = building && building->Type == Entities::MysticShrine && PlayerState::me &&
               PlayerState::me->IsCrafting;
  if (!building) return ShowNoBuilding();
  ShowPlace(*building);
  // ShowPlace and ShowObstacle must come before ShowNextDeed, which reads the Locked and
  // Obstruction that they set.
  ShowObstacle(*building->Definition());
  ShowNextDeed(*building);
  ShowDemolition(*building);
}

void BuildingView::ShowNoBuilding() {
  // Every field that the later steps would set is reset here, so nothing of the previous building
  // remains. A new field set in those steps needs its reset here too.
  for (auto* count : {&CurrentCount, &MaxCount, &ObstructedPlotCount}) *count = 0;
  for (auto* flag : {&HasUpgrades, &NewBuild, &Locked, &IsMonsterNest, &CanUpgrade, &CanUnlock,
                     &CanClear, &CanDemolish, &HasReward, &Obstruction, &Attackable, &CanDelete,
                     &DemolishPrerequisitesMet, &DemolishInProgress}) {
    *flag = false;
  }
  // The one flag that rests at true: having no building doesn't count as being closed.
  Open = true;
  DemolishDuration = TimeSpan();
  DemolishPrerequisites = std::vector<Prerequisite>();
}

void BuildingView::ShowPlace(const Entity& building) {
  const EntityDefinition& kind = *building.Definition();
  MaxCount = kind.maxInstances;
  const Handle<CityMapView>& city = CityMapView::Instance;
  // Stays 0 while there is no city view to count in.
  CurrentCount = city ? int(city->GetInstances(building.Type).size()) : 0;
  HasUpgrades = kind.Upgrades.size() > 2;
  // Level 0 alone isn't enough: once the first construction runs, the building is no longer just
  // planned.
  NewBuild = building.Level == 0 && !building.HasUpgrades();
  Locked = building.IsLocked();
  Open = !building.Closed;
  IsMonsterNest = kind.IsMonsterNest();
}

void BuildingView::ShowObstacle(const EntityDefinition& kind) {
  Obstruction = kind.placement == Placement::Obstruction;
  ObstructedPlotCount = CoveredSlots(kind.type);
  HasReward = IsInTheWay(kind) && !kind.Loot.empty();
  Attackable = kind.placement == Placement::Attackable;
}

void BuildingView::ShowNextDeed(const Entity& building) {
  const EntityDefinition& kind = *building.Definition();
  // A planned building, one with an upgrade or removal under way, or one waiting for the network
  // offers none of the four deeds.
  const bool rests = !building.IsFake && !building.HasUpgrades() && !NetworkBusy;
  const bool isOpen = rests && !Locked && !IsInTheWay(kind);
  CanClear = rests && Obstruction;
  // Obstruction decides between clearing and unlocking, so the two are never offered together. A
  // locked attackable thing can be unlocked, but isOpen keeps it from being upgraded or
  // demolished.
  CanUnlock = rests && Locked && !Obstruction;
  CanUpgrade = isOpen && !MaxedOut;
  CanDemolish = isOpen && kind.canDelete && building.DemolishDefinition();
}

void BuildingView::ShowDemolition(const Entity& building) {
  const Ref<EntityUpgradeDefinition> removal = building.DemolishDefinition();
  // Wider than CanDemolish: it stays true while the building is locked, busy or being upgraded, as
  // it only says that this kind can be deleted and that the building isn't merely planned.
  CanDelete = building.Definition()->canDelete && !building.IsFake;
  DemolishDuration = TimeSpan::FromSeconds(removal ? removal->duration : 0);
  DemolishPrerequisites.SetListValue(removal ? removal->Prerequisites
                                             : std::vector<Prerequisite>());
  DemolishPrerequisitesMet = removal && EntityState::PrerequisitesMet(removal, false, false);
  const Ref<EntityUpgrade> upgrade = building.CurrentUpgrade();
  // A removal is kept as an upgrade whose target is level 0; an upgrade from 5 to 6 has target 6
  // and doesn't count.
  DemolishInProgress = upgrade && upgrade->Level == 0;
}

// What the player does.

/// Where something else is being built, that comes first.
void BuildingView::BeginWhenFree(const Ref<Entity>& building, bool instant, Order order) {
  const auto begin = [=] { order(building, instant); };
  // When the speedup menu is shown, it is given begin to go on with; otherwise the order starts
  // right here. Calling begin in both cases would order twice.
  if (!ShowSpeedupMenuIfBlocked(building, instant, {kNoOwner, begin})) begin();
}

void BuildingView::OnBuildingCreatePressed(bool instant) {
  const Ref<Entity> planned = Item();
  if (!planned) return;
  // The item may have become a real building since the menu opened, and then the press means an
  // upgrade.
  if (!planned->IsFake) return OnBuildingUpgradePressed(instant);
  BeginWhenFree(planned, instant, &BuildingOrders::Build);
}

void BuildingView::OnBuildingUpgradePressed(bool instant) {
  const Ref<Entity> building = Item();
  if (!building) return;
  const auto begin = [=] { BeginWhenFree(building, instant, &BuildingOrders::Upgrade); };
  // From that level on it is harder to move the city.
  const int threshold =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::CastleLevelForAdvanceThreshold);
  // Only the step onto the threshold warns: with a setting of 10, a castle whose next level is 10
  // gets the dialog, while one going to 9 or 11 starts at once.
  if (building->Type != Entities::Castle || building->NextLevel() != threshold) return begin();
  const OptionallyLocalisedString level = std::to_string(threshold);
  Show(GuiPageIdentifier::s_dialog_teleport_warning,
       ConfirmationDialogParameters{.headingText = {Strings::TELEPORT_CASTLE_LEVEL, {level}},
                                    .infoText = {Strings::TELEPORT_THRESHOLD_TEXT, {level}},
                                    .okAction = {kNoOwner, begin},
                                    .okText = Strings::BUTTON_GO_ON,
                                    .cancelText = Strings::BUTTON_LATER});
}

void BuildingView::OnBuildingInstantCompletePressed() {
  const Ref<EntityUpgrade> upgrade = Item() ? Item()->CurrentUpgrade() : nullptr;
  if (upgrade) EntityState::Instance->RequestEntitySpeedup(upgrade, Resources::InstantComplete, 1);
  // Pages close even if there was no upgrade left to complete.
  DialogSystem::CloseAllPages();
}

void BuildingView::OnBuildingDestroyPressed(bool instant) {
  const Ref<Entity> building = Item();
  if (!building) return;
  const auto begin = [=] { BeginWhenFree(building, instant, &BuildingOrders::Remove); };
  // Obstacles skip both the storage and captives check and the question.
  if (IsInTheWay(*building->Definition())) return begin();
  if (!CheckCanDestroyBuilding()) return;
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = Strings::MENU_DEMOLISH_BUILDING_DETAIL,
                                   .okAction = {kNoOwner, begin},
                                   .okText = Strings::BUTTON_DEMOLISH,
                                   .cancelText = Strings::BUTTON_KEEP});
}

// Needs an item, which OnBuildingDestroyPressed has made sure of before it calls this.
bool BuildingView::CheckCanDestroyBuilding() const {
  const Player& me = *PlayerState::me;
  const int commanders = me.GetResourceCurrentAmount(Resources::CommanderPoints);
  const bool holdsCaptives = Type == Entities::MagicPrison && !me.HeroInfo->Captives.empty();
  Strings reason{};
  // Only one reason is shown. If the commander points wouldn't fit and captives are held as well,
  // the points are named.
  if (!CanLoseStorage(*Item(), Resources::CommanderPoints, commanders)) {
    reason = Strings::BUILDING_CANNOT_DEMOLISH_DUE_TO_CMDRPOINTS;
  } else if (holdsCaptives) {
    reason = Strings::BUILDING_CANNOT_DEMOLISH_DUE_TO_CAPTIVES;
  } else {
    return true;
  }
  GeneralInfoDialog::ShowAtOnce({Strings::BUILDING_DEMOLISH, reason});
  return false;
}

void BuildingView::RequestHelp() {
  if (Item()) EntityState::Instance->RequestEntityHelp(Item());
}

// None also stands for a building that isn't locked, has no next step or lacks prerequisites.
// Below its highest level the next level opens it; at the highest level only removal is left,
// which frees the plot.
BuildingView::UnlockType BuildingView::GetUnlockType(const Entity& building) {
  const Ref<EntityUpgradeDefinition> step = building.NextStep();
  if (!building.IsLocked() || !step || !EntityState::PrerequisitesMet(step, true, false)) {
    return UnlockType::None;
  }
  if (building.Level < building.MaxLevel()) return UnlockType::Building;
  const EntityDefinition& kind = *building.Definition();
  // What can be attacked and leaves another type behind isn't opened by clearing it, so it gives
  // None.
  const bool mustBeBeaten = kind.placement == Placement::Attackable && LeavesSomething(kind);
  return mustBeBeaten ? UnlockType::None : UnlockType::Plot;
}

BuildingView::UnlockType BuildingView::AutoUnlock() {
  const Ref<Entity> building = Item();
  // The null check comes first and makes isFree false, which also keeps the next line from
  // dereferencing a missing building.
  const bool isFree = building && EntityState::MainSkipCost(building->NextStep()) == 0;
  const UnlockType way = isFree ? GetUnlockType(*building) : UnlockType::None;
  if (way != UnlockType::None) {
    const auto open = way == UnlockType::Plot ? &BuildingOrders::Remove : &BuildingOrders::Upgrade;
    // The order closes all pages when it runs. Waiting a frame lets the caller receive the answer
    // and finish first. The building is captured, so a change of the view's item in between
    // doesn't redirect the order.
    CoroutineUtils::OnNextFrame({kNoOwner, [=] { open(building, true); }});
  }
  return way;
}

BuildingView::UnlockType BuildingView::Unlock() {
  const UnlockType way = AutoUnlock();
  // Also reached when the prerequisites are met but the step would cost gold, since AutoUnlock
  // acts only at a cost of 0.
  if (way == UnlockType::None) ShowRequirements();
  return way;
}

// Dialogs.

void BuildingView::ShowDetails() {
  Show(GuiPageIdentifier::s_dialog_city_building_info, BuildingParameters{Item()});
}
void BuildingView::ShowRequirements() {
  ShowOverCity(GuiPageIdentifier::s_dialog_city_build_req, BuildingParameters{Item()});
}
void BuildingView::ShowSpeedups() {
  Show(GuiPageIdentifier::s_dialog_speedup, EntitySpeedupParameters{Item()});
}
void BuildingView::ShowReward() {
  // The slot is read from the item here, so one is required; the dialogs that take only the
  // building get Item() as it is, even null.
  if (!Item()) return;
  Show(GuiPageIdentifier::s_dialog_city_reward,
       CityRewardDialogParameters{.Entity = Item(), .Tile = Item()->Location});
}
void BuildingView::ShowUpgradeBreakdown() {
  Show(GuiPageIdentifier::s_dialog_building_upgrade_breakdown, EntityBreakdownParameters{Item()});
}
void BuildingView::OpenOversightDetails() {
  Show(GuiPageIdentifier::s_dialog_oversight_details, BuildingParameters{Item()});
}
void BuildingView::ShowAttack() {
  if (!Item()) return;
  // Put in the queue instead of shown directly like the other dialogs. The target is passed as a
  // slot of the city, not as an entity.
  DialogSystem::EnqueuePage({GuiPageIdentifier::s_dialog_squad_selection,
                             SquadSelectDialogParameters{.TaskType = Tasks::BattleMonsterNest,
                                                         .CityTile = Item()->Location}});
}
