#pragma once

#include "definitions/Definition.h"
#include "protocol/QuestDefinitions.h"

struct QuestDefinition : Definition<Server::QuestDefinition> {
  using Definition::Definition;
};
struct QuestCategoryDefinition : Definition<Server::QuestCategoryDefinition> {
  using Definition::Definition;
};
struct QuestSetDefinition : Definition<Server::QuestSetDefinition> {
  using Definition::Definition;
};
