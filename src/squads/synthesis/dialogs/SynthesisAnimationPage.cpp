/*
 * Fills the page's bound cards, skills and figure from a SynthesisOutcome, then starts the
 * animation state that matches its result. Returning to the page or resetting it goes the same way
 * and plays the outcome again.
 */
#include "squads/synthesis/dialogs/SynthesisAnimationPage.h"

#include "engine/animation/Animator.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "engine/world/SpriteRenderer.h"
#include "enums/ImageTypes.h"

MEMBERS(SynthesisAnimationPage, MainAnimator, SourceCard, DestinationCard, SourceSkill,
        DestinationSkill, SourceFigure, Skip)

/// What its figure in battles wears; without one, its card's picture.
static Handle<Sprite> FigureOf(const Card& card) {
  // A card without a figure is a normal case with a fallback below, so a failed load reports no
  // error.
  const auto figure = BundleRegistry::LoadAsset<SceneObject>(card.Images[ImageTypes::Prefab],
                                                             BundleRegistry::Errors::Suppressed);
  const Handle<SceneObject> face = figure ? figure->Find("face") : nullptr;
  if (face) return face->Get<SpriteRenderer>()->sprite;
  return BundleRegistry::LoadAsset<Sprite>(card.Images[ImageTypes::Main]);
}

void SynthesisAnimationPage::OnShow(const GuiPageParameters& parameters) {
  if (const auto* outcome = parameters.As<SynthesisOutcome>()) Play(*outcome);
}

void SynthesisAnimationPage::Play(const SynthesisOutcome& outcome) {
  // The player may not have it any more.
  const Ref<Monster> sacrifice = Monster::CopyOf(*outcome.Attempt.Sacrifice);
  SourceCard = Ref<Card>(sacrifice);
  SourceFigure = FigureOf(*sacrifice);
  SourceSkill = sacrifice->Skills.empty() ? nullptr : sacrifice->Skills.front();
  DestinationCard = Ref<Card>(outcome.Attempt.Card);
  DestinationSkill = outcome.Attempt.Skill();
  MainAnimator->Play(outcome.Result == SynthesisResult::Success ? "success" : "failure");
}

// A whole length forward passes the end from wherever the animation stands: 1 second into a state
// of 4 leads to 5.
void SynthesisAnimationPage::Skip() { MainAnimator->Advance(MainAnimator->State().length); }
