#pragma once

#include "assets/BindableAsset.h"
#include "squads/synthesis/dialogs/SynthesisOutcome.h"
#include "ui/pages/GuiPageContent.h"

class Animator;

/// Plays a synthesis: one card is given up for the other, and then the player sees what came of it.
class SynthesisAnimationPage : public GuiPageContent {
 public:
  Handle<Animator> MainAnimator;  ///< its states are called "success" and "failure"

  Bindable<Ref<Card>> SourceCard, DestinationCard;  ///< the first is given up for the other
  Bindable<Ref<BattleSkill>> SourceSkill, DestinationSkill;
  BindableAsset<Sprite> SourceFigure;  ///< as it stands in battles

  /// To the end of the animation.
  void Skip();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void Play(const SynthesisOutcome& outcome);
};
