/*
 * Turns a step of the server's battle record into texts, colour and alignment for display. The
 * constructor runs again for each child, so the tree keeps its shape and order.
 */
#include "model/battles/BattleLogEntry.h"

#include "enums/BattleLogColourTypes.h"
#include "enums/BattleLogInfoTypes.h"

namespace {

Colour ColourOf(BattleLogColourTypes role) {
  switch (role) {
    case BattleLogColourTypes::Heading:
      return {1, 1, 0};
    case BattleLogColourTypes::Highlight:
      return {0, 1, 0};
    case BattleLogColourTypes::Enemy:
      return {1, 0, 0};
    default:
      return {};
  }
}

bool IsHeadline(BattleLogInfoTypes type) {
  using enum BattleLogInfoTypes;
  return type == Round || type == RunStartupSkills || type == RunBaseDefenses;
}

OptionallyLocalisedString TextOf(const OptionalRecord<Server::OptionallyLocalisedString>& record) {
  return record ? OptionallyLocalisedString(*record) : OptionallyLocalisedString();
}

}  // namespace

// The alignment is chosen from the member type, which is declared first and therefore set by then.
BattleLogEntry::BattleLogEntry(Server::BattleLogEntry record)
    : type(record.type),
      logMessage(TextOf(record.output)),
      animationMessage(TextOf(record.outputAnim)),
      skillCasts(std::move(record.battleAnimationSkillCasts)),
      colour(ColourOf(record.colour)),
      alignment(IsHeadline(type) ? TextAlignment::UpperCentre : TextAlignment::UpperLeft) {
  // The record is the constructor's own copy, so the children can be moved out of it.
  children.reserve(record.children.size());
  for (Server::BattleLogEntry& child : record.children) children.emplace_back(std::move(child));
}
