/*
 * Gathers the player's active squads and working arks into one list and shows each as a row.
 * DeploymentListView builds the Deployment objects anew whenever squads or bases change, and each
 * holds either a squad or an ark. DeploymentView fills its fields from whichever of the two is
 * set. The times of both kinds come from their task, found through TaskOf.
 */
#include "map/bases/Deployments.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/ArkStates.h"
#include "enums/Commanders.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/SquadStates.h"
#include "enums/Terrains.h"
#include "model/bases/ArkInfoDialogParameters.h"
#include "model/bases/BaseState.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "ui/pages/DialogSystem.h"
#include "views/bases/LocalisationUtils.h"
#include "views/tiles/TileSprites.h"

MEMBERS(DeploymentView, Name, Status, Icon, IsUnderWay, IsAttacking, IsReinforcing, IsReturning,
        StartTime, EndTime, View)
MEMBERS(DeploymentListView, Count)

namespace {

const Server::Task* TaskOf(const Deployment& one) {
  // One of the two must be set: without an ark, the squad is dereferenced.
  const OptionalRecord<Server::Task>& task = one.Ark ? one.Ark->Task : one.Squad->CurrentTask;
  return task ? &*task : nullptr;
}

}  // namespace

DateTime Deployment::EndTime() const {
  const Server::Task* task = TaskOf(*this);
  return task ? TimeUtils::FromUnixTime(task->endTime) : DateTime::Max;
}

int Deployment::CompareTo(const Deployment* other) const {
  const DateTime mine = EndTime(), theirs = other->EndTime();
  // An end at 10:05 against one at 10:20 gives -1. Two without a task both end at DateTime::Max
  // and give 0, and either of them ranks after one that has an earlier end.
  return mine == theirs ? 0 : mine < theirs ? -1 : 1;
}

void DeploymentView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  const Deployment& one = *Item();
  const Server::Task* task = TaskOf(one);
  StartTime = TimeUtils::FromUnixTime(task ? task->startTime : 0);
  EndTime = one.EndTime();
  if (one.Ark) {
    Name = one.Ark->GetName(false);
    Status = LocalisationUtils::LocaliseArkState(one.Ark->ArkState()).ToString();
    // ShowAll lists only arks that are working and have a task, so no further test is made here.
    IsUnderWay = true;
    IsAttacking = IsReinforcing = false;
    // A routed ark counts as returning too, though Status still tells the two states apart.
    IsReturning =
        one.Ark->arkState == ArkStates::Returning || one.Ark->arkState == ArkStates::Routed;
    Icon = TileSprites::GetSimpleTileIcon(Entities::Ark, one.Ark->UpgradeLevel, Terrains::None, 1);
    return;
  }
  Name = one.Squad->SquadOrCommanderName();
  Status = LocalisationUtils::LocaliseSquadState(one.Squad->State).ToString();
  IsUnderWay = one.Squad->IsOnItsWay();
  IsAttacking = one.Squad->State == SquadStates::Deploying;
  IsReinforcing = one.Squad->State == SquadStates::Reinforcing;
  IsReturning = one.Squad->State == SquadStates::Returning;
  const Ref<CommanderDefinition>& leader = GameDefinitions::Commanders[one.Squad->SquadCommander()];
  Icon.SetCRC(leader ? leader->Images[ImageTypes::Thumb] : 0, CRCUtils::DefaultSprite);
}

/// It may be there before the server says so.
void DeploymentView::OnUpdate() {
  // IsUnderWay holds what the last Refresh saw, while IsOnItsWay() is asked anew. Once they
  // differ, Refresh brings the flag into line, so the row is not rebuilt on every update. Arks are
  // passed over, as their flag is fixed at true.
  if (IsUnderWay && Item() && Item()->Squad && !Item()->Squad->IsOnItsWay()) Refresh();
}

void DeploymentView::View() {
  if (!Item()) return;
  const Deployment& one = *Item();
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = one.Ark ? one.Ark->LiveLocation() : one.Squad->LiveLocation()});
  // A squad's row ends here, so what goes on to the ark dialog has an ark.
  if (one.Squad) return Squad::ShowSquadOverview(one.Squad);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_ark_info, ArkInfoDialogParameters{one.Ark}});
}

void DeploymentListView::OnEnable() {
  DynamicListView::OnEnable();
  Listen(SquadState::_onUpdateSquadStates, &DeploymentListView::ShowAll);
  Listen(BaseState::_onUpdateBaseStates, &DeploymentListView::ShowAll);
  ShowAll();
}

void DeploymentListView::ShowAll() {
  std::vector<Ref<const Deployment>> all;
  // While there is no player the list is still set, but empty, and Count becomes 0.
  if (PlayerState::me) {
    for (const auto& [id, squad] : SquadState::Instance->Squads) {
      // Squads is filtered by owner as well, so active squads of other players don't get a row.
      const bool isAway = squad->IsActive() && PlayerState::IsMe(squad->PlayerId);
      if (isAway) all.push_back(New<const Deployment>(Deployment{.Squad = squad}));
    }
    for (const Ref<Base>& ark : BaseState::Instance->GetBases(
             [](const Base& base) { return base.IsWorking() && base.Task; })) {
      all.push_back(New<const Deployment>(Deployment{.Ark = ark}));
    }
  }
  Count = int(all.size());
  SetItems(all);
}
