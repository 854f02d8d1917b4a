/*
 * Gathers squads, movements and ark deployments from the states, and brings the views and the
 * sorted lists of manoeuvres into line with them. Events only set isOutdated_; OnLateUpdate then
 * runs one Gather, however many came, and so it does when the next arrival is due. Gather marks
 * what is wanted, removes the rest, updates arks and their lines, and tells the tiles whose
 * entries differ from the former lists. Missing squad views are left to ShowNew, which goes on in
 * later frames until isComplete_ is set.
 */
#include "map/marches/Marches.h"

#include <algorithm>
#include <iterator>

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "core/scenes/ObjectUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/ArkStates.h"
#include "enums/Entities.h"
#include "enums/SquadStates.h"
#include "enums/Tasks.h"
#include "enums/TileStates.h"
#include "map/land/MapView.h"
#include "map/marches/ArkMovementView.h"
#include "map/marches/DeploymentLine.h"
#include "map/marches/MobileSquadView.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/BaseState.h"
#include "model/bases/SquadMovementState.h"
#include "model/map/MapData.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "net/ServerTime.h"

MEMBERS(Marches, squadMovementPrefab, mobileSquadIcon, arkPrefab, deploymentLine,
        virtualObjectiveMarchColour)

using VectorExtensions::ToVector;

namespace {

std::int32_t KeyOf(Vector2 place) { return IntVector2::FromVector2(place).GetHashCode(); }

bool IsAllied(const SquadMovement& movement) {
  const Ref<Player>& me = PlayerState::me;
  // Two players without an alliance both have an empty id, which must not make them allies.
  return me && !me->AllianceId.empty() && me->AllianceId == movement.AllianceId;
}

/// When an ark arrives that is still being prepared.
TimeSpan TravelTime(const ArkDeploymentInfo& deployment) {
  const Ref<Base> ark = BaseState::Instance->GetBase(deployment.ArkId);
  const float tilesAnHour = ark && ark->IsArk() ? ark->GetArkSpeed() : 0;
  // Zero when the ark is no longer being prepared or has no usable speed, which also keeps the
  // division sound. A way of 30 cells at 10 an hour gives 3 hours.
  if (deployment.State != ArkStates::Preparing || tilesAnHour <= 0) return {};
  const float way = (deployment.EndLocation - deployment.StartLocation).Length();
  return TimeSpan::FromHours(way / tilesAnHour);
}

/// Squads are only out there while they have something to do.
bool IsOnItsWay(const Squad& squad) {
  const OptionalRecord<Server::Task>& task = squad.CurrentTask;
  // GatherSquad reads the task and both its locations without asking again, so they are all
  // checked here.
  if (!task || task->taskId.empty() || !task->startLocation || !task->endLocation) return false;
  return squad.IsOnItsWay();
}

/// What a squad defends; its Destination may be a place that the player only thinks of.
Vector2 PostOf(const Squad& squad) {
  const OptionalRecord<Server::Task>& task = squad.CurrentTask;
  return task && task->endLocation ? ToVector(*task->endLocation) : squad.MapLocation;
}

Manoeuvre::Kind KindOf(Tasks task, bool isFriendly) {
  if (task == Tasks::Reinforce) return Manoeuvre::Kind::Reinforcement;
  return isFriendly ? Manoeuvre::Kind::Attack : Manoeuvre::Kind::EnemyAttack;
}

/// What only one of the two lists has; both are in order.
template <class T>
std::vector<T> Difference(const std::vector<T>& a, const std::vector<T>& b) {
  std::vector<T> difference;
  // From {3, 5} and {3, 8} come 5 and 8. A manoeuvre whose end has moved counts as two different
  // ones, the former and the new.
  std::ranges::set_symmetric_difference(a, b, std::back_inserter(difference));
  return difference;
}

}  // namespace

