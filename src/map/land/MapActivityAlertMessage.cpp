/*
 * Shows a text while an animation runs once, then destroys its own object. SetAlertType fills in
 * the text and starts that run; being disabled destroys the object sooner.
 */
#include "map/land/MapActivityAlertMessage.h"

#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Text.h"
#include "enums/LabelTypes.h"
#include "texts/StringTable.h"

MEMBERS(MapActivityAlertMessage, message, messageAnimator, animationName)

void MapActivityAlertMessage::SetAlertType(MapActivityAlertTypes type) {
  const Ref<MapActivityAlertDefinition>& alert = GameDefinitions::MapActivityAlerts[type];
  // A type without a definition still plays the animation, with an empty text.
  message->text = alert ? StringTable::GetString(alert->Labels[LabelTypes::Name]) : "";
  StartTask(PlayOnce());
}

void MapActivityAlertMessage::OnDisable() { Object().Destroy(); }

Task MapActivityAlertMessage::PlayOnce() {
  messageAnimator->Play(animationName);
  co_await Until([this] { return messageAnimator->NormalisedTime() >= 1; });
  Object().Destroy();
}
