/*
 * Decides whether a card may enter or leave a squad, and carries the move out through SquadDrafts.
 * AgainstPlacing and AgainstRemoving only name the first obstacle they find; Place and Remove act
 * on it. Most obstacles end the move, but LosesTroops and OverCost can be accepted: the dialog's
 * callback looks up card and squad again and repeats the move with that obstacle accepted, so the
 * other checks run anew.
 */
#include "squads/army/CardMoves.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/CardTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadState.h"
#include "squads/army/SquadDrafts.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/TutorialFacts.h"

namespace {

constexpr auto kReal = CardInventoryState::Group::Real;

Ref<Monster> MonsterOf(const std::string& id) {
  return CardInventoryState::Instance->GetMonsters(kReal)[id];
}
Ref<Card> CardOf(const std::string& id) {
  if (const Ref<Monster> monster = MonsterOf(id)) return monster;
  return CardInventoryState::Instance->GetCommanders(kReal)[id];
}

bool IsCommander(const Card& card) { return card.GetCardType() == CardTypes::Commander; }

bool IsAway(SquadStates state) {
  using enum SquadStates;
  return state == Deploying || state == Reinforcing || state == Returning || state == Stationed ||
         state == DeploymentCancelled;
}

/// Cards in no squad are where they can be had, too.
bool IsAtHand(SquadStates state) {
  return state == SquadStates::Idle || state == SquadStates::Invalid;
}

/// Nobody comes aboard an ark, or leaves it, unless it is docked.
bool CanTransferBetweenBases(const std::string& from, const std::string& to) {
  const Ref<Base> base = BaseState::Instance->GetBase(to);
  return !base || !base->IsArk() || from.empty() || from == to ||
         base->ArkState() == ArkStates::Docked;
}

// Troops in production count as if they were there already, because room in a base is judged by
// the total.
int TroopsOf(const Card& card) { return card.TroopCount() + card.TroopsInProduction(); }
bool IsProducing(const Ref<Monster>& monster) {
  return monster && monster->TroopsInProduction() > 0;
}
bool IsProducing(const Squad& squad) {
  return squad.GetTroopCountWithProduction().inProduction > 0;
}

int TroopsKept() { return GameDefinitions::GlobalSettingAsInt(GlobalSettings::DefaultTroopCount); }

/// No commander, no places.
bool HasPlace(const Squad& squad, SquadGridTypes slot) {
  const std::string& id = squad.SquadCards[SquadGridTypes::Commander];
  const Ref<Commander> commander = CardInventoryState::Instance->GetCommanders(kReal)[id];
  return commander && commander->ValidSlots[slot];
}

/// How many troops the base has without those that would make room.
int TroopsBeside(const Base& base, const Ref<Monster>& covered) {
  // With 900 troops counted in the base and a covered monster that has 200 and 50 more in
  // production, 650 remain.
  return BaseState::Instance->CountMonstersInBase(base.ServerId, true) -
         (covered ? TroopsOf(*covered) : 0);
}

bool IsTooCostly(const Squad& squad, SquadGridTypes place, const Card& card) {
  // The commander is left out of the sum, and so is the card now in the place, since it makes way.
  // With a limit of 10, a card of 4 beside monsters of 3 and 3 still fits: only a sum above the
  // limit is too costly.
  int cost = squad.CalculateMonsterCost(card.InventoryId);
  for (const auto& [slot, id] : squad.SquadCards) {
    if (slot != SquadGridTypes::Commander && slot != place) cost += squad.CalculateMonsterCost(id);
  }
  return cost > GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxUnitCost);
}

MoveObstacle AgainstCommander(const Squad& squad, const Ref<Squad>& from) {
  // Production in either squad holds him, the one he would join or the one he would leave.
  const bool isProducing = IsProducing(squad) || (from && IsProducing(*from));
  return isProducing ? MoveObstacle::CommanderInProduction : MoveObstacle::None;
}

