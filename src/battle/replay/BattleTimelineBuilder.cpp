/*
 * Appends steps to one root machine in the order in which they will be played: for each wave the
 * squads are placed and the log entries are walked depth first into banners, casts and outcomes.
 * The commanders' reactions follow, and what must be hidden at first is put in front at the end.
 * Steps that set values note what the one before will have left, so they must be built in playing
 * order. Lookups go to the newest wave, which is listed before anything about it is built.
 */
#include "battle/replay/BattleTimelineBuilder.h"

#include <algorithm>

#include "battle/replay/EffectStates.h"
#include "battle/replay/FighterStates.h"
#include "definitions/GameDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SkeletalAnimation.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/squads/Squad.h"
#include "ui/pages/TutorialFacts.h"

using enum BattleLogInfoTypes;
using enum BattleGridSlotHighlightState;

namespace {

// The curve goes from 0 to 1 at moment 0, so a move along it is a jump that takes no time.
const Curve kInstant = Curve::Linear({0, 0}, {0, 1});

bool IsSiege(BattleLogInfoTypes type) {
  return type == CatapultSiege || type == MonsterIndividualSiege;
}

/// Before the battle began.
bool HasFallen(const BattleGridSlot& slot) {
  // A commander is left out, whatever its count. For the others the cell itself is read, not the
  // value parsed so far.
  return slot.Place != SquadGridTypes::Commander &&
         slot.OccupantBindings->Stats[Stats::TroopCount] == 0;
}

}  // namespace

float BattleTimelineBuilder::Build(const std::vector<Ref<BattleLog>>& logs,
                                   BattleAnimationStateMachine& root) {
  // Needed before the first wave is added: AddWave and AddPhase compare it with the waves so far
  // to tell whether more will come.
  waveCount_ = logs.size();
  PlayIdleCamera(root);
  for (const Ref<BattleLog>& log : logs) AddWave(log, root);
  if (!Waves.empty()) AddVictory(root);
  HideAtFirst(root);
  return root.CalculatePredictedDuration(0);
}

void BattleTimelineBuilder::AddWave(const Ref<BattleLog>& log, Machine& root) {
  const bool isFirst = Waves.empty();
  BattleWave wave{.Log = log, .Defenders = New<BattleTeam>(Team::Defenders)};
  // All waves share one team of attackers, so what happened to them carries over, while the
  // defenders are new each time.
  wave.Attackers = isFirst ? New<BattleTeam>(Team::Attackers) : Waves.front().Attackers;
  Waves.push_back(std::move(wave));
  castingShown_ = Team::None;
  if (log->DefenderSquad) field_.Place(*log->DefenderSquad, *Wave().Defenders, *log->Report);
  if (isFirst) {
    if (log->AttackerSquad) field_.Place(*log->AttackerSquad, *Wave().Attackers, *log->Report);
    // Written straight to the cells, as this is how the field looks before the first step. Later
    // waves get theirs by steps in AddArrival.
    for (const Ref<BattleTeam>& team : {Wave().Attackers, Wave().Defenders}) {
      for (const auto& [place, slot] : team->Slots) {
        slot->Bindings->Highlight = HasFallen(*slot) ? Dead : Inactive;
      }
    }
  } else {
    AddArrival(root);
  }
  if (log->Log) AddEntry(root, *log->Log);
  if (Waves.size() < waveCount_) AddDeparture(root);
}

void BattleTimelineBuilder::AddEntry(Machine& root, const BattleLogEntry& entry) {
  AddPhase(root, entry);
  if (IsSiege(entry.type)) FindSiegeTarget();
  for (const Cast& cast : entry.skillCasts) {
    // Before the battle proper nothing is played.
    HasParsed(RunPassiveSkills) ? AddCast(root, entry, cast) : CountOutcomes(root, cast);
  }
  for (const BattleLogEntry& child : entry.children) AddEntry(root, child);
  // Noted only after the casts and children, so within the first entry of a type HasParsed is
  // still false for it. The casts of the first RunPassiveSkills are thus only counted, and those
  // after it are played.
  Wave().LogTypes.insert(entry.type);
}

// Phases