void Marches::OnCreate() {
  MonoSingleton::OnCreate();
  SessionEvents::_onShutdown += {this, [this] { isOutdated_ = true; }};
}

void Marches::OnEnable() {
  const auto note = [this](const auto&...) { isOutdated_ = true; };
  Listen(SquadState::_onUpdateSquadStates, note);
  Listen(SquadMovementState::OnSquadMovementsUpdated, note);
  Listen(SquadMovementState::OnIncomingAttacksUpdated, note);
  Listen(ArkMapState::MovementStateChanged, note);
  Listen(ArkMapState::DeploymentStateChanged, note);
  Listen(MapData::onTilesChanged, note);  // a road's colour tells what stands at its end
  // What happened before enabling may have raised no event here, so everything is compared once.
  isOutdated_ = true;
}

void Marches::OnLateUpdate() {
  // Passing time raises no event, so an arrival has to be noticed here. Without manoeuvres,
  // nextArrival_ means nothing.
  const bool hasArrived = !manoeuvres_.empty() && ServerTime::CurrentTime() >= nextArrival_;
  // The exchange stands first so that the flag is cleared even when an arrival alone would have
  // been reason enough.
  if (std::exchange(isOutdated_, false) || hasArrived) Gather();
  if (!isComplete_) ShowNew();
}

void Marches::Gather() {
  // The last lists are kept for TellTiles to compare with; what was former before is cleared and
  // filled anew.
  std::swap(manoeuvres_, formerManoeuvres_);
  std::swap(reinforced_, formerlyReinforced_);
  manoeuvres_.clear();
  reinforced_.clear();
  wanted_.clear();
  nextArrival_ = DateTime::Max;
  // During a bookmark preview nothing is gathered, so the empty lists below clear the map of all
  // marches.
  if (!MapView::Instance->BookmarkPreview()) {
    for (const auto& [id, squad] : SquadState::Instance->Squads) GatherSquad(squad);
    for (const auto& [id, movement] : SquadMovementState::Instance->SquadMovements) {
      GatherMovement(*movement);
    }
    for (const auto& [id, deployment] : ArkMapState::Instance->Deployments) {
      GatherDeployment(*deployment);
    }
  }
  // Both lists must be in order before TellTiles compares them and before HeadingFor or
  // IsReinforced searches them.
  std::ranges::sort(manoeuvres_);
  std::ranges::sort(reinforced_);
  RemoveOthers();
  ShowArks();
  ShowArkLines();
  TellTiles();
}

void Marches::GatherSquad(const Ref<Squad>& squad) {
  const SquadMovementState& movements = *SquadMovementState::Instance;
  const Ref<IncomingAttack>* attack = movements.IncomingAttacks.Find(squad->SquadId);
  // An enemy squad appears only once its attack is revealed. Until then GatherMovement shows the
  // bare movement under the same id, so the two must test the same thing.
  if (squad->IsEnemySquad && !(attack && (*attack)->Revealed)) return;
  if (!IsOnItsWay(*squad)) {
    if (squad->State == SquadStates::Reinforcing) reinforced_.push_back(KeyOf(PostOf(*squad)));
    return;
  }
  const Server::Task& task = *squad->CurrentTask;
  const Vector2 to = ToVector(*task.endLocation);
  const DateTime end = TimeUtils::FromUnixTime(task.endTime);
  Add(squad->SquadId,
      {.StartLocation = ToVector(*task.startLocation),
       .EndLocation = to,
       .StartTime = TimeUtils::FromUnixTime(task.startTime),
       .EndTime = end,
       .Colour = ColourOf(to, squad->IsEnemySquad ? TileStates::Enemy : TileStates::Mine)},
      squad);
  // A squad that returns is drawn like the others, but no tile expects it.
  if (task.type == Tasks::Return) return;
  Expect({KeyOf(to), end, KindOf(task.type, !squad->IsEnemySquad)});
}

