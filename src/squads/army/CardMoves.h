#pragma once

#include <cstdint>

class Card;
class Squad;
enum class SquadGridTypes : std::int32_t;

/// What speaks against moving a card into a squad or out of it.
enum class MoveObstacle {
  None,
  Impossible,  // the player sees why: a squad is away, or it's no place for such a card
  ArkAway,
  MonsterInProduction,
  CommanderInProduction,
  WrongPlace,
  NoRoom,
  // These two only warn: it may be done all the same.
  LosesTroops,
  OverCost
};

/// The player moves cards between his squads and the inventory. A place that is taken makes the
/// cards change places. SquadDrafts does what is allowed.
namespace CardMoves {

/// The first one after a warning that the player has accepted.
MoveObstacle AgainstPlacing(const Card& card, const Squad& squad, SquadGridTypes slot,
                            MoveObstacle accepted = {});
MoveObstacle AgainstRemoving(const Card& card, const Squad& squad);

// These tell the player what speaks against it, and ask him where he decides.
void Place(const Card& card, Squad& squad, SquadGridTypes slot, MoveObstacle accepted = {});
void Remove(const Card& card, Squad& squad, MoveObstacle accepted = {});

}  // namespace CardMoves
