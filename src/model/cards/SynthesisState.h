#pragma once

#include <optional>

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "ui/pages/GlobalSpinner.h"

class BattleSkill;
class Monster;
namespace Server {
struct SynthesisResult;
}

enum class SynthesisType { None, Enhance, Acquire };
enum class SynthesisResult { Success, Failure, FailureWithRetry };

/// One card for another: the server keeps the sacrifice until there is nothing to retry.
struct SynthesisAttempt {
  SynthesisType Type{};
  Ref<Monster> Card;       // as the server has told it last
  Ref<Monster> Sacrifice;  // as it was
  std::string SkillId;     // to raise or to replace; empty where there is none
  bool IsPromotion = false;
  int SoulsBefore = 0;

  int SoulsGained() const;
  /// None where the card has no such skill.
  Ref<BattleSkill> Skill() const;
};

/// Asks the server for a synthesis. One runs at a time, and its cards are busy meanwhile. What is
/// possible, what it costs and how likely it succeeds stands in Synthesis.h.
class SynthesisState : public ServerStateBase<SynthesisState> {
 public:
  /// The last attempt has its result.
  static Global<Event<const SynthesisAttempt&, SynthesisResult>> _onResult;
  /// The server refused it, or the connection broke and nobody knows what came of it.
  static Global<Event<>> _onNoResult;

  /// The army page shows the panel where the player chooses the cards for one.
  Bindable<bool> IsActive;

  bool IsRequesting() const { return bool(waiting_); }
  /// One that runs, or has failed and was not given up yet.
  const std::optional<SynthesisAttempt>& Attempt() const { return attempt_; }

  /// For the page's buttons: asks the player what is to ask about his loss and the price, and then
  /// the server.
  void Begin(SynthesisType type, const Ref<Monster>& card, const Ref<Monster>& sacrifice,
             const Ref<BattleSkill>& skill, bool premium);
  /// Asks the player about what he would lose besides the sacrifice: a favourite card, a skill, its
  /// research. Goes on at once where that is nothing.
  static void Confirm(SynthesisType type, const Ref<Monster>& sacrifice,
                      const Ref<BattleSkill>& skill, const Callback<void()>& confirmed);
  /// Tells the player why, where the cards don't fit; then it answers false.
  bool Request(SynthesisType type, const Ref<Monster>& card, const Ref<Monster>& sacrifice,
               const Ref<BattleSkill>& skill, bool premium);
  /// Once more after a failure: for premium currency, at a better chance. Where that has no use any
  /// more, it tells the player.
  void Retry();
  /// Gives up what could be retried.
  void Cancel();
  /// A failure that the server still remembers from an earlier session.
  void Resume(SynthesisType type, const Ref<Monster>& card, const Ref<Monster>& sacrifice,
              const std::string& skillId);

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void Send(bool premium, int retries);
  void DropUselessOffer();
  void End();
  void OnResult(const Server::SynthesisResult& result);
  void OnAcknowledged(int request);

  std::optional<SynthesisAttempt> attempt_;  // the last one, while it may be retried
  std::optional<AnswerSpinner> waiting_;     // for its result
  int requests_ = 0;
};
