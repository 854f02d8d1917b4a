// What a cast does to those whom it hits: they are knocked back, fall or rise again, and what has
// changed stands beside them.
#include <algorithm>

#include "battle/replay/BattleTimelineBuilder.h"
#include "battle/replay/EffectStates.h"
#include "definitions/GameDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/language/CRCUtils.h"
#include "engine/particles/ParticleSystem.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SkillParamStatTypes.h"
#include "enums/SkillSubTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "texts/StringTable.h"

using enum BattleGridSlotHighlightState;

namespace {

using Outcome = Server::BattleAnimationSkillCastOutcome;

constexpr float kSlowMotionSeconds = 0.75f;

float ChangeOf(const Outcome& outcome) { return outcome.stat->after - outcome.stat->before; }
bool ChangesTroops(const Outcome& outcome) {
  return outcome.stat && outcome.stat->type == Stats::TroopCount;
}
bool ChangesHP(const Outcome& outcome) {
  return ChangesTroops(outcome) || (outcome.stat && outcome.stat->type == Stats::Siege);
}
// Needs a rise from exactly 0, so healing from 5 to 20 is no revival. It cannot hold together with
// Kills, which wants 0 afterwards.
bool Revives(const Outcome& outcome) {
  return ChangesTroops(outcome) && outcome.stat->before == 0 && outcome.stat->after > 0;
}
bool Kills(const Outcome& outcome) { return ChangesTroops(outcome) && outcome.stat->after == 0; }

bool Harms(const Outcome& outcome) {
  if (!outcome.skillInfo) return false;
  return std::ranges::any_of(outcome.skillInfo->subType, [](std::int32_t type) {
    const auto one = SkillSubTypes(type);
    return one == SkillSubTypes::Debuff || one == SkillSubTypes::Inflict ||
           one == SkillSubTypes::Attack;
  });
}

// The message is used where there is no stat. Troops get a sign and a whole number, so 120 to 90
// reads "- 30"; other stats get their label and the bare amount, whose direction the colour and
// the animation tell. The joining space keeps the text from being empty even without a label.
std::string TextOf(const Outcome& outcome) {
  if (!outcome.stat) {
    return outcome.message ? OptionallyLocalisedString(*outcome.message).ToString() : "";
  }
  const float change = ChangeOf(outcome);
  if (ChangesTroops(outcome)) return Format("{0} {1:N0}", change < 0 ? "-" : "+", std::abs(change));
  // The number of the Stats value is carried over unchanged, so the two enums must agree on it.
  const auto stat =
      GameDefinitions::SkillParamStats[SkillParamStatTypes(std::int32_t(outcome.stat->type))];
  const std::string name =
      stat ? definitions::GetString(stat->Labels, LabelTypes::AltDescriptionA) : "";
  return name + " " + ToText(std::abs(change), "#,##0.##");
}

}  // namespace

