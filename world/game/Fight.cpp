/*
 * Plays a battle out from the two squads in a log and writes each blow back into that log as a
 * tree of entries. The constructor of Battle turns the slots into fighters sorted by speed; Run
 * then hangs the guards, the rounds, perhaps a siege and the outcome on the root entry, moves it
 * into the log and fills in the report. The squads in the log keep the troops they began with.
 * AttackersAfter and DefendersAfter find the losses by walking the finished tree, so they need a
 * log that Fight has filled.
 */
#include "world/game/Fight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "enums/BattleLogColourTypes.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/BattleSkills.h"
#include "enums/SkillEffectTypes.h"
#include "enums/SkillSubTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"

namespace {

using Server::BattleAnimationSkillCast;
using Server::BattleAnimationSkillCastOutcome;
using Server::BattleLogEntry;
using Server::BattleSkillInfo;
using enum BattleLogInfoTypes;
using Colours = BattleLogColourTypes;

constexpr int kRounds = 12;

/// Those in front come first.
constexpr std::array kPlaces = {SquadGridTypes::FrontTop,    SquadGridTypes::FrontMiddle,
                                SquadGridTypes::FrontBottom, SquadGridTypes::BackTop,
                                SquadGridTypes::BackMiddle,  SquadGridTypes::BackBottom};

struct Fighter {
  Fighter(const Server::BattleSquadSlot& slot, bool attacks, std::string name)
      : attacks(attacks), place(slot.squadGridType), name(std::move(name)) {
    // Further skills of the slot are left out.
    if (!slot.skills.empty()) skill = slot.skills.front();
    // A stat that the slot doesn't name keeps its default: without a troop count the fighter has
    // no troops and takes no part.
    for (const Server::Stat& stat : slot.stats) {
      if (stat.type == Stats::TroopCount) troops = stat.value;
      if (stat.type == Stats::Attack) attack = stat.value;
      if (stat.type == Stats::Defence) defence = stat.value;
      if (stat.type == Stats::Speed) speed = stat.value;
    }
  }

  bool attacks;
  SquadGridTypes place;
  std::string name;
  float troops = 0, attack = 1, defence = 1, speed = 1;
  std::optional<Server::BattleSkill> skill;

  // Only one of the two places is set, and that tells the side.
  Server::BattleAnimationParticipant Participant() const {
    return attacks ? Server::BattleAnimationParticipant{.attackerSquadGridType = place}
                   : Server::BattleAnimationParticipant{.defenderSquadGridType = place};
  }
};

BattleLogEntry Entry(BattleLogInfoTypes type, int depth, const std::string& text = {},
                     Colours colour = Colours::Standard) {
  BattleLogEntry entry{.type = type, .colour = colour, .depth = depth};
  if (!text.empty()) entry.output = Server::OptionallyLocalisedString{.content = text};
  return entry;
}

/// It is also shown large in the replay.
BattleLogEntry Headline(BattleLogInfoTypes type, const std::string& text) {
  BattleLogEntry entry = Entry(type, 1, text, Colours::Heading);
  entry.outputAnim = entry.output;
  return entry;
}

class Battle {
 public:
  Battle(Server::BattleLog& log, const MonsterNames& names, const Siege& siege, float catapults)
      : log_(log), siege_(siege), catapults_(catapults), root_(Entry(Log, 0)) {
    Enter(log.attacker, true, names);
    Enter(log.defender, false, names);
    // Attackers were entered first and the sort is stable, so on equal speed they strike before
    // defenders, and within a squad the order of its cards holds. From here on the vector neither
    // grows nor moves, which keeps the pointers from Enemies valid.
    std::ranges::stable_sort(fighters_, std::greater(), &Fighter::speed);
  }

