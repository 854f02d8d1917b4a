// What a cast looks like: who casts and who is meant, the skill's name, the way to the target and
// back, and the reactions.
#include <algorithm>

#include "battle/replay/BattleTimelineBuilder.h"
#include "battle/replay/EffectStates.h"
#include "battle/replay/FighterStates.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/SkillDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/world/Camera.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/BattleSkills.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/SkillAnimationTypes.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/cards/BattleSkill.h"
#include "texts/StringTable.h"

using enum BattleGridSlotHighlightState;

namespace {

/// From the start of the caster's animation to that of the reactions, and from there to his return.
constexpr float kPace = 1.5f;

constexpr auto kLocal = MoveTargetToPositionState::Space::Local;
constexpr auto kWorld = MoveTargetToPositionState::Space::World;

std::int32_t SkillOf(const Server::BattleAnimationSkillCast& cast) {
  return cast.skillInfo ? cast.skillInfo->type : 0;
}
bool IsBasic(const Server::BattleAnimationSkillCast& cast) {
  return BattleSkills(SkillOf(cast)) == BattleSkills::Basic;
}

/// The names of figures' animations.
std::string AnimationName(SkillAnimationTypes type) {
  std::string name = EnumName(type);
  std::ranges::transform(name, name.begin(), [](char c) { return char(std::tolower(c)); });
  return name;
}

// The skill's own label comes first. Without it a known skill falls back to its enum name; the
// log's message is used for an unknown skill, and the enum name again if that message is empty.
std::string TitleOf(const BattleLogEntry& entry, const Server::BattleAnimationSkillCast& cast) {
  const Ref<EntityDefinition> skill = GameDefinitions::Entities[Entities(SkillOf(cast))];
  if (skill && skill->Labels.ContainsKey(LabelTypes::Name)) {
    return StringTable::GetString(skill->Labels[LabelTypes::Name]);
  }
  const std::string text = entry.animationMessage.ToString();
  return skill || text.empty() ? EnumName(BattleSkills(SkillOf(cast))) : text;
}

bool Holds(const std::vector<BattleLogInfoTypes>& types, BattleLogInfoTypes type) {
  return std::ranges::find(types, type) != types.end();
}

}  // namespace

// Tries keys from the particular to the general in one table: skill, effect type, subtypes in
// their order, then the default skill from the global settings. If skill type 512 has no entry,
// the effect type is 0, which is skipped, and subtype 7 has one, the settings of 7 are taken.
// kNone is static so that the reference to it stays valid after the return.
const BattleSkillAnimationSettingsDefinition& BattleTimelineBuilder::SettingsOf(
    const OptionalRecord<Server::BattleSkillInfo>& skill) {
  static const Settings kNone{Server::BattleSkillAnimationSettings{}};
  auto& table = GameDefinitions::BattleSkillAnimationSettingsDefinitions;
  std::vector<std::int32_t> keys;
  if (skill) {
    keys = {skill->type, skill->effectType};
    keys.insert(keys.end(), skill->subType.begin(), skill->subType.end());
  }
  keys.push_back(CRCUtils::GenerateInt(
      GameDefinitions::GlobalSettingAsString(GlobalSettings::AnimationDefaultSkillSettingsSkill)));
  for (const std::int32_t key : keys) {
    if (const Ref<Settings> settings = key == 0 ? nullptr : table[key]) return *settings;
  }
  return kNone;
}

bool BattleTimelineBuilder::IsExternal(const BattleLogEntry& entry) const {
  return Holds(stage_.externalCasterTypes, entry.type);
}

