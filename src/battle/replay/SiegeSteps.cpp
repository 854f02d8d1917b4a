// Whole sides on the move: defenders who come, and attackers who advance to a building.
#include <algorithm>

#include "battle/replay/BattleTimelineBuilder.h"
#include "battle/replay/EffectStates.h"
#include "definitions/GameDefinitions.h"
#include "engine/world/Camera.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"

namespace {

constexpr auto kWorld = MoveTargetToPositionState::Space::World;
// Both keys lie at time 0, so the curve lasts no time and its end value 1 holds at once.
const Curve kInstant = Curve::Linear({0, 0}, {0, 1});

}  // namespace

// Moves the figures as steps of the timeline, but the slots' stored places right away, so that
// casts added later start from where the team will stand by then. With an interval above 0 the
// fighters set off one by one, with 0 together.
void BattleTimelineBuilder::MoveTeam(Machine& root, Team team, Vector3 way, const Curve& curve,
                                     float interval, bool isNearestFirst) {
  std::vector<Slot*> slots;
  for (const auto& [place, slot] : Wave().Of(team).Slots) slots.push_back(slot.get());
  // Nearest means the greater x, as seen from the attackers: places -3, -1, -2 go as -1, -2, -3.
  // Equal x keep their order in Slots.
  std::ranges::stable_sort(slots, [&](const Slot* a, const Slot* b) {
    return isNearestFirst ? a->OccupantPosition.x > b->OccupantPosition.x
                          : a->OccupantPosition.x < b->OccupantPosition.x;
  });
  std::vector<Ref<Machine>> moves;
  for (Slot* slot : slots) {
    if (interval > 0 && !moves.empty()) Add<WaitForTimeState>(root, interval);
    moves.push_back(New<Machine>());
    Add<MoveTargetToPositionState>(
        *moves.back(), slot->OccupantPosition, slot->OccupantPosition + way,
        slot->AnimationRoot->GetTransform(), MoveTargetToPositionState::Curves::All(curve), kWorld);
    Start(root, moves.back());
  }
  for (const Ref<Machine>& move : moves) WaitFor(root, move);
  for (Slot* slot : slots) {
    slot->OccupantPosition += way;
    slot->AttackerPosition += way;
  }
}

/// Once for each wave, however many attackers strike the building.
void BattleTimelineBuilder::AddSiegeAdvance(Machine& root) {
  // The flag also tells Highlight that camera and fighters have moved on by siegeOffset.
  if (std::exchange(Wave().HasAdvanced, true)) return;
  ClearTheWay(root);
  Transform& camera = stage_.animationCamera->GetTransform();
  const Vector3 place = camera.Position();
  const float duration = stage_.cameraSiegeMoveCurve.Duration();
  const auto pan = New<Machine>();
  Add<MoveTargetToPositionState>(
      *pan, place, place + stage_.siegeOffset, camera,
      MoveTargetToPositionState::Curves::All(stage_.cameraSiegeMoveCurve), kWorld);
  // back() needs a step in root; AddCast has set some before it calls here. The pan stands in its
  // own machine, so the bookmark lies before its start.
  Bookmarks.push_back({BattleBookmark::Kind::Siege, root.BattleSteps.back().get()});
  Start(root, pan);
  // With a curve of 4 seconds, the ground markers jump after 1, the fighters set off after 3, and
  // the pan ends at 4.
  Add<WaitForTimeState>(root, duration / 4);
  for (const auto& [type, slot] : Wave().Attackers->Slots) {
    Transform& marker = slot->Bindings->GetTransform();
    Add<MoveTargetToPositionState>(root, marker.Position(), marker.Position() + stage_.siegeOffset,
                                   marker, MoveTargetToPositionState::Curves::All(kInstant),
                                   kWorld);
  }
  Add<WaitForTimeState>(root, duration / 2);
  MoveTeam(root, Team::Attackers, stage_.siegeOffset, stage_.monsterSiegeMoveCurve,
           GameDefinitions::GlobalSettingAsFloat(
               GlobalSettings::AnimationSiegeMonsterTravelBlockDurationSeconds),
           true);
  WaitFor(root, pan);
  PrepareSiegeTarget(root);
}

/// Nothing of the defenders remains where the attackers go.
void BattleTimelineBuilder::ClearTheWay(Machine& root) {
  for (const auto& [place, slot] : Wave().Defenders->Slots) Show(root, *slot, false, false);
  const SceneObject& side = field_.defenders->Object();
  // Covers empty places, too, which have no slot in the loop above. PrepareSiegeTarget switches
  // the target's own ground on again.
  for (const auto& ground : side.GetAllInChildren<BattleGridSlotBindings>()) {
    Add<SetGameObjectActiveState>(root, &ground->Object(), false);
  }
}

/// What hits the building is told at the middle of the defenders' front, also from catapults, which
/// strike before the attackers advance.
void BattleTimelineBuilder::FindSiegeTarget() {
  // PrepareSiegeTarget reads the target unchecked, so this has to run before it. A defender who
  // already stands at the front middle lends his slot.
  Ref<Slot>& target = Wave().SiegeTarget;
  if (target) return;
  BattleTeam& defenders = *Wave().Defenders;
  const Ref<Slot>* present = defenders.Slots.Find(SquadGridTypes::FrontMiddle);
  target = present ? *present : field_.PlaceTarget(defenders, SquadGridTypes::FrontMiddle);
  target->OccupantBindings->Stats[Stats::Siege] = Wave().Log->Stats[Stats::InitialSiege];
}

/// Where the terrain shows the building, the target moves there.
void BattleTimelineBuilder::PrepareSiegeTarget(Machine& root) {
  const Ref<Slot>& target = Wave().SiegeTarget;
  Vector3 way = stage_.siegeOffset;
  if (stage_.siegedBuilding) {
    // Must be read before MoveTeam below shifts OccupantPosition. A foot at (12, 1, 5) and a
    // target at (4, 0, 2) give (8, 1, 3), and without z (8, 1, 0), so the depth stays.
    way = stage_.siegedBuilding->foot->GetTransform().Position() - target->OccupantPosition;
    way.z = 0;
  }
  Transform& marker = target->Bindings->GetTransform();
  Add<MoveTargetToPositionState>(root, marker.Position(), marker.Position() + way, marker,
                                 MoveTargetToPositionState::Curves::All(kInstant), kWorld);
  Set(root, target->Bindings->Highlight, BattleGridSlotHighlightState::Inactive);
  Add<SetGameObjectActiveState>(root, &target->Bindings->Object(), true);
  // Takes the defenders' stored places along as well, since MoveCaster leads attackers to
  // AttackerPosition.
  MoveTeam(root, Team::Defenders, way, kInstant, 0, true);
}
