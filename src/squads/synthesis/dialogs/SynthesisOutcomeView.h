#pragma once

#include "assets/BindableAsset.h"
#include "definitions/EffectDefinitions.h"
#include "squads/synthesis/dialogs/SynthesisOutcome.h"
#include "ui/pages/GuiPageContent.h"

class Sprite;

/// Tells the player what came of a synthesis, on whatever page it stands. A failed one he can try
/// again for premium currency, or give up.
class SynthesisOutcomeView : public GuiPageContent {
 public:
  Bindable<bool> Success, CanRetry;
  Bindable<bool> IsPromotion;                       ///< the card has become a better variant
  BindableAsset<Sprite> VariantImage;               ///< of that
  Bindable<Ref<BattleSkill>> Skill;                 ///< that was raised or replaced, if any
  Bindable<std::vector<EffectDefinition>> Effects;  ///< of its new level
  Bindable<bool> WillUnlock;                        ///< its new level opens another slot
  Bindable<int> SoulsGained;
  Bindable<ResourceAmount> RetryCost;
  Bindable<int> RetryChancePercent;

  void RetrySynthesis();
  void CancelSynthesis();
  /// To where the player came from.
  void Leave();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void Tell(const SynthesisOutcome& outcome);
  bool IsInDialog() const;
  void TellGain();
  void TellRetry(const SynthesisAttempt& attempt);
  void CheckOffer();
  void Retry();
  void OnResult(const SynthesisAttempt& attempt, SynthesisResult result);
  void OnNoResult();

  SynthesisAttempt attempt_;  // that the player hears of
  bool isRetrying_ = false;   // and waits for the result
};
