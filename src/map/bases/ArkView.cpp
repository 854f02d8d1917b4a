/*
 * Copies the state of an ark into bindable fields and carries out what the buttons ask for.
 * Refresh takes over everything, while OnUpdate repeats only ShowJourney, for the values that can
 * change without news of the base. A quick return costs something, so it passes through SpendGate
 * before the request goes out.
 */
#include "map/bases/ArkView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/ArkSizes.h"
#include "enums/ArkStates.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/BaseState.h"
#include "model/map/MapFacts.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/store/SpendGate.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(ArkView, Speed, Size, IsTravelling, CanCancel, CanReturnAtOnce, Task,
        CompiledQuickReturnCost, RedeployTime, IsResting, CancelDeployment, QuickReturn,
        ViewArkUnits, GotoStart, GotoDestination)

void ArkView::Refresh() {
  BaseView::Refresh();
  if (!Item()) return;
  // A base that is no ark is dropped from the view before any of its values reach the fields
  // below.
  if (!Item()->IsArk()) return SetItem({});
  const Base& ark = *Item();
  const Ref<ArkLevelDefinition>& level = GameDefinitions::ArkLevelDefinitions[ark.UpgradeLevel];
  Speed = ark.GetArkSpeed();
  // An upgrade level without a definition counts as small.
  Size = level ? level->size : ArkSizes::Small;
  Task = ark.Task ? *ark.Task : Server::Task();
  IsTravelling = ark.Task && ark.IsWorking();
  CanCancel = ark.CanCancel();
  CanReturnAtOnce = ark.Task && ark.arkState == ArkStates::Returning;
  RedeployTime = ark.RedeployTime();
  ShowJourney();
}

void ArkView::OnUpdate() {
  if (Item()) ShowJourney();
}

void ArkView::ShowJourney() {
  const Base& ark = *Item();
  CompiledQuickReturnCost = ark.QuickReturnCost();
  CanDeploy = ark.CanDeploy();
  // RedeployTime stays as Refresh stored it, and only the clock moves on. With a redeploy time of
  // 12:00:00 the flag is true at 11:59:59 and false from 12:00:00 on.
  IsResting = RedeployTime > ServerTime::CurrentTime();
}

void ArkView::CancelDeployment() {
  if (Item()) ArkMapState::Instance->RequestCancelDeployment(*Item());
}

void ArkView::QuickReturn() {
  if (Item() && CanReturnAtOnce) ReturnAtOnce(*Item());
}

void ArkView::ReturnAtOnce(const Base& ark) {
  if (ark.NetworkBusy) return;
  // Meanwhile the view may show another one.
  const auto request = [id = ark.ServerId] {
    // The request keeps only the id and looks the ark up when it runs; if the ark is gone by then,
    // nothing is sent.
    const Ref<Base> returning = BaseState::Instance->GetBase(id);
    if (returning) ArkMapState::Instance->RequestArkQuickReturn(*returning);
  };
  // The price is asked of the ark at this moment, not taken from CompiledQuickReturnCost, which a
  // static method has no view to read from.
  SpendGate::CanAffordOrPromptForGold({ark.QuickReturnCost()},
                                      StringTable::GetString(Strings::MENU_RETURN_ARK),
                                      {kNoOwner, request});
}

void ArkView::ViewArkUnits() {
  if (!Item()) return;
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_card_inventory_page,
                          SquadConstructionPageParameters{.DefaultBaseId = Item()->EntityId}});
}

void ArkView::GotoStart() {
  if (!Item()) return;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->StartLocation(), .SelectTile = true});
}

void ArkView::GotoDestination() {
  if (!Item()) return;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->EndLocation(), .SelectTile = true});
}
