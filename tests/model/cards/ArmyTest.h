/*
 * Common ground for the card and squad tests. The static helpers build records as the server would
 * send them, and Own gives such a record to the player and returns the client's object for it, so
 * that a test can compare the two.
 */
#pragma once

#include "enums/CommanderStates.h"
#include "enums/Commanders.h"
#include "enums/GlobalSettings.h"
#include "enums/MonsterTypes.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/Monsters.h"
#include "enums/Rarities.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/squads/SquadState.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"

/// For cards and squads: the player has none at first, and there are a few kinds with round
/// figures. A stamina point takes a minute at low levels, two at level 11.
class ArmyTest : public StateTest {
 protected:
  using Group = CardInventoryState::Group;
  // The pale wolf is a variant: a search for kWolf finds it too.
  static constexpr auto kToad = Monsters(10), kWolf = Monsters(11), kPaleWolf = Monsters(13),
                        kCrow = Monsters(12);
  static constexpr auto kWild = MonsterTypes(1), kBog = MonsterTypes(2);
  static constexpr auto kReeve = Commanders(21);

  ArmyTest();

  void Set(const std::vector<std::pair<GlobalSettings, std::string>>& settings);
  static Server::MonsterDefinition Kind(Monsters id, MonsterTypes race, Rarities rarity, int cost,
                                        Monsters variantOf = {});

  static CardInventoryState& Cards() { return *CardInventoryState::Instance; }
  static SquadState& Squads() { return *SquadState::Instance; }

  // The id names this one card, while cardId holds its kind. Stamina is 50 as of now.
  static Server::Card Card(const std::string& id, Monsters kind, int level = 1, int troops = 0) {
    return {.id = id,
            .cardId = std::int32_t(kind),
            .lastStaminaUpdate = In(0),
            .statTroopCount = troops,
            .statStamina = 50,
            .statLevel = level};
  }
  // Monsters and commanders share the cardId field, so isCommander has to be set for the number to
  // be read as a commander's kind.
  static Server::Card Card(const std::string& id, Commanders kind, CommanderStates state = {}) {
    return {.id = id,
            .cardId = std::int32_t(kind),
            .isCommander = true,
            .commanderState = state,
            .statLevel = 1};
  }
  Ref<Monster> Own(const Server::Card& card);
  Ref<Squad> Own(const Server::Squad& squad);
};
