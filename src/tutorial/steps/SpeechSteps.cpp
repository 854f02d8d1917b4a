// The guide speaks.
#include "core/scenes/TriggeredEvent.h"
#include "enums/FTUECommandTypes.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuideObjects.h"
#include "tutorial/guide/GuidedHideable.h"

namespace {

void Say(const GuidedProcess& step, GuideSpeech& speech) {
  const FTUECommandDefinition& command = step.instruction;
  const std::string text = command.LocalisedString();
  speech.Say(text.empty() ? command.sceneElementName : text, UIPosition(command.positionIndex));
}

/// Stays until it is removed, or says something else.
Task ShowStaticPUD(GuidedProcess& step) {
  const GuideObjects& guide = step.Guide();
  Say(step, step.instruction.mapTargetIndex == 1 ? *guide.otherSpeech : *guide.speech);
  co_await step.Pause();
}

Task RemoveStaticPUD(GuidedProcess& step) {
  step.Guide().RemoveStaticPUD();
  co_await step.Pause();
}

/// Until the player has tapped on it.
Task ShowAdvancePUD(GuidedProcess& step) {
  GuideSpeech& speech = *step.Guide().advanceSpeech;
  const Handle<TriggeredEvent> tap = speech.Object().Get<TriggeredEvent>();
  Say(step, speech);
  bool isTapped = false;
  tap->OnTriggered += {&step, [&isTapped] { isTapped = true; }};
  co_await GuidedHideable::WaitForLoadingComplete();
  const bool wasCovered = FTUEManager::Instance->IsUIOverlayWanted();
  const GuidedHideable pages(step.processor);
  co_await step.WaitForPlayer([&isTapped] { return isTapped; }, GuidedProcess::kLongPause);
  speech.Object().SetActive(false);
  // The cover has come for the guide alone where the player could use the pages.
  if (!wasCovered) FTUEManager::Instance->SetUIOverlay(false);
}

const GuidedSteps kSteps{{FTUECommandTypes::ShowStaticPUD, ShowStaticPUD},
                         {FTUECommandTypes::RemoveStaticPUD, RemoveStaticPUD},
                         {FTUECommandTypes::ShowAdvancePUD, ShowAdvancePUD}};

}  // namespace
