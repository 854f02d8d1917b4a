#include "squads/synthesis/dialogs/SynthesisAnimationPage.h"

#include "engine/animation/Animator.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"

MEMBERS(SynthesisAnimationPage, MainAnimator, SourceCard, DestinationCard, SourceSkill,
        DestinationSkill, Skip)

void SynthesisAnimationPage::OnShow(const GuiPageParameters& parameters) {
  if (const auto* outcome = parameters.As<SynthesisOutcome>()) Play(*outcome);
}

void SynthesisAnimationPage::Play(const SynthesisOutcome& outcome) {
  // The player may not have it any more.
  const Ref<Monster> sacrifice = Monster::CopyOf(*outcome.Attempt.Sacrifice);
  SourceCard = Ref<Card>(sacrifice);
  SourceSkill = sacrifice->Skills.empty() ? nullptr : sacrifice->Skills.front();
  DestinationCard = Ref<Card>(outcome.Attempt.Card);
  DestinationSkill = outcome.Attempt.Skill();
  MainAnimator->Play(outcome.Result == SynthesisResult::Success ? "success" : "failure");
}

void SynthesisAnimationPage::Skip() { MainAnimator->Advance(MainAnimator->State().length); }
