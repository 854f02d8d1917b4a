// What the player's monsters and commanders are, and what he does with them.
#include "world/game/Cards.h"

#include <algorithm>
#include <cmath>

#include "enums/CommanderStates.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "world/game/Leadership.h"
#include "world/game/SquadRoster.h"
#include "world/game/Stock.h"

// Keeps the player's cards by id and answers the requests that change them. Change hands out a
// card to write to and marks it, while skills live in Holdings and are marked apart. Push turns
// both sets of marks into updates and clears them, so a card altered in another way goes untold
// until something marks it. Barracks takes the client's requests, throws for those that it
// refuses, alters cards and stock, and then pushes. Monsters and commanders share one map and are
// told apart by isCommander.
Cards::Cards(LocalWorld& world)
    : definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
      settings_(world.Shared<GameSettings>()),
      holdings_(world.Shared<Holdings>()) {
  for (Server::Card& card : world.Read<Server::UpdateInventoryState>("cards").cardsAdded) {
    card.lastStaminaUpdate = LocalWorld::Now();
    all_[card.id.value()] = std::move(card);
  }
}

const Server::Card& Cards::At(const std::optional<std::string>& id) const {
  return all_.at(id.value_or(""));
}

Server::Card& Cards::Change(const std::optional<std::string>& id) {
  // The lookup throws for an unknown id before anything is marked. The reference stays good while
  // other cards come and go, since a std::map doesn't move its elements.
  Server::Card& card = all_.at(id.value_or(""));
  changed_.insert(*id);
  return card;
}

/// Others can be researched then.
void Cards::Remove(const std::optional<std::string>& id) {
  // Change marks the card before it is erased, and that mark lets Changes report it as removed. Of
  // its skills, just those whose upgrades were not empty are told.
  for (const std::string& skill : Change(id).skillIds) {
    if (!std::exchange(holdings_.At(skill).upgrades, {}).empty()) changedSkills_.insert(skill);
  }
  all_.erase(*id);
}

Server::Card& Cards::Add(Server::Card card) {
  // The first card added gets n1. The count never goes down, so the id of a removed card is not
  // used again.
  card.id = "n" + std::to_string(++added_);
  card.lastStaminaUpdate = LocalWorld::Now();
  if (!card.isCommander && card.skillIds.empty()) Teach(card, {});
  all_[*card.id] = std::move(card);
  // The card has been moved away by now, so its id is built from the count again.
  return Change("n" + std::to_string(added_));
}

/// The places that the native skill has yet to open come empty.
void Cards::Teach(Server::Card& monster, const std::vector<Server::BattleSkill>& brought) {
  // Each place of the kind gets a new skill: the first one the native skill at level 1, the others
  // an empty slot at level 0, unless brought has something for that place.
  const Server::MonsterDefinition& kind = DefinitionOf(monster);
  const auto place = std::ranges::find(definitions_.entities, EntityCategories::MonsterSkillSlot,
                                       &Server::EntityDefinition::category);
  monster.skillIds.clear();
  for (std::size_t i = 0; i < kind.skill.size(); ++i) {
    Server::Entity skill{.id = "s" + std::to_string(++taught_),
                         .type = i == 0 ? kind.skill[i] : place->type,
                         .level = i == 0 ? 1 : 0};
    // activeSlot is matched with the place's index, so the order of brought doesn't matter. Of two
    // skills for one slot the first counts.
    const auto known =
        std::ranges::find(brought, std::int32_t(i), &Server::BattleSkill::activeSlot);
    if (known != brought.end()) skill.type = known->type, skill.level = known->level;
    monster.skillIds.push_back(skill.id);
    changedSkills_.insert(skill.id);
    holdings_.all.push_back(std::move(skill));
  }
  // This has to follow the loop, since it looks the skills up in holdings_ and goes by the native
  // skill's level, which brought may have raised.
  OpenPlaces(monster);
}

Server::Card* Cards::Find(Commanders kind) {
  for (auto& [id, card] : all_) {
    // The numbers of commanders and monsters come from different enums and may coincide, so the
    // cardId alone doesn't tell whose card it is.
    if (card.isCommander && card.cardId == std::int32_t(kind)) return &card;
  }
  return nullptr;
}

int Cards::CountMonsters() const {
  return int(
      std::ranges::count_if(all_, [](const auto& entry) { return !entry.second.isCommander; }));
}

