// The player drags something, and a hand shows him how.
#include <algorithm>

#include "engine/widgets/Slider.h"
#include "enums/FTUECommandTypes.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/gestures/InputDragHandler.h"
#include "ui/pages/UIElementIdentifier.h"
#include "ui/pages/UIElementRepository.h"
#include "views/production/CardProductionView.h"

namespace {

// Sliders.

/// Up to that part of the slider, which then stands exactly there.
Task SlideTo(GuidedProcess& step, float part) {
  const Handle<Slider> slider =
      &step.Needed<Slider>(step.instruction.sceneElementName + " slider missing.");
  const float target = std::lerp(*slider->minimum, *slider->maximum, part);
  slider->value = slider->minimum;
  GuideObjects& guide = step.Guide();
  guide.ShowSlidableArea(step.instruction.sceneElementName, part);
  const SlidableArea& area = *guide.slidable;
  const auto isReached = [&] { return !slider || slider->value >= target || area.Reached >= part; };
  co_await step.WaitForPlayer(isReached, area, GuidedProcess::kShortPause);
  if (slider) slider->value = target;
  guide.RemoveButtonHighlight();
}

Task SlideUIArea(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForActiveElement();
  co_await SlideTo(step, 1);
  co_await step.Pause();
}

/// So many troops; all that there is room for where the command names no number.
Task SetMonsterProduction(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForActiveElement();
  const float count = float(step.instruction.positionIndex);
  const auto order = step.element->GetInParents<CardProductionView>();
  const float most = order ? float(order->ProductionQueueSize) : 0;
  co_await SlideTo(step, count > 0 && most > 0 ? std::min((count + 0.5f) / most, 1.0f) : 1);
  co_await step.Pause();
}

// Cards.

/// In TestMode, the next OnItemDrop drops it.
Global<Handle<SceneObject>> draggableCard;

/// The hand goes from one element to the other until something is highlighted or removed.
Task AnimatedGuide(GuidedProcess& step) {
  step.ReportElement();
  const std::vector<std::string> names = step.Names(2);
  co_await step.WaitForSceneElement(names[0]);
  const auto card = step.element->GetInParents<InputDragHandler>();
  co_await step.WaitForSceneElement(names[1]);
  step.Guide().ShowAnimatedHand(TouchableArea::Over(names[0]), TouchableArea::Over(names[1]));
  if (FTUEManager::TestMode) draggableCard = card ? Handle(card->Object()) : nullptr;
  co_await step.Pause();
}

bool HasName(const SceneObject& dropped, const std::string& name) {
  const auto identifier = dropped.GetInChildren<UIElementIdentifier>();
  return identifier && identifier->id == name;
}

/// What takes the card is the page's own business.
Task OnItemDrop(GuidedProcess& step) {
  step.ReportElement();
  const std::vector<std::string> names = step.Names(2);
  co_await step.WaitForSceneElement(names[1]);
  step.Needed<InputDropHandler>(step.instruction.sceneElementName + " drop handler missing");
  bool isDropped = false;
  const auto onDropped = [&](SceneObject& dropped, Vector2) {
    isDropped |= HasName(dropped, names[0]);
  };
  Handle<InputDropHandler> target;
  const auto isDone = [&] {
    const Handle<SceneObject> slot = UIElementRepository::GetNamedElement(names[1]);
    const auto present = slot ? slot->Get<InputDropHandler>() : nullptr;
    if (present && present != target) present->Dropped += {&step, onDropped};
    target = present;  // the page may make it anew
    return isDropped;
  };
  co_await step.WaitForPlayer(isDone, GuidedProcess::kLongPause);
  if (!isDropped && draggableCard && target) target->Drop(*draggableCard, {});
  step.Guide().RemoveButtonHighlight();
  co_await step.Pause();
}

const GuidedSteps kSteps{{FTUECommandTypes::SlideUIArea, SlideUIArea},
                         {FTUECommandTypes::SetMonsterProduction, SetMonsterProduction},
                         {FTUECommandTypes::AnimateBetweenPoints, AnimatedGuide},
                         {FTUECommandTypes::OnItemDrop, OnItemDrop}};

}  // namespace