  void Run() {
    const float defenders = DefendingTroops();
    Prepare();
    for (int round = 1; round <= kRounds && Stand(true) && Stand(false); ++round) PlayRound(round);
    // Both sides may still stand after the last round; then it isn't over and the attacker hasn't
    // won. If neither side has anybody, it is over and the defender wins.
    const bool isOver = !Stand(true) || !Stand(false), attackerWon = isOver && Stand(true);
    const bool hasWalls =
        std::ranges::count(log_.stat, Stats::InitialSiege, &Server::Stat::type) > 0;
    // Only winners reach the walls, so a lost or unfinished attack does them no damage, whatever
    // troops fell.
    const float broken = hasWalls && attackerWon ? Besiege() : 0;
    // The result is turned to the reader's side: if the defender reads it and the attacker has
    // lost, both values are false, hence equal, and it says "Victory".
    root_.children.push_back(
        isOver ? Headline(Finished, attackerWon == IsToldToAttacker() ? "Victory" : "Defeat")
               : Headline(Unfinished, "Nobody has won"));
    // Everything has to hang on the root by now. The move empties it, so a battle can run only
    // once.
    log_.log = std::move(root_);
    if (!log_.report || !log_.report->battleLogReport) return;
    Server::BattleLogReport& report = *log_.report->battleLogReport;
    // An unfinished battle counts for the defender here.
    report.victorId = attackerWon ? report.attackerPlayerId : report.defenderPlayerId;
    report.defenderMonstersDefeated = attackerWon;
    report.unfinished = !isOver;
    report.attackerReignInsufficient &= attackerWon;  // else nobody asks for it
    // For walls it is what broke of them, otherwise the troops that fell: 500 at the start and 180
    // left make 320.
    CountDamage(report, hasWalls ? broken : defenders - DefendingTroops());
  }

 private:
  void Enter(const OptionalRecord<Server::BattleSquad>& squad, bool attacks,
             const MonsterNames& names) {
    if (!squad) return;
    for (const Server::BattleSquadSlot& slot : squad->cards) {
      // A monster whose kind has no name in the map doesn't take part at all.
      const auto name = names.find(Monsters(slot.cardId));
      if (name != names.end()) fighters_.emplace_back(slot, attacks, name->second);
    }
  }
  bool IsToldToAttacker() const {
    const auto& report = log_.report;
    // With no report, the attacker is taken as the reader.
    return !report || !report->battleLogReport || report->battleLogReport->attackersPerspective;
  }
  bool Stand(bool attackers) const {
    return std::ranges::any_of(
        fighters_, [&](const Fighter& one) { return one.attacks == attackers && one.troops > 0; });
  }
  float DefendingTroops() const {
    float sum = 0;
    for (const Fighter& one : fighters_) sum += one.attacks ? 0 : one.troops;
    return sum;
  }
  /// Of a place that has health: its walls', or else that of those who defend it.
  static void CountDamage(Server::BattleLogReport& report, float damage) {
    if (report.battleObjectiveTotalHP == 0) return;
    // The fraction is cut off, and the remaining points fall by the same whole number.
    report.battleObjectiveDamageReceived = std::int32_t(damage);
    report.battleObjectiveDamaged = damage > 0;
    report.battleObjectiveRemainingHP -= report.battleObjectiveDamageReceived;
  }
  // Goes through the places from front to back, so the first entry is the one whom a plain strike
  // hits. Those without troops are left out.
  std::vector<Fighter*> Enemies(const Fighter& of) {
    std::vector<Fighter*> enemies;
    for (SquadGridTypes place : kPlaces) {
      for (Fighter& one : fighters_) {
        if (one.place == place && one.attacks != of.attacks && one.troops > 0) {
          enemies.push_back(&one);
        }
      }
    }
    return enemies;
  }

  /// Whoever has a skill begins on his guard.
  void Prepare() {
    // The guard is for show: what Strike takes away doesn't depend on it.
    BattleLogEntry passive = Entry(RunPassiveSkills, 1);
    for (const Fighter& one : fighters_) {
      if (!one.skill || one.troops <= 0) continue;
      BattleLogEntry guard = Entry(AddGuardEffect, 2, one.name + " is on guard");
      const BattleSkillInfo info{.type = std::int32_t(one.skill->type), .level = one.skill->level};
      guard.battleAnimationSkillCasts.push_back(
          {.skillInfo = info,
           .caster = one.Participant(),
           .outcomes = {
               {.target = one.Participant(),
                .skillInfo = info,
                .effectAdded = Server::BattleAnimationEffect{.type = SkillEffectTypes::Guard}}}});
      passive.children.push_back(std::move(guard));
    }
    root_.children.push_back(std::move(passive));
  }

