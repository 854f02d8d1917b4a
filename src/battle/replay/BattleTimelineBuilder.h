#pragma once

#include "battle/field/BattleField.h"
#include "battle/replay/BattleStage.h"
#include "battle/replay/BindableStates.h"
#include "battle/replay/TimelineStates.h"

struct BattleSkillAnimationSettingsDefinition;
enum class ImageTypes : std::int32_t;

/// A moment that the timeline marks.
struct BattleBookmark {
  enum class Kind { AttackerMonsterDeath, DefenderMonsterDeath, NewRound, Siege };
  Kind kind;
  const BattleStep* after;  // the mark stands where this step ends
};

/// Turns the logs of a fight, one for each wave, into the timeline of its replay. Everything is
/// made here, before the first step is played; the replay only runs along it.
///
/// What a log says of places where nobody stands is left out.
class BattleTimelineBuilder {
 public:
  BattleTimelineBuilder(BattleStage& stage, BattleField& field) : stage_(stage), field_(field) {}

  /// Every log has all that happened. Answers with the predicted length in seconds.
  float Build(const std::vector<Ref<BattleLog>>& logs, BattleAnimationStateMachine& root);

  std::vector<BattleWave> Waves;
  std::vector<BattleBookmark> Bookmarks;

 private:
  using Machine = BattleAnimationStateMachine;
  using Team = BattleSquadLayout::Team;
  using Cast = Server::BattleAnimationSkillCast;
  using Outcome = Server::BattleAnimationSkillCastOutcome;
  using Participant = Server::BattleAnimationParticipant;
  using Settings = BattleSkillAnimationSettingsDefinition;
  using Slot = BattleGridSlot;

  template <class State, class... Args>
  static BattleStep& Add(Machine& machine, Args&&... args) {
    machine.BattleSteps.push_back(
        std::make_unique<BattleStep>(std::make_unique<State>(std::forward<Args>(args)...)));
    return *machine.BattleSteps.back();
  }
  template <class T>
  BattleStep& Set(Machine& machine, Bindable<T>& cell, std::type_identity_t<T> value) {
    return Add<SetBindableValueState<T>>(machine, parsed_, cell, std::move(value));
  }
  /// Starts a machine that has its steps already, or gets them later.
  static void Start(Machine& parent, const Ref<Machine>& child);
  static void WaitFor(Machine& machine, const Ref<Machine>& child);
  static void Show(Machine& machine, const Slot& slot, bool visible, bool hudVisible);
  /// Marks a place on the ground until it is ended.
  static Ref<Machine> MarkPlace(Machine& parent, const Slot& slot, const std::string& animation);
  static void PlayFigure(Machine& machine, const Slot& slot, const std::string& animation);

  // The whole
  void AddWave(const Ref<BattleLog>& log, Machine& root);
  void AddArrival(Machine& root);
  void AddEntry(Machine& root, const BattleLogEntry& entry);
  void AddPhase(Machine& root, const BattleLogEntry& entry);
  void AddBanner(Machine& machine, BattleLogInfoTypes type, Team casting, const std::string& text,
                 const char* animation);
  void AddDeparture(Machine& root);
  void AddVictory(Machine& root);
  void HideAtFirst(Machine& root);
  void PlayIdleCamera(Machine& machine);

  // A cast
  void AddCast(Machine& root, const BattleLogEntry& entry, const Cast& cast);
  void ShowWhoCasts(Machine& root, Team team);
  Ref<Machine> DescribeSkill(const BattleLogEntry& entry, const Cast& cast);
  Ref<Machine> AnimateCaster(Machine& root, const BattleLogEntry& entry, const Cast& cast,
                             Slot& caster);
  bool MoveCaster(Machine& root, const Cast& cast, Slot& caster, bool isGoing);
  void Highlight(Machine& root, const Cast& cast, bool isStarting);
  bool IsHighlightRequired(const BattleLogEntry& entry, const Cast& cast) const;
  std::vector<Ref<Machine>> MarkParticipants(Machine& root, const BattleLogEntry& entry,
                                             const Cast& cast, BattleGridSlotHighlightState state);
  /// None for a skill without such an effect.
  Ref<Machine> EmitParticles(Machine& machine, const Settings& settings, ImageTypes image,
                             Slot& slot);

  // What it does to those who are hit
  Ref<Machine> AddReactions(Machine& root, const BattleLogEntry& entry, const Cast& cast);
  void AddReaction(Machine& machine, const BattleLogEntry& entry, const Outcome& outcome,
                   Slot& slot);
  Ref<Machine> Hit(Machine& machine, const Cast& cast, const Outcome& outcome, Slot& slot);
  Ref<Machine> DestroyBuilding(Machine& machine, const Outcome& outcome);
  void Die(Machine& hit, Slot& slot, std::vector<Ref<Machine>>& awaited);
  Ref<Machine> Revive(Machine& machine, Slot& slot);
  std::vector<const BattleStep*> TellOutcome(Machine& machine, const Outcome& outcome, Slot& slot);
  void ShowOutcome(Machine& machine, const Outcome& outcome, Slot& slot);
  void CountEffect(Machine& machine, const Outcome& outcome, Slot& slot);
  void EndEffects(Machine& machine, Slot& slot);
  /// All that a cast leaves behind, without showing how.
  void CountOutcomes(Machine& root, const Cast& cast);
  void MarkDeath(Machine& machine, Slot& slot);

  // A siege, and whole sides on the move
  void MoveTeam(Machine& root, Team team, Vector3 way, const Curve& curve, float interval,
                bool isNearestFirst);
  void AddSiegeAdvance(Machine& root);
  void ClearTheWay(Machine& root);
  void FindSiegeTarget();
  void PrepareSiegeTarget(Machine& root);

  // Lookups
  BattleWave& Wave() { return Waves.back(); }
  const BattleWave& Wave() const { return Waves.back(); }
  /// Null where nobody stands.
  Slot* Find(Team team, SquadGridTypes place) const;
  Slot* Find(const OptionalRecord<Participant>& participant) const;
  std::vector<Slot*> ParticipantsOf(const Cast& cast) const;
  static const Settings& SettingsOf(const OptionalRecord<Server::BattleSkillInfo>& skill);
  bool IsExternal(const BattleLogEntry& entry) const;
  bool HasParsed(BattleLogInfoTypes type) const { return Wave().LogTypes.contains(type); }

  BattleStage& stage_;
  BattleField& field_;
  ParsedValues parsed_;
  std::size_t waveCount_ = 0;
  Team casting_{};       // whom the timeline named last
  Team castingShown_{};  // whose places it lit last
};