void BattleTimelineBuilder::AddPhase(Machine& root, const BattleLogEntry& entry) {
  std::string message = entry.animationMessage.ToString();
  const bool hasCasts = !entry.skillCasts.empty();
  Slot* caster = hasCasts ? Find(entry.skillCasts.front().caster) : nullptr;
  switch (entry.type) {
    case Caster:
      // Only a change of side makes a step: a second cast by the attackers adds none. Without a
      // caster the side is just forgotten, so the next one is named again.
      if (!caster) {
        casting_ = Team::None;
      } else if (casting_ != caster->Team) {
        casting_ = caster->Team;
        Set(root, stage_.CastingTeam, casting_);
      }
      break;
    case Round:
      if (waveCount_ > 1) {
        const OptionallyLocalisedString wave(Strings::REPORT_WAVE,
                                             {ToText(Waves.size()), ToText(waveCount_)});
        message = wave.ToString() + " " + message;
      }
      AddBanner(root, entry.type, Team::None, message, "banner-tween");
      break;
    case RunStartupSkills:
      Add<WaitForTimeState>(root, 0.5f);
      AddBanner(root, entry.type, Team::None, message, "banner-tween");
      break;
    case CatapultSiege:
    case MonsterIndividualSiege:
      // Sieges of one kind get at most one banner in each wave.
      if (HasParsed(entry.type) || !caster) break;
      AddBanner(root, entry.type, caster->Team, message, "banner-tween");
      break;
    case Finished:
    case Unfinished:
      // The result is told once, in the last wave: whichever of the two types comes first shuts
      // out the other.
      if (Waves.size() < waveCount_ || HasParsed(Finished) || HasParsed(Unfinished)) break;
      Set(root, stage_.AttackerWon, Wave().Log->Report->AttackerWon());
      Set(root, stage_.BattleComplete, true);
      Set(root, stage_.BattleUnfinished, entry.type == Unfinished);
      AddBanner(root, entry.type, Team::None, message, "banner-success");
      Add<CustomActionState>(root, [] { TutorialFacts::Happened("BattleComplete"); });
      break;
    default:
      break;
  }
}

void BattleTimelineBuilder::AddBanner(Machine& machine, BattleLogInfoTypes type, Team casting,
                                      const std::string& text, const char* animation) {
  // The object has to be active before the animator step, which does nothing on an inactive one.
  Add<SetGameObjectActiveState>(machine, stage_.roundAnimation, true);
  Set(machine, stage_.BannerText, text);
  Set(machine, stage_.BattlePhaseText, text);
  Set(machine, stage_.CastingTeam, casting);
  // Kept in step with the cell, so that AddPhase does not name the same side again.
  casting_ = casting;
  const BattleStep& shown = Add<PlayAnimatorState>(machine, *stage_.roundAnimation, animation);
  if (type == Round || IsSiege(type)) {
    // The bookmark keeps a plain pointer. Each step has its own place on the heap, so the address
    // holds when the list grows or steps are put in front.
    Bookmarks.push_back({BattleBookmark::Kind::NewRound, &shown});
  }
}

void BattleTimelineBuilder::PlayIdleCamera(Machine& machine) {
  Add<PlayAnimatorState>(machine, stage_.cameraAnimator->Object(), "battle-camera-idle");
}

// Waves

void BattleTimelineBuilder::AddArrival(Machine& root) {
  const float interval = GameDefinitions::GlobalSettingAsFloat(
      GlobalSettings::AnimationWaveMonsterTravelBlockDurationSeconds);
  // The new defenders jump away by the offset while still hidden, are shown there, and then come
  // back by the opposite way, which ends on their places.
  MoveTeam(root, Team::Defenders, stage_.waveOffset, kInstant, 0, true);
  for (const auto& [place, slot] : Wave().Defenders->Slots) {
    Show(root, *slot, !HasFallen(*slot), true);
    Set(root, slot->Bindings->Highlight, HasFallen(*slot) ? Dead : Inactive);
    for (auto& [stat, cell] : slot->OccupantBindings->Stats) Set(root, cell, *cell);
  }
  MoveTeam(root, Team::Defenders, -stage_.waveOffset, stage_.monsterWaveMoveInCurve, interval,
           false);
}

void BattleTimelineBuilder::AddDeparture(Machine& root) {
  // Waves counts those built so far, so after the first this reads "Wave 2".
  Set(root, stage_.SkillText, Format("Wave {0}", Waves.size() + 1));
  for (const auto& [place, slot] : Wave().Defenders->Slots) {
    Show(root, *slot, false, false);
    Set(root, slot->Bindings->Highlight, Empty);
  }
  Set(root, stage_.BattlePhaseText, "");
  for (const auto& [place, slot] : Wave().Attackers->Slots) EndEffects(root, *slot);
}