  void PlayRound(int number) {
    BattleLogEntry round = Headline(Round, "Round " + std::to_string(number));
    for (Fighter& one : fighters_) {
      // Looked up anew for each fighter, as earlier strikes of this round may have felled
      // somebody. Whoever fell before his turn doesn't strike any more.
      std::vector<Fighter*> enemies = Enemies(one);
      if (one.troops <= 0 || enemies.empty()) continue;
      // That is in rounds 2, 5, 8 and 11.
      const bool usesSkill = one.skill && number % 3 == 2;
      // Only the foremost stays. The check above makes sure that there is one; `resize` would
      // otherwise add a null pointer.
      if (!usesSkill) enemies.resize(1);
      round.children.push_back(Strike(one, enemies, usesSkill));
    }
    root_.children.push_back(std::move(round));
  }

  /// A skill hits all enemies, each with a part of its strength.
  BattleLogEntry Strike(const Fighter& one, const std::vector<Fighter*>& enemies, bool usesSkill) {
    BattleLogEntry strike =
        Entry(Caster, 2, one.name + (usesSkill ? " uses its skill" : " strikes"),
              one.attacks == IsToldToAttacker() ? Colours::Friend : Colours::Enemy);
    BattleAnimationSkillCast cast{.skillInfo = BattleSkillInfo{.type = int(BattleSkills::Basic)},
                                  .caster = one.Participant()};
    if (usesSkill) {
      cast.skillInfo = BattleSkillInfo{.type = std::int32_t(one.skill->type),
                                       .subType = {std::int32_t(SkillSubTypes::Attack)},
                                       .level = one.skill->level};
    }
    // The skill is worth one and a half strikes in all: against three enemies each gets 0.5,
    // against a single one the full 1.5.
    const float strength = usesSkill ? 1.5f / float(enemies.size()) : 1;
    for (Fighter* enemy : enemies) {
      const float before = enemy->troops;
      // With 100 troops, attack 10 and defence 4, a plain strike costs 100 * 10 / 20 = 50 troops.
      // Rounding up lets even a weak blow fell one, as long as the attack is above 0.
      const float loss = std::ceil(strength * one.troops * one.attack / (enemy->defence * 5));
      // It stops at exactly 0, which the comparison further down relies on.
      enemy->troops = std::max(0.0f, before - loss);
      (one.attacks ? cast.defenderReceiverSquadGridTypes : cast.attackerReceiverSquadGridTypes)
          .push_back(enemy->place);
      // After reads the troops from here, so each change to them needs its outcome.
      cast.outcomes.push_back({.stat = Server::BattleAnimationStatChange{.type = Stats::TroopCount,
                                                                         .before = before,
                                                                         .after = enemy->troops},
                               .target = enemy->Participant(),
                               .skillInfo = cast.skillInfo});
      // What really fell, not the force of the blow: of 30 troops a loss of 50 fells only 30.
      const int fallen = int(before - enemy->troops);
      strike.children.push_back(Entry(
          Damage, 3,
          enemy->name + " loses " + std::to_string(fallen) + (fallen == 1 ? " troop" : " troops")));
      if (enemy->troops == 0) {
        const bool isOwn = enemy->attacks == IsToldToAttacker();
        strike.children.push_back(
            Entry(Death, 3, enemy->name + " falls", isOwn ? Colours::Enemy : Colours::Highlight));
      }
    }
    strike.battleAnimationSkillCasts.push_back(std::move(cast));
    return strike;
  }