/// An attack that is revealed is shown by its squad.
void Marches::GatherMovement(const SquadMovement& movement) {
  const SquadMovementState& movements = *SquadMovementState::Instance;
  const Ref<IncomingAttack>* attack = movements.IncomingAttacks.Find(movement.ID);
  if (attack && (*attack)->Revealed) return;
  const bool isFriendly = IsAllied(movement);
  const TileStates side = isFriendly ? TileStates::AlliedPlayerMatch : TileStates::Enemy;
  Add(movement.ID, {.StartLocation = movement.StartLocation,
                    .EndLocation = movement.EndLocation,
                    .StartTime = movement.StartTime,
                    .EndTime = movement.EndTime,
                    .Colour = ColourOf(movement.EndLocation, side)});
  if (movement.TaskType == Tasks::Return) return;
  Expect({KeyOf(movement.EndLocation), movement.EndTime, KindOf(movement.TaskType, isFriendly)});
}

void Marches::GatherDeployment(const ArkDeploymentInfo& deployment) {
  // Deployments whose ark is not among the bases are left out of the manoeuvres; ShowArkLines
  // still hints at their ways.
  if (!BaseState::Instance->GetBase(deployment.ArkId)) return;
  const bool isPreparing = deployment.State == ArkStates::Preparing;
  // While the ark is prepared, EndDateTime is followed by the whole journey: an end at 12:00 and 3
  // hours of travel give 15:00. Otherwise TravelTime adds nothing.
  Expect({KeyOf(deployment.EndLocation), deployment.EndDateTime() + TravelTime(deployment),
          isPreparing ? Manoeuvre::Kind::ArkPreparation : Manoeuvre::Kind::ArkMove});
}

void Marches::Expect(const Manoeuvre& manoeuvre) {
  // What ends at this very moment is dropped, to match the test in OnLateUpdate. If it stayed,
  // nextArrival_ would remain due and each frame would gather again.
  if (manoeuvre.EndTime <= ServerTime::CurrentTime()) return;
  manoeuvres_.push_back(manoeuvre);
  nextArrival_ = std::min(nextArrival_, manoeuvre.EndTime);
}

void Marches::Add(const std::string& id, const March& march, const Ref<Squad>& squad) {
  wanted_.push_back(id);
  Marching& shown = shown_[id];
  // Squads and bare movements use different templates, so a view cannot pass from one to the
  // other. It is destroyed, and ShowNew spawns the right one.
  if (bool(shown.squad) != bool(squad) && shown.view) shown.view->Object().Destroy();
  shown.squad = squad;
  // An unchanged march is not shown again, since Show sets up the line anew and would have its
  // triangles rebuilt.
  if (shown.view && shown.view->Shown() != march) shown.view->Show(march);
  if (shown.view && squad) shown.view->squad->SetItem(squad);
  shown.march = march;
  // One entry without a view is enough to set ShowNew to work, and later entries cannot undo that.
  isComplete_ &= bool(shown.view);
}

Colour Marches::ColourOf(Vector2 destination, TileStates side) const {
  using enum TileStates;
  const Ref<Tile>& tile = MapData::MainTileContainer().GetTile(destination);
  const bool isFriendly = side == Mine || side == AlliedPlayerMatch;
  // Only marches of the player and his allies take the special colour; an enemy keeps the colour
  // of his side whatever stands at the end.
  if (isFriendly && tile && Base::IsVirtualObjective(tile->BuildingType)) {
    return virtualObjectiveMarchColour;
  }
  const Ref<TileStateDefinition>& state = GameDefinitions::TileStates[side];
  return state ? state->color : Colour();
}

void Marches::RemoveOthers() {
  std::ranges::sort(wanted_);
  // Each entry is copied, because its id and view are still needed while it is taken out of
  // shown_.
  for (auto [id, marching] : shown_) {
    if (std::ranges::binary_search(wanted_, id)) continue;
    if (marching.view) marching.view->Object().Destroy();
    shown_.Remove(id);
  }
}