float Cards::StatOf(const Server::MonsterDefinition& kind, Stats stat, float level) const {
  using Kind = Server::MonsterDefinition;
  static const std::map<Stats, std::int32_t Kind::*> first = {
      {Stats::Attack, &Kind::statAttack}, {Stats::Defence, &Kind::statDefence},
      {Stats::Speed, &Kind::statSpeed},   {Stats::Intelligence, &Kind::statIntelligence},
      {Stats::Range, &Kind::statRange},   {Stats::Siege, &Kind::statSiege}};
  const auto own = float(kind.*first.at(stat));
  if (stat == Stats::Range) return own;
  // Growth is linear and starts from nothing at level 1: with an own value of 50 and a boost of
  // 0.1, level 3 gives 50 * (1 + 2 * 0.1) = 60. Range doesn't grow.
  return own * (1 + (level - 1) * float(settings_[GlobalSettings::StatBoostPerLevel]));
}

Server::BattleSquadSlot Cards::InBattle(const Server::SquadSlot& slot) const {
  const Server::Card& card = At(slot.inventoryId);
  Server::BattleSquadSlot fighter{.squadGridType = slot.squadGridType,
                                  .cardId = card.cardId,
                                  .stats = {{Stats::TroopCount, float(card.statTroopCount)},
                                            {Stats::Level, float(card.statLevel)},
                                            {Stats::Stamina, float(card.statStamina)}}};
  // Only stats with points spent on them are added, as whole values and not as differences: 60 by
  // level and 5 points make an entry of 65.
  if (const auto spent = points.find(*card.id); spent != points.end()) {
    for (const auto& [stat, more] : spent->second) {
      const float own = StatOf(DefinitionOf(card), stat, float(card.statLevel));
      fighter.stats.push_back({stat, own + more});
    }
  }
  return fighter;
}

Server::BattleSquad Cards::InBattle(const Server::Squad& squad) const {
  Server::BattleSquad fighters{.playerId = squad.playerId};
  for (const Server::SquadSlot& slot : squad.cards) fighters.cards.push_back(InBattle(slot));
  return fighters;
}

const Server::MonsterDefinition& Cards::DefinitionOf(const Server::Card& monster) const {
  const auto& all = definitions_.monsters;
  const auto found =
      std::ranges::find(all, Monsters(monster.cardId), &Server::MonsterDefinition::uniqueId);
  // A throw in one branch leaves the other's type as it is, so this still returns a reference into
  // definitions_ and copies nothing.
  return found == all.end() ? throw std::runtime_error("no monster") : *found;
}

const Server::CommanderDefinition& Cards::DefinitionOf(Commanders kind) const {
  const auto& all = definitions_.commanders;
  const auto found = std::ranges::find(all, kind, &Server::CommanderDefinition::uniqueId);
  return found == all.end() ? throw std::runtime_error("no commander") : *found;
}

const Server::Rarity& Cards::RarityOf(const Server::Card& monster) const {
  const Rarities rarity = DefinitionOf(monster).rarity;
  return *std::ranges::find(definitions_.rarities, rarity, &Server::Rarity::rarity);
}

std::vector<Server::BattleSkill> Cards::SkillsOf(const Server::Card& monster) const {
  std::vector<Server::BattleSkill> skills;
  for (const std::string& id : monster.skillIds) {
    const Server::Entity& skill = holdings_.At(id);
    // size() is read before the push, so the third value is the skill's index in skillIds. Places
    // that are still closed are listed too, at level 0.
    skills.push_back({skill.type, skill.level, std::int32_t(skills.size())});
  }
  return skills;
}

bool Cards::CanRise(const Server::Entity& skill) const {
  const auto kind =
      std::ranges::find(definitions_.entities, skill.type, &Server::EntityDefinition::type);
  // With upgrade steps up to level 10, a skill at 9 can rise and one at 10 can't. A type without a
  // definition can't either.
  return kind != definitions_.entities.end() &&
         std::ranges::any_of(kind->upgrades,
                             [&](const auto& step) { return step.level > skill.level; });
}

void Cards::ChangeSkill(const std::string& id, Entities type, std::int32_t level) {
  Server::Entity& skill = holdings_.At(id);
  skill.type = type;
  skill.level = level;
  skill.upgrades.clear();
  changedSkills_.insert(id);
  // The new level must be set first, as it decides which places open. Where id is no monster's
  // first skill, this changes nothing.
  OpenPlaces(id);
}

void Cards::OpenPlaces(const std::string& nativeSkill) {
  for (const auto& [id, card] : all_) {
    if (!card.skillIds.empty() && card.skillIds.front() == nativeSkill) OpenPlaces(card);
  }
}