/// Outcomes of one part of the skill show together, those of the next part after them. What happens
/// to one fighter keeps its order.
Ref<BattleAnimationStateMachine> BattleTimelineBuilder::AddReactions(Machine& root,
                                                                     const BattleLogEntry& entry,
                                                                     const Cast& cast) {
  // Outcomes with the same subType list, played side by side with one machine for each fighter.
  // stagger grows as fighters show their first stat here.
  struct Group {
    std::vector<std::int32_t> part;
    float stagger = 0;
    std::vector<std::pair<Slot*, Ref<Machine>>> machines;
    auto Of(const Slot* slot) {
      return std::ranges::find(machines, slot, &std::pair<Slot*, Ref<Machine>>::first);
    }
  };
  std::vector<Group> groups;
  std::vector<Slot*> told;  // whose stats have been shown
  for (const Outcome& outcome : cast.outcomes) {
    Slot* slot = Find(outcome.target);
    const bool isSiege = outcome.stat && outcome.stat->type == Stats::Siege;
    if (!slot && isSiege) slot = Wave().SiegeTarget.get();  // the log may name no place
    if (!slot) continue;
    const auto part = outcome.skillInfo ? outcome.skillInfo->subType : std::vector<std::int32_t>();
    // The search runs from the back, and base() points one past the group found, or at begin()
    // when the fighter is in none. Looking for the part from his last group onwards keeps his
    // order: with parts 1, 2, 1 for one fighter, the third outcome opens a third group, while
    // another fighter's part 1 still joins the first.
    auto group = std::find_if(groups.rbegin(), groups.rend(), [&](Group& one) {
                   return one.Of(slot) != one.machines.end();
                 }).base();
    if (group != groups.begin()) --group;  // the last one that the fighter is in
    group = std::ranges::find(group, groups.end(), part, &Group::part);
    if (group == groups.end()) group = groups.insert(group, Group{.part = part});
    auto machine = group->Of(slot);
    if (machine == group->machines.end()) {
      machine = group->machines.insert(machine, {slot, New<Machine>()});
    }
    // Once for each fighter over the whole cast, since told is shared by the groups; his later
    // stats just follow in his machine.
    const bool isNewStat =
        outcome.stat && !ChangesTroops(outcome) && std::ranges::find(told, slot) == told.end();
    // Started before the stagger, so knock-back and rising do not wait for the text's turn.
    const Ref<Machine> hit = Hit(*machine->second, cast, outcome, *slot);
    const Ref<Machine> revival = Revives(outcome) ? Revive(*machine->second, *slot) : nullptr;
    if (isNewStat) {
      told.push_back(slot);
      // The first fighter of a group waits 0, and each later one a block duration more: with 0.3
      // that is 0, 0.3, 0.6.
      Add<WaitForTimeState>(*machine->second, group->stagger);
      group->stagger += GameDefinitions::GlobalSettingAsFloat(
          GlobalSettings::AnimationBuffDisplayBlockDurationSeconds);
    }
    AddReaction(*machine->second, entry, outcome, *slot);
    // The next outcome of the same fighter is added behind these waits, so his figure is back in
    // place before it is hit again.
    WaitFor(*machine->second, hit);
    WaitFor(*machine->second, revival);
  }
  const auto reactions = New<Machine>();
  for (const Group& group : groups) {
    // Starting all before waiting for any lets the fighters of a group react together; waits
    // inside the first loop would play them one after another. The next group follows when the
    // slowest is done.
    for (const auto& [slot, machine] : group.machines) Start(*reactions, machine);
    for (const auto& [slot, machine] : group.machines) WaitFor(*reactions, machine);
  }
  Start(root, reactions);
  return reactions;
}

// Particles start first and run on beside the impact delay and the text. Then the text's settings
// are taken back, and death is marked after that, so that the figure stays until its loss has been
// told.
void BattleTimelineBuilder::AddReaction(Machine& machine, const BattleLogEntry& entry,
                                        const Outcome& outcome, Slot& slot) {
  Ref<Machine> particles;
  const auto& hidden = stage_.hiddenReceiverParticleTypes;
  if (std::ranges::find(hidden, entry.type) == hidden.end()) {
    particles = EmitParticles(machine, SettingsOf(outcome.skillInfo), ImageTypes::Defence, slot);
  }
  const std::vector<const BattleStep*> told = TellOutcome(machine, outcome, slot);
  ShowOutcome(machine, outcome, slot);
  for (const BattleStep* step : told) Add<NegateBattleStepState>(machine, *step);
  if (Kills(outcome)) MarkDeath(machine, slot);
  WaitFor(machine, particles);
}

// Figures