MoveObstacle AgainstMonster(const Card& card, const Squad& squad, SquadGridTypes slot,
                            const Ref<Squad>& from, MoveObstacle accepted) {
  using enum MoveObstacle;
  const Ref<Monster> covered = MonsterOf(squad.SquadCards[slot]);
  const bool staysInSquad = from && from->SquadId == squad.SquadId;
  // Production in the card or in the one it covers blocks a move from outside the squad. A change
  // of place within the squad is free of this, and so is the arena.
  if (!squad.IsForArena() && !staysInSquad &&
      (card.TroopsInProduction() > 0 || IsProducing(covered))) {
    return MonsterInProduction;
  }
  if (!HasPlace(squad, slot)) return WrongPlace;
  // With both a former squad and a covered monster the move is a swap, so the place that the card
  // gives up must suit the other squad's commander too.
  if (from && covered && !HasPlace(*from, from->GetCardSlot(card.InventoryId))) return WrongPlace;

  const Ref<Base> base = BaseState::Instance->GetBase(squad.BaseId);
  // A card from another squad of the same base adds no troops to it. For others, with 650 troops
  // beside the card and a maximum of 1000, 350 more still fit and 351 do not.
  const bool bringsTroops = !squad.IsForArena() && !(from && from->BaseId == squad.BaseId);
  if (base && bringsTroops &&
      TroopsOf(card) + TroopsBeside(*base, covered) > base->GetMaxTroops()) {
    return NoRoom;
  }
  // Only a card that comes from no squad pushes the covered monster out; otherwise the two change
  // places.
  const bool sendsAway = !squad.IsForArena() && !from && covered;
  // These comparisons depend on the order of the MoveObstacle values. With LosesTroops before
  // OverCost, accepting the loss still brings up the cost, and accepting the cost doesn't bring up
  // the loss again.
  if (accepted < LosesTroops && sendsAway && covered->TroopCount() > TroopsKept()) {
    return LosesTroops;
  }
  return accepted < OverCost && !staysInSquad && IsTooCostly(squad, slot, card) ? OverCost : None;
}

/// For the player's answer: meanwhile the server may have sent all squads and cards anew.
template <class Move>
Callback<void()> WithBoth(const Card& card, const Squad& squad, Move move) {
  // Holds ids, not references, and drops the move if either is gone by the time of the answer.
  return {kNoOwner, [cardId = card.InventoryId, squadId = squad.SquadId, move] {
            const Ref<Card> present = CardOf(cardId);
            const Ref<Squad> target = SquadState::Instance->Squads[squadId];
            if (present && target) move(*present, *target);
          }};
}

void AskAboutTroops(const Card& leaving, const Callback<void()>& confirmed) {
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::BATTLE_LOG_MONSTER_COUNT_LIMIT_HEADER,
       .infoText = {Strings::BATTLE_LOG_MONSTER_COUNT_LIMIT_BODY,
                    {leaving.Labels[LabelTypes::Name], std::to_string(TroopsKept())}},
       .okAction = confirmed,
       .okText = Strings::BUTTON_GO_ON,
       .cancelText = Strings::BUTTON_LATER});
}

void ExplainNoRoom(const Squad& squad, SquadGridTypes slot) {
  const Ref<Base> base = BaseState::Instance->GetBase(squad.BaseId);
  // The base is there, as NoRoom is only given where one was found. The number shown leaves out
  // the covered monster, just as the check did.
  const int troops = TroopsBeside(*base, MonsterOf(squad.SquadCards[slot]));
  GeneralInfoDialog::ShowAtOnce({Strings::TROOP_CAPACITY_OVERLOAD_HEADER,
                                 {base->IsCity() ? Strings::TROOP_CAPACITY_OVERLOAD_CITY
                                                 : Strings::TROOP_CAPACITY_OVERLOAD_ARK,
                                  {std::to_string(troops), std::to_string(base->GetMaxTroops())}}});
}

void Explain(MoveObstacle refusal) {
  using enum Strings;
  const auto show = [](Strings heading, Strings text) {
    GeneralInfoDialog::ShowAtOnce({heading, text});
  };
  switch (refusal) {
    case MoveObstacle::ArkAway:
      return show(SQUAD_INVALID_ARK_ASSIGNMENT_HEADER, SQUAD_INVALID_ARK_ASSIGNMENT_BODY);
    case MoveObstacle::MonsterInProduction:
      return show(UNIT_MONSTER_UNMOVABLE_WHEN_IN_PRODUCTION_HEADER,
                  UNIT_MONSTER_UNMOVABLE_WHEN_IN_PRODUCTION_MESSAGE);
    case MoveObstacle::CommanderInProduction:
      return show(UNIT_COMMANDER_UNMOVABLE_WHEN_UNIT_IN_PRODUCTION_HEADER,
                  UNIT_COMMANDER_UNMOVABLE_WHEN_UNIT_IN_PRODUCTION_MESSAGE);
    case MoveObstacle::WrongPlace:
      return show(UNIT_MONSTER_SLOT_INVALID_HEADER, UNIT_MONSTER_SLOT_INVALID_MESSAGE);
    // Impossible comes here, and such a move ends without a message.
    default:
      return;
  }
}

}  // namespace