/// With what the monster's kind has there.
void Cards::OpenPlaces(const Server::Card& monster) {
  const Server::MonsterDefinition& kind = DefinitionOf(monster);
  const std::int32_t reached = holdings_.At(monster.skillIds.front()).level;
  for (std::size_t i = 1; i < monster.skillIds.size(); ++i) {
    Server::Entity& place = holdings_.At(monster.skillIds[i]);
    // An open place keeps what it has, so this can be called again at will, and a lower native
    // level closes nothing. With unlock levels of 0, 5 and 10 and a native skill at 5, the second
    // place opens and the third stays closed.
    if (place.level > 0 || kind.skillUnlock.at(i) > reached) continue;
    place.type = kind.skill.at(i);
    place.level = 1;
    changedSkills_.insert(place.id);
  }
}

/// Each level takes more than the last, and brings monsters a stat point.
void Cards::Learn(Server::Card& card) const {
  using enum GlobalSettings;
  constexpr double kExperienceOfBattle = 40;
  // The bonus is in percent: 25 makes 40 * 1.25 = 50 experience. It is added at the level cap too,
  // where the loop doesn't run and experience just piles up.
  const double more = settings_[card.isCommander ? CommanderXPBonus : MonsterXPBonus] / 100;
  card.statExperience += std::int32_t(kExperienceOfBattle * (1 + more));
  // One battle can bring several levels. What a level needs is taken off and the rest kept: of 120
  // experience with 100 needed, 20 are left to be measured against the next level's need.
  while (card.statLevel < settings_[LevelCap]) {
    const auto needed = std::int32_t(std::lrint(
        settings_[CardLevelUpBuffer] +
        settings_[CardLevelUpBase] * std::pow(card.statLevel, settings_[CardLevelUpOrder])));
    if (card.statExperience < needed) return;
    card.statExperience -= needed;
    ++card.statLevel;
    if (!card.isCommander) ++card.statStatPoints;
  }
}

void Cards::ComeOut(const Server::Squad& squad, const Server::BattleSquad& after) {
  for (const Server::SquadSlot& slot : squad.cards) {
    // Card and fighter are matched by their place in the grid. A card that isn't in the outcome
    // learns nothing and keeps its troop count. The others are marked here, and the caller has to
    // send the changes.
    const auto fighter =
        std::ranges::find(after.cards, slot.squadGridType, &Server::BattleSquadSlot::squadGridType);
    if (fighter == after.cards.end()) continue;
    Server::Card& card = Change(slot.inventoryId);
    Learn(card);
    const auto troops = std::ranges::find(fighter->stats, Stats::TroopCount, &Server::Stat::type);
    if (troops != fighter->stats.end()) card.statTroopCount = std::int32_t(troops->value);
  }
}

void Cards::Push(PacketServer::Client& client) {
  // Skills go out ahead of the cards that name them. The card update is sent even when it is
  // empty.
  if (!changedSkills_.empty()) client.Push(SkillChanges());
  client.Push(Changes());
}

Server::UpdateEntityState Cards::SkillChanges() {
  Server::UpdateEntityState update;
  // The exchange empties the set, so the caller must send the result: a second call returns
  // nothing until a skill changes again.
  for (const std::string& id : std::exchange(changedSkills_, {})) {
    update.entities.push_back(holdings_.At(id));
  }
  return update;
}

Server::UpdateInventoryState Cards::Changes() {
  Server::UpdateInventoryState update;
  for (const std::string& id : std::exchange(changed_, {})) {
    // A marked id that is no longer in all_ is that of a removed card. One that was added and
    // removed between two pushes is told as removed only.
    if (const auto card = all_.find(id); card != all_.end()) {
      update.cardsAdded.push_back(card->second);
    } else {
      update.cardsRemoved.push_back(id);
    }
  }
  return update;
}

void Cards::PushAll(PacketServer::Client& client) {
  // This marks the cards but not their skills, which go out only if they had changed anyway.
  for (const auto& [id, card] : all_) changed_.insert(id);
  Push(client);
}

namespace {

using Client = PacketServer::Client;
using Server::Stat;

// Holds only references to the world's shared objects, so it has no state of its own and sees at
// once what other features have changed.
class Barracks {
 public:
  explicit Barracks(LocalWorld& world)
      : cards_(world.Shared<Cards>()),
        leadership_(world.Shared<Leadership>()),
        squads_(world.Shared<SquadRoster>()),
        stock_(world.Shared<Stock>()),
        holdings_(world.Shared<Holdings>()) {}