/// Over several frames: there may be hundreds when the map opens.
void Marches::ShowNew() {
  constexpr int kInAFrame = 8;
  int left = kInAFrame;
  for (auto& [id, marching] : shown_) {
    if (marching.view) continue;
    // Of 20 missing views, 8 come in the first frame, 8 in the second and 4 in the third, which
    // then reaches the end and sets isComplete_. The return leaves it false.
    if (left-- == 0) return;
    const auto& prefab = marching.squad ? mobileSquadIcon : squadMovementPrefab;
    marching.view = &ObjectUtils::SpawnPrefab(*prefab, GetTransform());
    marching.view->Show(marching.march);
    if (marching.squad) marching.view->squad->SetItem(marching.squad);
  }
  isComplete_ = true;
}

void Marches::ShowArks() {
  const bool isLive = !MapView::Instance->BookmarkPreview();
  const auto& movements = ArkMapState::Instance->Movements;
  for (auto [id, view] : arks_) {
    if (isLive && movements.ContainsKey(id)) continue;
    view->Object().Destroy();
    arks_.Remove(id);
  }
  for (const auto& [id, movement] : movements) {
    if (!isLive) break;
    Handle<ArkMovementView>& view = arks_[id];
    if (!view) view = &ObjectUtils::SpawnPrefab(*arkPrefab, GetTransform());
    // The item is set at each gathering, also for views that stay, so that a movement replaced
    // under the same id reaches its view.
    view->SetItem(movement);
  }
}

/// Allies see where arks come from and go to, but not by which way.
void Marches::ShowArkLines() {
  const bool isLive = !MapView::Instance->BookmarkPreview();
  const auto& deployments = ArkMapState::Instance->Deployments;
  for (auto [id, line] : arkLines_) {
    const Ref<ArkDeploymentInfo>* deployment = deployments.Find(id);
    // The ends and the colour of a line are set only when it is made. If another deployment has
    // taken its place, the line goes here and the loop below makes a new one.
    if (isLive && deployment && *deployment == line.first) continue;
    line.second->Object().Destroy();
    arkLines_.Remove(id);
  }
  for (const auto& [id, deployment] : deployments) {
    if (!isLive || arkLines_.ContainsKey(id)) continue;
    const bool isMine = bool(BaseState::Instance->GetBase(id));
    Colour colour = ColourOf(deployment->EndLocation,
                             isMine ? TileStates::Mine : TileStates::AlliedPlayerMatch);
    // This shows on the player's own lines alone, as a hinted line sets its alpha itself.
    if (deployment->State == ArkStates::Preparing) colour.a = 0.5f;
    DeploymentLine& line = ObjectUtils::SpawnPrefab(*deploymentLine, GetTransform());
    line.isHinted = !isMine;
    line.Init(deployment->StartLocation, deployment->EndLocation, colour);
    arkLines_.Add(id, {deployment, &line});
  }
}

/// Of what has changed for them.
void Marches::TellTiles() {
  const auto tell = [](std::int32_t tile) {
    MapView::Instance->QueueOverlays(MapData::HashToGrid(tile));
  };
  for (const Manoeuvre& one : Difference(manoeuvres_, formerManoeuvres_)) tell(one.Tile);
  for (const std::int32_t tile : Difference(reinforced_, formerlyReinforced_)) tell(tile);
}

std::span<const Manoeuvre> Marches::HeadingFor(std::int32_t tile) const {
  // Manoeuvres are ordered by tile first and then by end, so those of one tile lie together, the
  // earliest in front. The span points into manoeuvres_ and holds only until the next Gather.
  const auto found = std::ranges::equal_range(manoeuvres_, tile, {}, &Manoeuvre::Tile);
  return {found.begin(), found.end()};
}

bool Marches::IsReinforced(std::int32_t tile) const {
  return std::ranges::binary_search(reinforced_, tile);
}
