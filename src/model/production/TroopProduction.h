#pragma once

#include <limits>

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "net/AckHandler.h"

class Card;
class Monster;
enum class Resources : std::int32_t;

/// What an order of troops for a monster card may be, by what the player has right now. The client
/// reckons, so that he can choose; the server decides, and tells with the card.
class TroopProduction {
 public:
  /// By resource, the time in seconds as Duration.
  using Costs = DictionaryWithDefault<Resources, std::int32_t>;
  using CostsOfOne = DictionaryWithDefault<Resources, float>;

  /// Nothing for a monster whose race has no troops.
  static CostsOfOne GetPerMonsterCosts(const Monster& card);

  explicit TroopProduction(const Monster& card);

  int ProductionQueueSize = 0;             // the largest order
  int CurrentInCard = 0, CardLimit = 0;    // troops on the card
  int CurrentInBase = 0, BaseLimit = 0;    // in the base of its squad; 0 for a card in none
  int MaxProductionByResources = 0;        // that the player can pay for
  int MaxProductionByConversion = 0;       // and on top of them, if other resources become mana
  int MinTrainable = 0, MaxTrainable = 0;  // of an order that has its resources

  /// The order nearest to so many troops that the queue, the card and its base have room for.
  int Fit(int count) const;
  /// More than the player can pay for, where nothing else limits the order.
  bool HitMaxResources(int count) const;
  Costs CostsOf(int count) const;
  /// What an order takes of mana that the player does not have yet.
  int ConvertedMana(int count) const;

  /// Orders troops. The card shows them at once, and no longer if the server refuses.
  static void Produce(const Ref<Monster>& card, int count);
  /// The last order for the card is on its way: another one has to wait.
  static bool IsOrdered(const Monster& card);
  /// Uses items on the running production.
  static void Speedup(const Card& card, Resources item, int amount,
                      const AckHandler& acknowledged = {});

 private:
  void CountByResources(int& byMana);
  int CountByConversion(int byMana) const;

  CostsOfOne costsOfOne_;
  int affordable_ = std::numeric_limits<int>::max();  // with what can be converted
};