  void TellAll(Client& client) { cards_.PushAll(client); }

  void Discard(Client& client, const Server::DiscardCards& request) {
    // All cards are checked before the first one goes, so a card in a squad or an unknown id among
    // them stops the request with nothing discarded.
    for (const std::string& id : request.inventoryIds) MustBeFree(cards_.At(id));
    for (const std::string& id : request.inventoryIds) {
      // The value comes from the card's rarity, so it has to be read before the card is removed.
      stock_.Give(
          {{.type = Resources::Souls, .amount = cards_.RarityOf(cards_.At(id)).discardValue}});
      cards_.Remove(id);
      squads_.Forget(id);
    }
    cards_.Push(client);
    stock_.Push(client);
  }
  void Mark(Client& client, const Server::FavouriteCard& request) {
    cards_.Change(request.inventoryId).favourite = request.addToFavourites;
    cards_.Push(client);
  }

  void Hire(Client& client, const Server::HireCommander& request) {
    // A released commander keeps his card, so hiring him again finds it with the level and
    // experience that he had.
    Server::Card* known = cards_.Find(request.cardId);
    if (known && known->commanderState != CommanderStates::Available) Fail("is not for hire");
    // CommanderPoints count what is in service: hiring a commander who costs 3 adds 3, and Release
    // takes 3 away.
    stock_.Give({{.type = Resources::CommanderPoints, .amount = CostOf(request.cardId)}});
    if (!known) {
      // StatOf returns 0 where the definition has no Level, and max makes that level 1.
      known = &cards_.Add({.cardId = std::int32_t(request.cardId),
                           .isCommander = true,
                           .statLevel = std::max(1, StatOf(request.cardId, Stats::Level))});
    }
    SetState(client, *known, CommanderStates::Hired);
  }
  /// He goes at once.
  template <class Request>
  void Release(Client& client, const Request& request) {
    Server::Card* card = cards_.Find(request.cardId);
    if (!card || card->commanderState != CommanderStates::Hired) Fail("is not in service");
    // This stands before Pay, so that a refused release leaves the points as they were.
    MustBeFree(*card);
    stock_.Pay({{.type = Resources::CommanderPoints, .amount = CostOf(request.cardId)}});
    SetState(client, *card, CommanderStates::Available);
  }

  void Spend(Client& client, const Server::SpendStatPoints& request) {
    Server::Card& card = cards_.Change(request.cardId);
    std::int32_t sum = 0;
    // The whole request is checked and added up before any point moves. With 5 points left, 3 for
    // Attack and 2 for Speed leave 0, while 4 and 2 are refused and change nothing.
    for (const Stat& points : request.stats) {
      if (points.value < 0) Fail("points are spent, not gained");
      sum += std::int32_t(points.value);
    }
    if (sum > card.statStatPoints) Fail("not enough points");
    card.statStatPoints -= sum;
    // Points add up over requests, by card and stat. InBattle and ExplainStats read them from
    // here.
    for (const Stat& more : request.stats) cards_.points[*card.id][more.type] += more.value;
    cards_.Push(client);
  }
  void TakeBack(Client& client, const Server::ResetStatPoints& request) {
    // In gold the price is that of one CardStatsReset; without spendPremium the player gives up
    // one of these instead.
    const std::int64_t price = stock_.PriceOf(Resources::CardStatsReset, 1);
    stock_.Pay({request.spendPremium
                    ? Server::ResourceAmount{.type = Resources::Gold, .amount = price}
                    : Server::ResourceAmount{.type = Resources::CardStatsReset, .amount = 1}});
    stock_.Push(client);
    Server::Card& card = cards_.Change(request.cardId);
    // Undoes Spend: 3 and 2 points spent give 5 back. The entry may be erased only after this sum,
    // and InBattle then adds nothing more for the card.
    for (const auto& [type, spent] : cards_.points[*card.id]) {
      card.statStatPoints += std::int32_t(spent);
    }
    cards_.points.erase(*card.id);
    cards_.Push(client);
  }
  void ExplainStats(Client& client, const Server::CalculateStartingStats& request) {
    const Server::Card& card = cards_.At(request.cardId);
    const Server::MonsterDefinition& kind = cards_.DefinitionOf(card);
    const Server::BattleSquad squad =
        card.squadId.empty() ? Server::BattleSquad() : cards_.InBattle(squads_.At(card.squadId));
    // A copy, so the points that the request tries out count for this answer and are not stored.
    std::map<Stats, float> spent = cards_.points[*card.id];
    Server::CalculateStartingStatsResponse answer{.cardId = card.id,
                                                  .statPoints = card.statStatPoints,
                                                  .pointsSpent = !request.spendPoints.empty()};
    for (const Stat& points : request.spendPoints) {
      spent[points.type] += points.value;
      answer.statPoints -= std::int32_t(points.value);
    }
    for (const Stats type : {Stats::Attack, Stats::Defence, Stats::Intelligence, Stats::Speed,
                             Stats::Range, Stats::Siege}) {
      const float base = cards_.StatOf(kind, type, float(card.statLevel));
      answer.baseValues.push_back({type, base});
      answer.statBonus.push_back({type, spent[type]});
      answer.researchBonus.push_back({type, 0});
      // Bonuses are shares of the level's value and the spent points together: a base of 60 and 5
      // points make 65, and with gains of 0.2 in sum the total is 65 * 1.2 = 78.
      const float own = base + spent[type];
      const Leadership::Gain gain = leadership_.GainOf(squad, kind.uniqueId, type);
      answer.affinityBonus.push_back({type, own * gain.affinity});
      answer.sameRaceBonus.push_back({type, own * gain.race});
      answer.skillBonus.push_back({type, own * gain.skill});
      answer.totalValues.push_back({type, own * (1 + gain.Sum())});
    }
    for (const std::string& id : card.skillIds) answer.skillInfo.push_back(Explain(id));
    client.Push(answer);
  }