// Adds a whole cast to root in pairs: what is marked, raised or darkened at the start is undone at
// the end. Without a caster on the field the results are merely counted.
void BattleTimelineBuilder::AddCast(Machine& root, const BattleLogEntry& entry, const Cast& cast) {
  Slot* caster = Find(cast.caster);
  if (!caster) return CountOutcomes(root, cast);  // a ballista in a city that nobody defends
  const bool isExternal = IsExternal(entry);
  Set(root, caster->OccupantBindings->IsCasting, !isExternal);
  ShowWhoCasts(root, caster->Team);
  // Comes before marking and moving, because it shifts the places that Highlight and MoveCaster
  // read.
  if (entry.type == BattleLogInfoTypes::MonsterIndividualSiege) AddSiegeAdvance(root);
  const std::vector<Ref<Machine>> receiving = MarkParticipants(root, entry, cast, Active);

  Ref<Machine> description;
  if (isExternal && !Holds(stage_.hiddenSkillDescriptionTypes, entry.type)) {
    description = DescribeSkill(entry, cast);
  }
  // A miss: nobody is animated or moved, and just the description, if there is one, is played.
  if (cast.outcomes.empty()) {
    if (description) Start(root, description);
    WaitFor(root, description);
  } else {
    Ref<Machine> casting, animation;
    bool isMoving = false;
    if (!isExternal) {
      casting = MarkPlace(root, *caster, "casting");
      animation = AnimateCaster(root, entry, cast, *caster);
      isMoving = MoveCaster(root, cast, *caster, true);
    }
    if (description) Start(root, description);
    // The way to the target is part of the pace: a move of 0.5 seconds leaves 1.0 to wait, so the
    // reactions come 1.5 after the start either way. A move longer than 1.5 leaves 0.
    const float pace =
        isMoving ? std::max(0.0f, kPace - stage_.monsterSkillCastMoveCurve.Duration()) : kPace;
    Add<WaitForTimeState>(root, pace);
    // Started by AddReactions itself and awaited last, so the caster goes home while they may
    // still run.
    const Ref<Machine> reactions = AddReactions(root, entry, cast);
    if (animation) {
      Add<WaitForTimeState>(root, pace);
      MoveCaster(root, cast, *caster, false);
      WaitFor(root, animation);
      Add<EndBattleStateMachine>(root, casting);
    }
    WaitFor(root, description);
    WaitFor(root, reactions);
  }
  for (const Ref<Machine>& machine : receiving) Add<EndBattleStateMachine>(root, machine);
  MarkParticipants(root, entry, cast, Inactive);
  Set(root, caster->OccupantBindings->IsCasting, false);
  // Must mirror the call in AnimateCaster, under the same condition, or the field would stay dark.
  if (IsHighlightRequired(entry, cast)) Highlight(root, cast, false);
}

// castingShown_ remembers the side set last, so casts of the same side in a row do not add steps
// for all the slots again.
void BattleTimelineBuilder::ShowWhoCasts(Machine& root, Team team) {
  Set(root, stage_.CastingTeam, team);
  if (castingShown_ == team) return;
  castingShown_ = team;
  for (const Ref<BattleTeam>& side : {Wave().Attackers, Wave().Defenders}) {
    for (const auto& [place, slot] : side->Slots) {
      Set(root, slot->OccupantBindings->IsTeamCasting, side->Type == team);
      Set(root, slot->Bindings->IsTeamCasting, side->Type == team);
    }
  }
}

// Returned without being started, which is left to AddCast. CurrentSkill is emptied since there is
// just a title here, and AnimateCaster may have left a skill in it.
Ref<BattleAnimationStateMachine> BattleTimelineBuilder::DescribeSkill(const BattleLogEntry& entry,
                                                                      const Cast& cast) {
  const bool isSpecial = SettingsOf(cast.skillInfo).animation == SkillAnimationTypes::Special;
  const auto description = New<Machine>();
  Set(*description, stage_.CurrentSkill, {});
  Set(*description, stage_.SkillText, TitleOf(entry, cast));
  Add<PlayAnimatorState>(*description, *stage_.skillAnimationRoot, "battle-skill-reveal");
  Add<WaitForTimeState>(*description,
                        GameDefinitions::GlobalSettingAsFloat(
                            isSpecial ? GlobalSettings::AnimationPreSpecialSkillCastDelay
                                      : GlobalSettings::AnimationPreSkillCastDelay));
  Add<PlayAnimatorState>(*description, *stage_.skillAnimationRoot, "battle-skill-reveal-reverse");
  return description;
}

