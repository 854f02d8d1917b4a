#pragma once

#include <map>

#include "protocol/BattleLog.h"
#include "world/game/Siege.h"

/// What the monsters are called, by their kind.
using MonsterNames = std::map<Monsters, std::string>;

/// Lets the two squads of a battle fight it out, by the simplest rules that make it worth watching:
/// whoever is faster strikes first, those in front are hit first, and a skill that a monster has is
/// used every third round. The same squads always fight the same battle.
///
/// Attackers who win besiege what the battle's `InitialSiege` stands for, with the help of
/// catapults that do so much damage.
///
/// Fills in what happened step by step, and who won in the report.
void Fight(Server::BattleLog& battle, const MonsterNames& names, const Siege& siege,
           float catapults);

/// The squad that attacked, or the other one, with the troops that it has left.
Server::BattleSquad AttackersAfter(const Server::BattleLog& battle);
Server::BattleSquad DefendersAfter(const Server::BattleLog& battle);