Ref<BattleAnimationStateMachine> BattleTimelineBuilder::Hit(Machine& machine, const Cast& cast,
                                                            const Outcome& outcome, Slot& slot) {
  // Lost troops knock the figure back, except for a caster who harms himself, as MoveCaster may be
  // moving the same transform. The remaining outcomes go to DestroyBuilding, which returns an
  // empty Ref unless a building falls.
  const bool isHurt = ChangesTroops(outcome) && ChangeOf(outcome) < 0;
  if (!isHurt || &slot == Find(cast.caster)) return DestroyBuilding(machine, outcome);

  Transform& figure = slot.AnimationRoot->GetTransform();
  // Each side is pushed the opposite way: with hitOffset.x of 0.4 an attacker moves by -0.4 and a
  // defender by 0.4.
  const float back = slot.Team == Team::Attackers ? -stage_.hitOffset.x : stage_.hitOffset.x;
  const Vector3 place = figure.LocalPosition(), away = place + Vector3{back, 0, 0};
  const auto curves = MoveTargetToPositionState::Curves::All(stage_.monsterHitReactionMoveCurve);
  constexpr auto kLocal = MoveTargetToPositionState::Space::Local;

  const auto hit = New<Machine>(), knockBack = New<Machine>();
  Add<MoveTargetToPositionState>(*knockBack, place, away, figure, curves, kLocal);
  Start(*hit, knockBack);
  std::vector<Ref<Machine>> awaited;
  if (Kills(outcome)) {
    Die(*hit, slot, awaited);
  } else {
    PlayFigure(*hit, slot, "hit");
  }
  // The way back uses the same transform, so the push must be over first, as must the awaited
  // parts of a death.
  WaitFor(*hit, knockBack);
  for (const Ref<Machine>& one : awaited) WaitFor(*hit, one);
  Add<MoveTargetToPositionState>(*hit, away, place, figure, curves, kLocal);
  Start(machine, hit);
  return hit;
}

// Spreads a death over machines that run side by side in hit. The caller waits for the three put
// into awaited; camera shake and particles are left out and may outlast the hit.
void BattleTimelineBuilder::Die(Machine& hit, Slot& slot, std::vector<Ref<Machine>>& awaited) {
  const auto beside = [&](auto fill) {
    const auto one = New<Machine>();
    fill(*one);
    Start(hit, one);
    return one;
  };
  awaited = {beside([&](Machine& death) {
               Add<PlayAnimatorState>(death, *slot.AnimationRoot, "monster-death");
             }),
             beside([&](Machine& slowMotion) {
               const auto set = [change = stage_.SetSlowMotion](bool isSlow) {
                 return [change, isSlow] { change(isSlow); };
               };
               Add<CustomActionState>(slowMotion, set(true), set(false));
               Add<WaitForTimeState>(slowMotion, kSlowMotionSeconds);
               Add<CustomActionState>(slowMotion, set(false));
             }),
             beside([&](Machine& fall) { PlayFigure(fall, slot, "hit"); })};
  beside([&](Machine& camera) {
    Add<PlayAnimatorState>(camera, stage_.cameraAnimator->Object(), "battle-camera-shake");
    PlayIdleCamera(camera);
  });
  if (!stage_.deathParticles) return;
  // A reference into the fighter's table, so the clone made below is kept there: a fighter who is
  // revived and dies again reuses it.
  Handle<ParticleSystem>& emitter =
      slot.ParticleSystems[CRCUtils::GenerateInt(stage_.deathParticles->name)];
  if (!emitter) {
    emitter = SceneObject::Clone(*stage_.deathParticles, &slot.ParticleRoot->GetTransform())
                  .GetInChildren<ParticleSystem>();
  }
  beside([&](Machine& particles) { Add<EmitParticleState>(particles, *emitter); });
}

