/*
 * Reports trigger names to TutorialFacts. The plain trigger does so when enabled, the player's
 * variant again with each update, and the entity's variant searches the tutorials for one that
 * fits its building.
 */
#include "tutorial/FTUETrigger.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Members.h"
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
    if (isShown) Trigger(triggerName, entity->Type);
  });
}

void FTUEEntityNameTrigger::Trigger(std::string_view name, Entities building) {
  const auto tutorials = GetValues(GameDefinitions::FTUETutorialDefinitions);
  const auto found = std::ranges::find_if(tutorials, [&](const auto& tutorial) {
    const std::string_view trigger = tutorial->trigger;
    // What follows the prefix is hashed and compared with the building's number: for the name
    // "Built", the trigger "BuiltFarm" fits the building whose number is the CRC of "Farm". No
    // table of names is needed.
    return trigger.starts_with(name) &&
           Entities(CRCUtils::GenerateInt(trigger.substr(name.size()))) == building;
  });
  if (found != tutorials.end()) TutorialFacts::FTUETriggerEvent((*found)->trigger);
}
