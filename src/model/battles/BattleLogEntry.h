#pragma once

#include <vector>

#include "engine/drawing/TextLayout.h"
#include "protocol/BattleLog.h"
#include "texts/OptionallyLocalisedString.h"

/// A step of a battle and the steps that it is made of.
struct BattleLogEntry {
  explicit BattleLogEntry(Server::BattleLogEntry record);

  BattleLogInfoTypes type;
  std::vector<BattleLogEntry> children;
  OptionallyLocalisedString logMessage;        // in the written log
  OptionallyLocalisedString animationMessage;  // in the replay
  std::vector<Server::BattleAnimationSkillCast> skillCasts;
  Colour colour;
  TextAlignment alignment;  // headlines stand in the middle
};