/// The commanders rejoice or grieve, both at once.
void BattleTimelineBuilder::AddVictory(Machine& root) {
  if (Wave().Log->Report->unfinished) return;
  std::vector<Ref<Machine>> reactions;
  for (const Team team : {Team::Attackers, Team::Defenders}) {
    Slot* commander = Find(team, SquadGridTypes::Commander);
    if (!commander) continue;
    // If the attackers lost, this is false for them and true for the defenders, whose commander
    // then plays "victory".
    const bool hasWon = (team == Team::Attackers) == Wave().Log->Report->AttackerWon();
    const auto reaction = New<Machine>();
    PlayFigure(*reaction, *commander, hasWon ? "victory" : "defeat");
    Start(root, reaction);
    reactions.push_back(reaction);
  }
  // Waiting inside the loop above would let the second reaction start only when the first is done.
  for (const Ref<Machine>& reaction : reactions) WaitFor(root, reaction);
}

/// Later waves are not there yet, and who has no troops has fallen before.
void BattleTimelineBuilder::HideAtFirst(Machine& root) {
  // Can be built last and put in front, because a visibility step looks up the state to go back to
  // only when it is applied, unlike steps that set values.
  Machine first;
  for (std::size_t i = 0; i < Waves.size(); ++i) {
    for (const Ref<BattleTeam>& team : {Waves[i].Attackers, Waves[i].Defenders}) {
      // The attackers are the same team in every wave, so the first has dealt with them.
      if (i > 0 && team == Waves[i].Attackers) continue;
      for (const auto& [place, slot] : team->Slots) {
        if (i > 0) {
          Show(first, *slot, false, false);
        } else if (HasFallen(*slot)) {
          Show(first, *slot, false, true);
        }
      }
    }
  }
  root.BattleSteps.insert(root.BattleSteps.begin(),
                          std::make_move_iterator(first.BattleSteps.begin()),
                          std::make_move_iterator(first.BattleSteps.end()));
}

// Small pieces

void BattleTimelineBuilder::Start(Machine& parent, const Ref<Machine>& child) {
  child->Spawner = &Add<AddBattleStateMachine>(parent, parent, child);
}

void BattleTimelineBuilder::WaitFor(Machine& machine, const Ref<Machine>& child) {
  if (child) Add<WaitForBattleStateMachine>(machine, child);
}

void BattleTimelineBuilder::Show(Machine& machine, const Slot& slot, bool visible,
                                 bool hudVisible) {
  const bool hasTroops = slot.Place != SquadGridTypes::Commander;
  Add<SetAnimationVisibilityState>(machine, slot, visible, hudVisible && hasTroops);
}

Ref<BattleAnimationStateMachine> BattleTimelineBuilder::MarkPlace(Machine& parent, const Slot& slot,
                                                                  const std::string& animation) {
  const auto mark = New<Machine>();
  // Without an outline the machine has no steps, but it is started and returned all the same, so
  // callers need no check.
  if (slot.OutlineRoot) {
    Add<PlayAnimatorState>(*mark, *slot.OutlineRoot, animation);
    Add<PlayAnimatorState>(*mark, *slot.OutlineRoot, "still");
  }
  Start(parent, mark);
  return mark;
}

void BattleTimelineBuilder::PlayFigure(Machine& machine, const Slot& slot,
                                       const std::string& animation) {
  if (!slot.Figure) return;
  if (slot.Figure->Get<SkeletalAnimation>()) {
    Add<PlaySkeletalAnimationState>(machine, *slot.Figure, animation);
  } else {
    Add<PlayAnimatorOnceState>(machine, *slot.Figure, animation);
  }
}

BattleGridSlot* BattleTimelineBuilder::Find(Team team, SquadGridTypes place) const {
  if (team == Team::None) return nullptr;
  const Ref<Slot>* slot = Wave().Of(team).Slots.Find(place);
  return slot ? slot->get() : nullptr;
}

BattleGridSlot* BattleTimelineBuilder::Find(const OptionalRecord<Participant>& participant) const {
  if (!participant) return nullptr;
  // An attacker place other than the default decides for the attackers, and the defender place is
  // then not looked at.
  const bool attacks = participant->attackerSquadGridType != SquadGridTypes();
  return attacks ? Find(Team::Attackers, participant->attackerSquadGridType)
                 : Find(Team::Defenders, participant->defenderSquadGridType);
}

std::vector<BattleGridSlot*> BattleTimelineBuilder::ParticipantsOf(const Cast& cast) const {
  std::vector<Slot*> all;
  // Drops empty places and repeats: a caster who is also a receiver is listed once, where the
  // receiver stood.
  const auto add = [&all](Slot* slot) {
    if (slot && std::ranges::find(all, slot) == all.end()) all.push_back(slot);
  };
  for (const auto place : cast.attackerReceiverSquadGridTypes) add(Find(Team::Attackers, place));
  for (const auto place : cast.defenderReceiverSquadGridTypes) add(Find(Team::Defenders, place));
  add(Find(cast.caster));
  return all;
}