Ref<BattleAnimationStateMachine> BattleTimelineBuilder::AnimateCaster(Machine& root,
                                                                      const BattleLogEntry& entry,
                                                                      const Cast& cast,
                                                                      Slot& caster) {
  // Added to root before the animation starts, so the camera has moved in by then.
  if (IsHighlightRequired(entry, cast)) Highlight(root, cast, true);
  const Settings& settings = SettingsOf(cast.skillInfo);
  const bool isBasic = IsBasic(cast);
  const Handle<SceneObject> panel =
      isBasic ? caster.OccupantBindings->BasicAttackRoot : caster.OccupantBindings->SkillRoot;
  // Without skill info SkillOf gives 0, so the use of skillInfo below depends on Entities having
  // nothing under 0.
  const bool isNamed = panel && GameDefinitions::Entities[Entities(SkillOf(cast))];
  const auto animation = New<Machine>();
  Ref<Machine> info;
  if (isNamed) {
    const auto skill = New<BattleSkill>(Entities(SkillOf(cast)), cast.skillInfo->level, 0, 0, true);
    Set(*animation, caster.OccupantBindings->Skill, skill);
    info = New<Machine>();
    if (!isBasic) {
      Set(*animation, stage_.CurrentSkill, skill);
      Set(*animation, stage_.SkillText, TitleOf(entry, cast));
      Add<PlayAnimatorState>(*info, *stage_.skillAnimationRoot, "battle-skill-reveal");
    }
    Add<PlayAnimatorState>(*info, *panel,
                           isBasic ? "battle-monster-attack-name" : "battle-monster-skill-name");
    Start(*animation, info);
  }
  PlayFigure(*animation, caster, AnimationName(settings.animation));
  // Queued behind the figure's animation in the same machine, so the names stay while it plays.
  if (isNamed) {
    Add<PlayAnimatorState>(*animation, *panel,
                           isBasic ? "battle-monster-attack-hide" : "battle-monster-skill-hide");
    if (!isBasic) {
      Add<PlayAnimatorState>(*animation, *stage_.skillAnimationRoot, "battle-skill-reveal-reverse");
    }
  }
  // Started in root and not awaited, unlike the receiver's particles in AddReaction.
  if (!isBasic) EmitParticles(root, settings, ImageTypes::Attack, caster);
  WaitFor(*animation, info);
  Start(root, animation);
  return animation;
}

// AddCast calls this for the way there and again for the way back, and both must choose the same
// target: the last receiver on the enemy side. False means that no step was added, which AddCast
// needs for its pace. Commanders, casts without an enemy receiver on the field and skills whose
// settings lack moveToTarget stay where they are.
bool BattleTimelineBuilder::MoveCaster(Machine& root, const Cast& cast, Slot& caster,
                                       bool isGoing) {
  const auto& targets = caster.Team == Team::Attackers ? cast.defenderReceiverSquadGridTypes
                                                       : cast.attackerReceiverSquadGridTypes;
  const Team enemies = caster.Team == Team::Attackers ? Team::Defenders : Team::Attackers;
  Slot* target = targets.empty() ? nullptr : Find(enemies, targets.back());
  if (caster.Place == SquadGridTypes::Commander || !target ||
      !SettingsOf(cast.skillInfo).moveToTarget) {
    return false;
  }
  Vector3 from = caster.OccupantPosition, to = target->AttackerPosition;
  if (!isGoing) std::swap(from, to);
  Add<MoveTargetToPositionState>(
      root, from, to, caster.AnimationRoot->GetTransform(),
      MoveTargetToPositionState::Curves::All(stage_.monsterSkillCastMoveCurve), kWorld);
  return true;
}

// A killing blow is highlighted even if basic: 40 troops to 0 is, 40 to 12 is not. Other casts
// need a skill with subtypes that is not basic. The start and the end of a highlight both ask
// here, so the answer must not change while a cast is added.
bool BattleTimelineBuilder::IsHighlightRequired(const BattleLogEntry& entry,
                                                const Cast& cast) const {
  if (IsExternal(entry) || cast.outcomes.empty()) return false;  // it has missed
  const bool kills = std::ranges::any_of(cast.outcomes, [](const Outcome& outcome) {
    return outcome.stat && outcome.stat->type == Stats::TroopCount && outcome.stat->after == 0;
  });
  return kills || (cast.skillInfo && !cast.skillInfo->subType.empty() && !IsBasic(cast));
}

