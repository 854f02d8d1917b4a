/*
 * Wraps quest, category and set records, and fills gaps in quests on construction.
 */
#pragma once

#include "definitions/Definition.h"
#include "enums/QuestSets.h"
#include "protocol/QuestDefinitions.h"

struct QuestDefinition : Definition<Server::QuestDefinition> {
  explicit(false) QuestDefinition(Server::QuestDefinition record) : Definition(std::move(record)) {
    // A quest that names no set joins Tharnum.
    if (set == QuestSets()) set = QuestSets::Tharnum;
    // An empty condition lets readers dereference it without a check.
    if (!condition) condition.emplace();  // the goal, which all lists show
  }
};
struct QuestCategoryDefinition : Definition<Server::QuestCategoryDefinition> {
  using Definition::Definition;
};
struct QuestSetDefinition : Definition<Server::QuestSetDefinition> {
  using Definition::Definition;
};
