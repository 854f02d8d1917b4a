/*
 * Shows what a synthesis attempt gave and, after a failure that allows it, offers another try for
 * a price. Tell takes the outcome from the page parameters into attempt_, and TellGain and
 * TellRetry fill the bindables from there; TellGain runs again when cards, entities or resources
 * change. A retry passes the gold check and goes to SynthesisState, whose answer comes back
 * through OnResult or OnNoResult. isRetrying_ marks that this view has to handle that answer.
 */
#include "squads/synthesis/dialogs/SynthesisOutcomeView.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/ImageTypes.h"
#include "enums/Strings.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/Synthesis.h"
#include "model/entities/EntityState.h"
#include "model/player/PlayerState.h"
#include "model/store/SpendGate.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/MenuSystem.h"
#include "views/skills/SkillView.h"

MEMBERS(SynthesisOutcomeView, Success, CanRetry, IsPromotion, VariantImage, Skill, Effects,
        WillUnlock, SoulsGained, RetryCost, RetryChancePercent, RetrySynthesis, CancelSynthesis,
        Leave)

void SynthesisOutcomeView::OnEnable() {
  Listen(SynthesisState::_onResult, &SynthesisOutcomeView::OnResult);
  Listen(SynthesisState::_onNoResult, &SynthesisOutcomeView::OnNoResult);
  Listen(EntityState::EntitiesUpdated, &SynthesisOutcomeView::CheckOffer);
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &SynthesisOutcomeView::TellGain);
  ListenWhileOpen(EntityState::EntitiesUpdated, &SynthesisOutcomeView::TellGain);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &SynthesisOutcomeView::TellGain);
}

void SynthesisOutcomeView::OnShow(const GuiPageParameters& parameters) {
  if (const auto* outcome = parameters.As<SynthesisOutcome>()) Tell(*outcome);
}

void SynthesisOutcomeView::Tell(const SynthesisOutcome& outcome) {
  // The reference is to attempt_, not to the parameters, because later updates call TellGain
  // without them.
  const SynthesisAttempt& attempt = attempt_ = outcome.Attempt;
  Success = outcome.Result == SynthesisResult::Success;
  CanRetry = outcome.Result == SynthesisResult::FailureWithRetry;
  IsPromotion = Success && attempt.IsPromotion;
  TellGain();
  // After TellGain, since the cost is reckoned from the Skill that it sets.
  if (CanRetry) TellRetry(attempt);
}

/// The result may come before the card's new skill and the souls.
void SynthesisOutcomeView::TellGain() {
  // Updates can come before any outcome was told, and then there is no card.
  if (!attempt_.Card) return;
  const Monster& card = *attempt_.Card;
  Skill = attempt_.Skill();
  SoulsGained = attempt_.SoulsGained();
  // Null after a failure, so Effects is emptied and WillUnlock is false, while Skill keeps what
  // the attempt gives.
  const Ref<BattleSkill> skill = Success ? *Skill : nullptr;
  Effects = skill ? SkillView::EffectsOf(card, *skill) : std::vector<EffectDefinition>();
  WillUnlock = skill && skill->ActiveSlot == 0 && card.LevelUnlocksSkill(skill->Level());
  const Ref<MonsterDefinition> kind = card.Definition();
  const auto variant = kind ? GameDefinitions::MonsterVariantTypes[kind->Variant] : nullptr;
  constexpr std::int32_t kBetter = CRCUtils::GenerateInt("icons/upgrade");
  // Zero stands for no image: a missing definition, variant or picture ends in the upgrade icon.
  const std::int32_t image = variant ? variant->Images[ImageTypes::Variant] : 0;
  VariantImage.SetCRC(image != 0 ? image : kBetter);
}

/// By the sacrifice, as the first try. What is charged, the server decides.
void SynthesisOutcomeView::TellRetry(const SynthesisAttempt& attempt) {
  // Card and Sacrifice must both be set by now, as they are dereferenced.
  const Monster& measure = *attempt.Sacrifice;
  const bool acquire = attempt.Type == SynthesisType::Acquire;
  // If the sacrifice has no skills, the attempt's own skill takes its place in the chance.
  const Ref<BattleSkill> boosting = measure.Skills.empty() ? *Skill : measure.Skills.front();
  const float chance = acquire ? Synthesis::AcquireChance(*attempt.Card, boosting.get(), true, 1)
                               : Synthesis::EnhanceChance(*attempt.Card, true, 1);
  // Rounded up, so a chance of 0.251 is shown as 26 and a tiny one not as 0.
  RetryChancePercent = ToInt(std::ceil(chance * 100));
  const int level = Synthesis::LevelForCost(Skill.Value().get(), attempt.Card.get());
  RetryCost = Synthesis::Cost(level, measure.CardRarity,
                              {.acquire = acquire, .premium = true, .retry = true});
}

/// Research may have made another try useless.
void SynthesisOutcomeView::CheckOffer() {
  if (!SynthesisState::Instance->Attempt()) CanRetry = false;
}

void SynthesisOutcomeView::RetrySynthesis() {
  if (!CanRetry) return;
  SpendGate::CanAffordOrPromptForGold({RetryCost},
                                      StringTable::GetString(Strings::SYNTHESIS_FAILED_RETRY),
                                      {this, &SynthesisOutcomeView::Retry});
}

void SynthesisOutcomeView::Retry() {
  // Set before the request goes out, as OnResult and OnNoResult go by it. In the dialog it stays
  // false, since the dialog closes and leaves the answer to others.
  isRetrying_ = !IsInDialog();
  if (IsInDialog()) Leave();  // what opened it will open it anew
  SynthesisState::Instance->Retry();
}

/// The page that plays it covers whoever would show the result.
void SynthesisOutcomeView::OnResult(const SynthesisAttempt& attempt, SynthesisResult result) {
  // The flag is taken down at once, so one retry handles one result and those of other attempts
  // pass by.
  if (!std::exchange(isRetrying_, false)) return;
  SynthesisOutcome{attempt, result}.Show();
  // After Show, because Tell would turn the offer on again if it runs within that call.
  CanRetry = false;  // once is enough
}

void SynthesisOutcomeView::OnNoResult() {
  // Without a result there is nothing to play, so the waiting page goes back.
  if (std::exchange(isRetrying_, false)) Leave();
}

void SynthesisOutcomeView::CancelSynthesis() {
  SynthesisState::Instance->Cancel();
  Leave();
}

bool SynthesisOutcomeView::IsInDialog() const { return ParentPage().Type() == PageType::Dialog; }

void SynthesisOutcomeView::Leave() {
  if (IsInDialog()) {
    DialogSystem::ClosePages({GuiPageIdentifier::s_dialog_synthesis_retry});
  } else {
    MenuSystem::MoveToPreviousPage();
  }
}