/// Only of a building that stands in the terrain.
Ref<BattleAnimationStateMachine> BattleTimelineBuilder::DestroyBuilding(Machine& machine,
                                                                        const Outcome& outcome) {
  const bool isDestroyed =
      outcome.stat && outcome.stat->after == 0 &&
      (outcome.stat->type == Stats::Siege || outcome.stat->type == Stats::SiegeDamage ||
       outcome.stat->type == Stats::InitialSiege);
  if (!isDestroyed || !stage_.siegedBuilding) return {};
  const SiegedBuilding& building = *stage_.siegedBuilding;
  const auto fall = New<Machine>();
  Add<SetGameObjectActiveState>(*fall, building.undamagedInstance, false);
  // The effect is started but not awaited, so the destroyed building appears while it plays.
  if (building.effect) {
    const auto effect = New<Machine>();
    Add<EmitParticleState>(*effect, *building.effect);
    Start(*fall, effect);
  }
  Add<SetGameObjectActiveState>(*fall, building.destroyedInstance, true);
  Start(machine, fall);
  return fall;
}

// Death has left the highlight at Dead, which MarkParticipants does not touch. Setting it to
// Active here lets the closing pass of AddCast turn it to Inactive like that of the other
// participants.
Ref<BattleAnimationStateMachine> BattleTimelineBuilder::Revive(Machine& machine, Slot& slot) {
  const auto revival = New<Machine>(), rising = New<Machine>();
  Show(*revival, slot, true, true);
  Set(*revival, slot.Bindings->Highlight, Active);
  Add<PlayAnimatorState>(*rising, *slot.AnimationRoot, "monster-revive");
  Start(*revival, rising);
  PlayFigure(*revival, slot, "hit");
  WaitFor(*revival, rising);
  Start(machine, revival);
  return revival;
}

// Texts and figures

/// Answers with the steps that are undone when it has been read.
std::vector<const BattleStep*> BattleTimelineBuilder::TellOutcome(Machine& machine,
                                                                  const Outcome& outcome,
                                                                  Slot& slot) {
  BattleGridSlotOccupantBindings& shown = *slot.OccupantBindings;
  const bool isHP = ChangesHP(outcome);
  Colour colour = Harms(outcome) ? stage_.statDeBuffColor : stage_.statBuffColor;
  if (outcome.stat) {
    const float change = ChangeOf(outcome);
    colour = change > 0   ? (isHP ? stage_.healColor : stage_.statBuffColor)
             : change < 0 ? (isHP ? stage_.damageColor : stage_.statDeBuffColor)
                          : stage_.statUnchangedColor;
  }
  // Holds back the text, while the hit and the particles are already running.
  Add<WaitForTimeState>(machine, SettingsOf(outcome.skillInfo).impactDelay);
  // The pointers lead to steps held by the machine, to which AddReaction then adds their negation;
  // they must not outlive it.
  return {&Set(machine, shown.SkillOutcomeFont, isHP ? stage_.HPFont : stage_.StatFont),
          &Set(machine, shown.IsSkillOutcomeStatBuff, outcome.stat && !isHP),
          &Set(machine, shown.SkillOutcomeColor, colour),
          &Set(machine, shown.SkillOutcomeText, TextOf(outcome))};
}

// Goes one of three ways: an effect is counted and its stat set in one step, an outcome with
// neither effect nor stat plays its text or merely waits, and a plain stat is shown as a rise or
// fall.
void BattleTimelineBuilder::ShowOutcome(Machine& machine, const Outcome& outcome, Slot& slot) {
  BattleGridSlotOccupantBindings& shown = *slot.OccupantBindings;
  const bool isTold = !TextOf(outcome).empty();
  if (outcome.effectAdded || outcome.effectRemoved) {
    const auto icons = shown.EffectsRoot->Get<BattleSkillEffectLayout>();
    const bool hasIcon = outcome.effectAdded && icons && icons->HasIcon(outcome.effectAdded->type);
    if (hasIcon || isTold) Add<PlayAnimatorState>(machine, *shown.BuffRoot, "battle-stat");
    CountEffect(machine, outcome, slot);
    if (outcome.stat) Set(machine, shown.Stats[outcome.stat->type], outcome.stat->after);
    return;
  }
  const float duration =
      GameDefinitions::GlobalSettingAsFloat(GlobalSettings::AnimationBuffDisplayDurationSeconds);
  if (!outcome.stat) {
    isTold ? void(Add<PlayAnimatorState>(machine, *shown.BuffRoot, "battle-stat"))
           : void(Add<WaitForTimeState>(machine, duration));
    return;
  }
  Bindable<float>& stat = shown.Stats[outcome.stat->type];
  Ref<Machine> bar;
  // The troop count runs beside the text animation; other stats jump to their value after it.
  if (ChangesTroops(outcome)) {
    bar = New<Machine>();
    Add<LerpBindableValueState>(*bar, parsed_, stat, outcome.stat->after, duration);
    Start(machine, bar);
  }
  Add<PlayAnimatorState>(machine, *shown.BuffRoot,
                         ChangeOf(outcome) >= 0 ? "battle-stat-up" : "battle-stat-down");
  bar ? WaitFor(machine, bar) : void(Set(machine, stat, outcome.stat->after));
}