/// Darkens the field and takes the camera closer, or undoes both.
void BattleTimelineBuilder::Highlight(Machine& root, const Cast& cast, bool isStarting) {
  // In a siege everybody has gone on, the camera, too.
  const Vector3 origin = Wave().HasAdvanced ? stage_.siegeOffset : Vector3();
  Vector2 low, high;
  for (const Slot* slot : ParticipantsOf(cast)) {
    // Taking the siege offset off gives places as seen from the resting view; it is added again to
    // the camera below.
    const Vector3 place = slot->OccupantPosition - origin;
    // Depth becomes the second coordinate, so a fighter at (3, 0, 2) counts as x 3 and y 2 for the
    // camera.
    const Vector2 at{place.x, place.z};
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  const Vector3 centre((low + high) / 2);
  Transform& camera = stage_.animationCamera->GetTransform();
  // The camera itself does not move while the timeline is built, hence origin is added for an
  // advance that is just a step so far.
  const Vector3 rest = camera.LocalPosition() + origin, close = rest + stage_.zoomOffset;
  const auto& focus = stage_.cameraFocusMoveCurve;
  // Share of the way to the centre that the focus curve covers. If it ends at 0.5 and the centre
  // is at x 4, with no x in zoomOffset, the way in aims at 4 and stops at 2; the way out starts at
  // 2, aims at -2 and stops halfway at 0. The return to rest thus hangs on the curve's end value.
  const float reached = focus.keys.empty() ? 0 : focus.keys.back().value;
  Add<PlayAnimatorState>(root, *stage_.screenDarkenRoot, isStarting ? "darken-in" : "darken-out");
  Add<MoveTargetToPositionState>(
      root, isStarting ? rest : close + centre * reached,
      isStarting ? close + centre : rest - centre * reached, camera,
      MoveTargetToPositionState::Curves{focus, focus, stage_.cameraZoomCurve}, kLocal);
}

// Called with Active at the start and Inactive at the end of a cast; just the first starts
// machines, which AddCast ends itself. The caster is passed over, having his own mark, unless he
// is external.
std::vector<Ref<BattleAnimationStateMachine>> BattleTimelineBuilder::MarkParticipants(
    Machine& root, const BattleLogEntry& entry, const Cast& cast,
    BattleGridSlotHighlightState state) {
  std::vector<Ref<Machine>> receiving;
  const std::vector<Slot*> participants = ParticipantsOf(cast);
  if (IsHighlightRequired(entry, cast)) {
    for (Slot* slot : participants) Add<RaiseFighterState>(root, *slot, state == Active);
  }
  for (Slot* slot : participants) {
    if (slot == Find(cast.caster) && !IsExternal(entry)) continue;
    if (state == Active) receiving.push_back(MarkPlace(root, *slot, "receiving"));
    Set(root, slot->OccupantBindings->IsTargeted, state != Inactive);
    // In the closing pass a fighter killed by this cast is Dead already, and Inactive would wipe
    // that out.
    if (parsed_.Of(slot->Bindings->Highlight) != Dead) Set(root, slot->Bindings->Highlight, state);
  }
  return receiving;
}

// Answers with an empty Ref when the settings give no image, or its asset does not load or holds
// no particle system. Otherwise the emitter is kept in the fighter's table, so that later casts
// find it there without loading and cloning.
Ref<BattleAnimationStateMachine> BattleTimelineBuilder::EmitParticles(Machine& machine,
                                                                      const Settings& settings,
                                                                      ImageTypes image,
                                                                      Slot& slot) {
  const std::int32_t effect = settings.Images[image];
  if (effect == 0) return {};
  Handle<ParticleSystem>& emitter = slot.ParticleSystems[effect];
  if (!emitter) {
    const auto prefab = BundleRegistry::LoadAsset<SceneObject>(effect);
    if (!prefab) return {};
    const SceneObject& shown = SceneObject::Clone(*prefab, &slot.ParticleRoot->GetTransform());
    // Done at cloning, as flipping x again on a later use would turn it back.
    if (settings.orientationLocked && slot.Team == Team::Defenders) {  // they look to the left
      shown.GetTransform().SetLocalScale(shown.GetTransform().LocalScale() * Vector3{-1, 1, 1});
    }
    emitter = shown.GetInChildren<ParticleSystem>();
    if (!emitter) return {};
  }
  const auto particles = New<Machine>();
  Add<EmitParticleState>(*particles, *emitter);
  Start(machine, particles);
  return particles;
}
