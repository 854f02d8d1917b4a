#include "tutorial/FTUETrigger.h"

#include "engine/objects/Members.h"

MEMBERS(FTUETrigger, triggerName, SetName)

Global<Event<const std::string&>> FTUETrigger::FTUETriggerEvent;

void FTUETrigger::SetName(const std::string& name) {
  if (name.empty()) return;
  triggerName = name;
  FTUETriggerEvent(name);
}
