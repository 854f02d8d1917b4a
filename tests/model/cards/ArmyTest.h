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
  static constexpr auto kToad = Monsters(10), kWolf = Monsters(11), kPaleWolf = Monsters(13),
                        kCrow = Monsters(12);
  static constexpr auto kWild = MonsterTypes(1), kBog = MonsterTypes(2);
  static constexpr auto kReeve = Commanders(21);

  ArmyTest() {
    Server::UpdateInventoryState nothing;
    for (const auto& [id, card] : Cards().GetMonsters(Group::Real)) {
      nothing.cardsRemoved.push_back(id);
    }
    for (const auto& [id, card] : Cards().GetCommanders(Group::Real)) {
      nothing.cardsRemoved.push_back(id);
    }
    server.Push(nothing);
    server.Push(Server::UpdateSquadStates{.reset = true});
    server.Push(Server::UpdateGameDefinitions{
        .monsters = {Kind(kToad, kBog, Rarities::Common, 3), Kind(kWolf, kWild, Rarities::Rare, 4),
                     Kind(kPaleWolf, kWild, Rarities::Rare, 7, kWolf),
                     Kind(kCrow, kWild, Rarities::Uncommon, 5)}});
    Set({{GlobalSettings::StaminaCapInventory, "100"},
         {GlobalSettings::StaminaCapSquad, "120"},
         {GlobalSettings::StaminaLowLevelThreshold, "10"},
         {GlobalSettings::StaminaXCoefficient, "60"},
         {GlobalSettings::StaminaYCoefficient, "0"},
         {GlobalSettings::StaminaZCoefficient, "10"},
         {GlobalSettings::StaminaHighLevelBase, "10"}});
  }

  static Server::MonsterDefinition Kind(Monsters id, MonsterTypes race, Rarities rarity, int cost,
                                        Monsters variantOf = {}) {
    return {
        .uniqueId = id,
        .rarity = rarity,
        .type = race,
        .statCost = cost,
        .statRange = 2,
        .statAttack = 100,
        .statSiege = 10,
        .variant = variantOf == Monsters() ? MonsterVariantTypes() : MonsterVariantTypes::VariantA,
        .variantBase = variantOf};
  }
  void Set(const std::vector<std::pair<GlobalSettings, std::string>>& settings) {
    Server::UpdateGameDefinitions rules;
    for (const auto& [type, value] : settings) {
      rules.globalSettings.push_back({.type = type, .value = value});
    }
    server.Push(rules);
  }

  static CardInventoryState& Cards() { return *CardInventoryState::Instance; }
  static SquadState& Squads() { return *SquadState::Instance; }

  static Server::Card Card(const std::string& id, Monsters kind, int level = 1, int troops = 0) {
    return {.id = id,
            .cardId = std::int32_t(kind),
            .lastStaminaUpdate = In(0),
            .statTroopCount = troops,
            .statStamina = 50,
            .statLevel = level};
  }
  static Server::Card Card(const std::string& id, Commanders kind, CommanderStates state = {}) {
    return {.id = id,
            .cardId = std::int32_t(kind),
            .isCommander = true,
            .commanderState = state,
            .statLevel = 1};
  }
  Ref<Monster> Own(const Server::Card& card) {
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    return Cards().GetMonsters(Group::Real)[*card.id];
  }
  Ref<Squad> Own(const Server::Squad& squad) {
    server.Push(Server::UpdateSquadStates{.squads = {squad}});
    return Squads().Squads[squad.squadId];
  }
};