 private:
  Server::SkillInfo Explain(const std::string& skillId) const {
    const Server::Entity& skill = holdings_.At(skillId);
    // Level 0 gives 10, level 1 gives 15 and level 5 gives 35. It stays there, so from level 5 on
    // the next level's chance is the same as the present one.
    const auto chance = [](int level) { return 10 + 5 * std::min(level, 5); };
    return {.level = skill.level,
            .nameCrc = std::int32_t(skill.type),
            .databaseId = skillId,
            .baseChance = chance(1),
            .maxChance = chance(5),
            .chance = chance(skill.level),
            .nextLevelChance = chance(skill.level + 1)};
  }

  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }
  static void MustBeFree(const Server::Card& card) {
    if (!card.squadId.empty()) Fail("is in a squad");
  }

  std::int32_t CostOf(Commanders kind) const { return StatOf(kind, Stats::Cost); }
  /// As he is offered.
  std::int32_t StatOf(Commanders kind, Stats type) const {
    const std::vector<Stat>& stats = cards_.DefinitionOf(kind).stat;
    const auto found = std::ranges::find(stats, type, &Stat::type);
    return found == stats.end() ? 0 : std::int32_t(found->value);
  }
  void SetState(Client& client, const Server::Card& card, CommanderStates state) {
    // Hire and Release leave the telling to this, so it pushes the stock that they changed along
    // with the card.
    cards_.Change(card.id).commanderState = state;
    cards_.Push(client);
    stock_.Push(client);
  }

  Cards& cards_;
  const Leadership& leadership_;
  SquadRoster& squads_;
  Stock& stock_;
  Holdings& holdings_;
};

const LocalWorld::Answers cards([](LocalWorld& world) {
  // Each bound handler holds its own copy of this pointer, which keeps the one Barracks alive
  // after the function has ended.
  const auto barracks = std::make_shared<Barracks>(world);
  world.initialState.push_back(std::bind_front(&Barracks::TellAll, barracks));
  auto answer = [&](auto operation) { return std::bind_front(operation, barracks); };
  world.game.On<Server::RequestInventory>(
      [barracks](Client& client, const auto&) { barracks->TellAll(client); });
  world.game.On<Server::DiscardCards>(answer(&Barracks::Discard));
  world.game.On<Server::FavouriteCard>(answer(&Barracks::Mark));
  world.game.On<Server::HireCommander>(answer(&Barracks::Hire));
  world.game.On<Server::ReleaseCommander>(answer(&Barracks::Release<Server::ReleaseCommander>));
  world.game.On<Server::QuickReleaseCommander>(
      answer(&Barracks::Release<Server::QuickReleaseCommander>));
  world.game.On<Server::SpendStatPoints>(answer(&Barracks::Spend));
  world.game.On<Server::ResetStatPoints>(answer(&Barracks::TakeBack));
  world.game.On<Server::CalculateStartingStats>(answer(&Barracks::ExplainStats));
});

}  // namespace