// Counts the effects of one type, so that one of two can end without the type vanishing: 2 becomes
// 1 and is still above 0. If an outcome has both an added and a removed effect, the added one
// counts.
void BattleTimelineBuilder::CountEffect(Machine& machine, const Outcome& outcome, Slot& slot) {
  const auto& effect = outcome.effectAdded ? outcome.effectAdded : outcome.effectRemoved;
  if (!effect) return;
  auto& effects = slot.OccupantBindings->SkillOutcomeEffects;
  Bindable<int>& count = effects[effect->type];
  // parsed_ gives the value that the timeline has reached while being built, not the one on
  // screen. The new count must be set before the check below reads it.
  Set(machine, count, parsed_.Of(count) + (outcome.effectAdded ? 1 : -1));
  Set(machine, slot.OccupantBindings->SkillOutcomeEffectsActive,
      std::ranges::any_of(effects, [&](auto& entry) { return parsed_.Of(entry.value) > 0; }));
}

// Takes back all counts together; those at 0 get no step. The test is for != 0 because a removal
// without an addition leaves -1.
void BattleTimelineBuilder::EndEffects(Machine& machine, Slot& slot) {
  for (auto& [effect, count] : slot.OccupantBindings->SkillOutcomeEffects) {
    if (parsed_.Of(count) != 0) Set(machine, count, 0);
  }
  Set(machine, slot.OccupantBindings->SkillOutcomeEffectsActive, false);
}

// Used when the cast has no caster on the field: results are set without text or knock-back. The
// building comes before the check for a slot, since its outcome may name no place.
void BattleTimelineBuilder::CountOutcomes(Machine& root, const Cast& cast) {
  for (const Outcome& outcome : cast.outcomes) {
    DestroyBuilding(root, outcome);
    Slot* slot = Find(outcome.target);
    if (!slot) continue;
    CountEffect(root, outcome, *slot);
    if (!ChangesTroops(outcome)) continue;
    Set(root, slot->OccupantBindings->Stats[Stats::TroopCount], outcome.stat->after);
    if (Kills(outcome)) MarkDeath(root, *slot);
    if (!Revives(outcome)) continue;
    Show(root, *slot, true, true);
    // No closing MarkParticipants follows here, so the highlight goes straight to Inactive instead
    // of Active as in Revive.
    Set(root, slot->Bindings->Highlight, Inactive);
  }
}

// The bookmark points at the step that sets the highlight, so that step must stay alive in its
// machine as long as Bookmarks is used.
void BattleTimelineBuilder::MarkDeath(Machine& machine, Slot& slot) {
  Show(machine, slot, false, true);
  const BattleStep& last = Set(machine, slot.Bindings->Highlight, Dead);
  Bookmarks.push_back({slot.Team == Team::Attackers ? BattleBookmark::Kind::AttackerMonsterDeath
                                                    : BattleBookmark::Kind::DefenderMonsterDeath,
                       &last});
}
