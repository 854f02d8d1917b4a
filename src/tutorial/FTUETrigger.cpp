#include "tutorial/FTUETrigger.h"

#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "enums/Entities.h"
#include "model/player/PlayerState.h"
#include "ui/pages/TutorialFacts.h"
#include "views/entities/EntityView.h"

MEMBERS(FTUETrigger, triggerName, SetName)
MEMBERS(FTUEPlayerUpdateTrigger)
MEMBERS(FTUEEntityNameTrigger, entity)

void FTUETrigger::SetName(const std::string& name) {
  if (name.empty()) return;
  triggerName = name;
  TutorialFacts::FTUETriggerEvent(name);
}

void FTUEPlayerUpdateTrigger::OnEnable() {
  Listen(PlayerState::_onUpdateMe, [this] { SetName(triggerName); });
  FTUETrigger::OnEnable();
}

void FTUEEntityNameTrigger::OnEnable() {
  Listen(entity->ManagedItemRefreshed, [this](bool isShown) {
    if (isShown) TutorialFacts::FTUETriggerEvent(triggerName + EnumName(*entity->Type));
  });
}
