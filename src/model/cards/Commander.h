#pragma once

#include "engine/language/StableSort.h"
#include "model/cards/Card.h"
#include "net/AckHandler.h"

struct CommanderDefinition;
enum class Commanders : std::int32_t;
enum class SquadGridTypes : std::int32_t;
namespace Server {
struct BattleSquadSlot;
}

enum class CommanderSortType { None, Rarity, Level, Cost, SquadGrid };

/// The card that leads a squad.
class Commander : public Card {
 public:
  explicit Commander(const Server::Card& record);
  /// One that the player does not have.
  explicit Commander(Commanders kind);
  /// As he fought in a squad, or as he was shared.
  Commander(const Server::BattleSquadSlot& slot, const std::string& squadId);

  DictionaryWithDefault<SquadGridTypes, bool> ValidSlots;  // those of his squads that are open

  Commanders CardId() const { return Commanders(UniqueCardId); }
  Ref<CommanderDefinition> Definition() const;
  /// Something is missing to hire him.
  bool IsLocked() const;

  void Refresh(const Server::Card& record) override;
  CardTypes GetCardType() const override;

  // Requests. Who is hired for the first time comes with a card of his own.
  void Hire(const AckHandler& acknowledged = {});
  /// At once costs what the way home would have taken.
  void Release(bool atOnce);

  /// Sorts any list of commanders; None sorts them by their names.
  template <class Cards>
  static void Sort(Cards& cards, CommanderSortType type, bool sortDecending) {
    auto commander = [](const auto& card) -> const Commander& {
      return dynamic_cast<const Commander&>(*card);
    };
    StableSort(cards, [&](const auto& a, const auto& b) {
      return SortComparer(commander(a), commander(b), type, sortDecending);
    });
  }
  static int SortComparer(const Commander& a, const Commander& b, CommanderSortType type,
                          bool sortDecending);

 private:
  void RefreshFromCommanderDefinition();
  template <class Request>
  void Send(const AckHandler& acknowledged);
};
