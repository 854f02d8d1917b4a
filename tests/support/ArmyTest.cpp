/*
 * Prepares a known army for tests of cards and squads. The constructor takes away the monsters,
 * commanders and squads that the client starts with, then pushes a few kinds of monster and fixed
 * stamina rules. Tests add their own cards, squads and settings through Own and Set, which speak
 * to the client by server messages just as the constructor does.
 */
#include "model/cards/ArmyTest.h"

ArmyTest::ArmyTest() {
  Server::UpdateInventoryState nothing;
  for (const auto& [id, card] : Cards().GetMonsters(Group::Real)) {
    // Ids are only gathered here and removed by one message after both loops, so the collections
    // do not change while they are walked through.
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

Server::MonsterDefinition ArmyTest::Kind(Monsters id, MonsterTypes race, Rarities rarity, int cost,
                                         Monsters variantOf) {
  // A kind without variantOf carries the default id there and becomes a plain monster; any other
  // id makes it VariantA of that base.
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

void ArmyTest::Set(const std::vector<std::pair<GlobalSettings, std::string>>& settings) {
  Server::UpdateGameDefinitions rules;
  for (const auto& [type, value] : settings) {
    rules.globalSettings.push_back({.type = type, .value = value});
  }
  server.Push(rules);
}

Ref<Monster> ArmyTest::Own(const Server::Card& card) {
  server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
  // Returns the client's own object, looked up right after the push, so the card must carry an id.
  return Cards().GetMonsters(Group::Real)[*card.id];
}

Ref<Squad> ArmyTest::Own(const Server::Squad& squad) {
  server.Push(Server::UpdateSquadStates{.squads = {squad}});
  return Squads().Squads[squad.squadId];
}
