// The order of monsters in lists.
#include <algorithm>
#include <iterator>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/cards/CardOrder.h"
#include "model/cards/Monster.h"
#include "model/cards/MonsterSortParams.h"
#include "model/squads/Squad.h"

using CardOrder::Compare;

namespace {

/// That of the kind, where it has one: cards grow alike.
float SortedValue(const Monster& monster, Stats stat) {
  const Ref<MonsterDefinition> definition = monster.Definition();
  const float* ofKind = definition ? definition->Stats.Find(stat) : nullptr;
  // Two cards of one kind therefore tie on any stat the definition holds, whatever their own
  // values; the card's value counts just where the definition lacks the stat.
  return ofKind ? *ofKind : monster.Stats[stat];
}

// A race without a definition ranks as index 0.
int RaceIndex(const Monster& monster) {
  const Ref<MonsterTypeDefinition> race = GameDefinitions::MonsterTypes[monster.Race];
  return race ? race->raceIndex : 0;
}

// Gives 0 for a monster without skills.
int HighestSkill(const Monster& monster) {
  int highest = 0;
  for (const Ref<BattleSkill>& skill : monster.Skills) highest = std::max(highest, skill->Level());
  return highest;
}

/// Monsters of one family stand together, by their variants.
int CompareKinds(const Monster& a, const Monster& b) {
  // A kind without a definition forms a family of its own, under its own id.
  auto family = [](const Monster& monster) {
    const Ref<MonsterDefinition> kind = monster.Definition();
    return kind ? kind->VariantBase : monster.CardId();
  };
  auto place = [](const Monster& monster) {
    const Ref<MonsterDefinition> kind = monster.Definition();
    const auto variant = kind ? GameDefinitions::MonsterVariantTypes[kind->Variant] : nullptr;
    return variant ? variant->sortOrder : 0;
  };
  if (const int families = Compare(family(a), family(b))) return families;
  return Compare(place(a), place(b));
}

/// From the back to the front.
std::ptrdiff_t PlaceIn(const Squad& squad, const Monster& monster) {
  using enum SquadGridTypes;
  static constexpr SquadGridTypes kOrder[] = {BackBottom,  BackMiddle,  BackTop,
                                              FrontBottom, FrontMiddle, FrontTop};
  // The result is the index in kOrder: FrontBottom gives 3. A slot not listed gives 6 and so comes
  // after all others.
  return std::ranges::find(kOrder, squad.GetCardSlot(monster.InventoryId)) - std::begin(kOrder);
}

/// Monsters of the last squad come first, those in no squad last.
int CompareSquads(const Monster& a, const Monster& b) {
  const Ref<Squad> squadA = a.Squad(), squadB = b.Squad();
  // The operands are swapped to bring the higher index to the front.
  if (const int places = Compare(b.SquadIndex(), a.SquadIndex())) return places;
  // With equal indices and a squad missing on either side the cards tie; this also guards the uses
  // of both pointers below.
  if (!squadA || !squadB) return 0;
  // Two different squads may share an index. Their ids keep the cards of each together, and places
  // are compared within one squad only.
  if (squadA != squadB) return Compare(squadA->SquadId, squadB->SquadId);
  return Compare(PlaceIn(*squadA, a), PlaceIn(*squadB, b));
}

// Gives the ascending order, which the caller turns round where a key descends. Most keys put the
// smaller value first, but races and squads have their operands swapped: of race indices 1 and 4,
// 4 comes first when ascending and 1 when descending.
int CompareBy(MonsterSortTypes type, const Monster& a, const Monster& b) {
  auto byStat = [&](Stats stat) { return Compare(SortedValue(a, stat), SortedValue(b, stat)); };
  switch (type) {
    using enum MonsterSortTypes;
    case Rarity:
      return Compare(CardDefinition::GetRarityIndex(a.CardRarity),
                     CardDefinition::GetRarityIndex(b.CardRarity));
    case Race:
      return Compare(RaceIndex(b), RaceIndex(a));
    case Cost:
      return byStat(Stats::Cost);
    case Level:
      return byStat(Stats::Level);
    case Attack:
      return byStat(Stats::Attack);
    case Defence:
      return byStat(Stats::Defence);
    case Intelligence:
      return byStat(Stats::Intelligence);
    case Speed:
      return byStat(Stats::Speed);
    case Siege:
      return byStat(Stats::Siege);
    case Range:
      return byStat(Stats::Range);
    case Stamina:
      return byStat(Stats::Stamina);
    case Troops:
      return byStat(Stats::TroopCount);
    case Skill:
      return Compare(HighestSkill(a), HighestSkill(b));
    case Favourite:
      return Compare(a.IsFavourite, b.IsFavourite);
    case SquadGrid:
      return CompareSquads(a, b);
    default:
      return CompareKinds(a, b);
  }
}

}  // namespace

int Monster::SortMonsterCards(const MonsterSortParams& by, const Monster* a, const Monster* b) {
  // The comparison of false with true puts the null card first, and the factor -1 moves it behind
  // the monsters when the first key descends. Two null cards tie.
  if (!a || !b) return Compare(a != nullptr, b != nullptr) * (by.Sort1stDecending ? -1 : 1);
  // Decided before the keys and apart from their directions, so new cards lead in descending lists
  // too.
  if (a->IsNew != b->IsNew) return a->IsNew ? -1 : 1;
  const std::pair<MonsterSortTypes, bool> keys[] = {{by.Sort1stType, by.Sort1stDecending},
                                                    {by.Sort2ndType, by.Sort2ndDecending},
                                                    {by.Sort3rdType, by.Sort3rdDecending}};
  for (auto [type, descends] : keys) {
    // Each key has its own direction, and a later one is asked just when those before it tie.
    if (const int order = CompareBy(type, *a, *b)) return descends ? -order : order;
  }
  // The last resort always ascends. Cards of the same family and variant place still tie here, and
  // the stable sort leaves them in their former order.
  return CompareKinds(*a, *b);
}