  /// Whoever has won goes on to the walls. Catapults strike first. Answers with the damage.
  float Besiege() {
    // Run calls this only when the stat is there, so `find` succeeds. The value is copied, since
    // the same vector gets another stat at the end.
    const float whole =
        std::ranges::find(log_.stat, Stats::InitialSiege, &Server::Stat::type)->value;
    float left = whole;
    if (catapults_ > 0) {
      BattleLogEntry volley = Headline(CatapultSiege, "A catapult strikes from afar");
      // A catapult has no place in the squad, so it is shown at that of the first card. There is
      // one, because an attacker has won.
      const SquadGridTypes place = log_.attacker->cards.front().squadGridType;
      HitWalls(volley, {.attackerSquadGridType = place}, "The catapult", catapults_, left);
      root_.children.push_back(std::move(volley));
    }
    BattleLogEntry siege = Headline(MonsterIndividualSiege, "Siege");
    for (const Fighter& one : fighters_) {
      // Nobody but attackers can have troops left here. Once the walls are down, the others don't
      // strike.
      if (one.troops <= 0 || left <= 0) continue;
      const float strength = siege_.StrengthOf(*log_.attacker, one.place, one.troops);
      HitWalls(siege, one.Participant(), one.name, strength, left);
    }
    siege.children.push_back(left > 0 ? Entry(SiegeFailed, 2, "The defences hold")
                                      : Entry(SiegeSuccessful, 2, "The defences are broken"));
    root_.children.push_back(std::move(siege));
    log_.stat.push_back({.type = Stats::SiegeDamage, .value = whole - left});
    return whole - left;
  }
  static void HitWalls(BattleLogEntry& siege, const Server::BattleAnimationParticipant& caster,
                       const std::string& name, float strength, float& left) {
    // `before` gets the old value while `left` takes the new one: with 30 left, a strength of 50
    // does 30 damage.
    const float before = std::exchange(left, std::max(0.0f, left - strength));
    const BattleSkillInfo info{.type = int(BattleSkills::Basic)};
    siege.battleAnimationSkillCasts.push_back(
        {.skillInfo = info,
         .caster = caster,
         .defenderReceiverSquadGridTypes = {SquadGridTypes::FrontMiddle},
         .outcomes = {
             {.stat =
                  Server::BattleAnimationStatChange{
                      .type = Stats::Siege, .before = before, .after = left},
              .target = Server::BattleAnimationParticipant{.defenderSquadGridType =
                                                               SquadGridTypes::FrontMiddle},
              .skillInfo = info}}});
    siege.children.push_back(
        Entry(Damage, 2, name + " does " + std::to_string(int(before - left)) + " damage"));
  }

  Server::BattleLog& log_;
  const Siege& siege_;
  const float catapults_;
  BattleLogEntry root_;
  std::vector<Fighter> fighters_;  // in the order in which they strike
};

/// `place` tells where in that squad somebody stands who is hit.
Server::BattleSquad After(const Server::BattleLog& battle, Server::BattleSquad squad,
                          SquadGridTypes Server::BattleAnimationParticipant::*place) {
  // A `std::function`, so that the lambda can call itself. It goes through the tree in the order
  // of the blows, and each one overwrites the count, so that the last remains.
  const std::function<void(const BattleLogEntry&)> follow = [&](const BattleLogEntry& entry) {
    for (const BattleAnimationSkillCast& cast : entry.battleAnimationSkillCasts) {
      for (const BattleAnimationSkillCastOutcome& outcome : cast.outcomes) {
        // Guards have no stat, and hits on walls change Siege instead of troops.
        if (!outcome.stat || outcome.stat->type != Stats::TroopCount) continue;
        for (Server::BattleSquadSlot& slot : squad.cards) {
          if (slot.squadGridType != (*outcome.target).*place) continue;
          const auto troops = std::ranges::find(slot.stats, Stats::TroopCount, &Server::Stat::type);
          if (troops != slot.stats.end()) troops->value = outcome.stat->after;
        }
      }
    }
    for (const BattleLogEntry& child : entry.children) follow(child);
  };
  follow(*battle.log);
  return squad;
}

}  // namespace

void Fight(Server::BattleLog& battle, const MonsterNames& names, const Siege& siege,
           float catapults) {
  Battle(battle, names, siege, catapults).Run();
}

Server::BattleSquad AttackersAfter(const Server::BattleLog& battle) {
  return After(battle, *battle.attacker,
               &Server::BattleAnimationParticipant::attackerSquadGridType);
}

Server::BattleSquad DefendersAfter(const Server::BattleLog& battle) {
  return After(battle, *battle.defender,
               &Server::BattleAnimationParticipant::defenderSquadGridType);
}