MoveObstacle CardMoves::AgainstPlacing(const Card& card, const Squad& squad, SquadGridTypes slot,
                                       MoveObstacle accepted) {
  using enum MoveObstacle;
  if (squad.State != SquadStates::Idle || !IsAtHand(card.State())) return Impossible;
  if (IsCommander(card) != (slot == SquadGridTypes::Commander)) return Impossible;
  if (squad.SquadCards[slot] == card.InventoryId) return Impossible;
  const std::string from = card.BaseId();
  // The helper looks only at the base in its second argument, so it is asked both ways: first for
  // an ark that the card would board, then for one that it would leave.
  if (GameDefinitions::GlobalSettingAsBool(GlobalSettings::RestrictUnitAssignmentToNonDockedArks) &&
      !(CanTransferBetweenBases(from, squad.BaseId) &&
        CanTransferBetweenBases(squad.BaseId, from))) {
    return ArkAway;
  }
  const Ref<Squad> holder = SquadDrafts::HolderOf(card, squad);
  return IsCommander(card) ? AgainstCommander(squad, holder)
                           : AgainstMonster(card, squad, slot, holder, accepted);
}

MoveObstacle CardMoves::AgainstRemoving(const Card& card, const Squad& squad) {
  using enum MoveObstacle;
  // This is less strict than placing, which needs an Idle squad: here only the states of IsAway
  // refuse.
  if (IsAway(squad.State) || !squad.ContainsCard(card.InventoryId)) return Impossible;
  if (IsCommander(card)) return IsProducing(squad) ? CommanderInProduction : None;
  if (card.TroopsInProduction() > 0) return MonsterInProduction;
  // If 100 troops are kept, a monster with 100 leaves without a question and one with 101 raises
  // it.
  return !squad.IsForArena() && card.TroopCount() > TroopsKept() ? LosesTroops : None;
}

void CardMoves::Place(const Card& card, Squad& squad, SquadGridTypes slot, MoveObstacle accepted) {
  const MoveObstacle obstacle = AgainstPlacing(card, squad, slot, accepted);
  // Passes on the obstacle just met as the accepted one, so the second call gets past it and can
  // still stop at another.
  const auto goOn = WithBoth(
      card, squad, [slot, obstacle](const Card& c, Squad& s) { Place(c, s, slot, obstacle); });
  switch (obstacle) {
    case MoveObstacle::None:
      return SquadDrafts::Instance->Place(card, squad, slot);
    case MoveObstacle::LosesTroops:
      // The troops at stake are those of the monster already in the place, not of the card being
      // placed. It exists, since LosesTroops is only given for a covered one.
      return AskAboutTroops(*MonsterOf(squad.SquadCards[slot]), goOn);
    case MoveObstacle::OverCost:
      // This informs and doesn't ask: closing the dialog goes on with the move.
      return GeneralInfoDialog::ShowAtOnce({.headingText = Strings::SQUAD_OVERCOST_HEADER,
                                            .infoText = Strings::SQUAD_OVERCOST_BODY,
                                            .onDialogClosed = {kNoOwner, [goOn] {
                                                                 TutorialFacts::FTUETriggerEvent(
                                                                     "SQUAD_OVERCOST_HEADER");
                                                                 goOn();
                                                               }}});
    case MoveObstacle::NoRoom:
      return ExplainNoRoom(squad, slot);
    default:
      return Explain(obstacle);
  }
}

void CardMoves::Remove(const Card& card, Squad& squad, MoveObstacle accepted) {
  const MoveObstacle obstacle = AgainstRemoving(card, squad);
  // AgainstRemoving isn't told what was accepted and names LosesTroops again after the player has
  // agreed, so it is let through here.
  if (obstacle == MoveObstacle::None || obstacle == accepted) {
    SquadDrafts::Instance->Remove(card, squad);
  } else if (obstacle == MoveObstacle::LosesTroops) {
    AskAboutTroops(card, WithBoth(card, squad, [](const Card& c, Squad& s) {
                     Remove(c, s, MoveObstacle::LosesTroops);
                   }));
  } else {
    Explain(obstacle);
  }
}
