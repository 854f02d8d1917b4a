/*
 * Builds commanders from three sources: the server's record of a card, a bare kind, or a slot of a
 * squad. All three pass through RefreshFromCommanderDefinition, which replaces texts, stats and
 * skill, so figures from the server have to be laid over it afterwards. Hiring and releasing share
 * Send, which drops a request while an earlier one is open and compares the commander's state
 * before and after the answer. SortComparer orders commanders for lists, with helpers that read
 * cost and prerequisites.
 */
#include "model/cards/Commander.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Collation.h"
#include "engine/language/Numbers.h"
#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardOrder.h"
#include "model/entities/EntityState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Cards.h"
#include "protocol/Squads.h"
#include "ui/pages/RefusalMessage.h"

using CardOrder::Compare;

namespace {

float CostOf(const Commander& commander) {
  const Ref<CommanderDefinition> definition = commander.Definition();
  return definition ? definition->Stats[Stats::Cost] : 0;
}

// Adds up the levels of the prerequisites as a rough distance to the hire: levels 3 and 5 give 8,
// and no prerequisites give 0.
int RequiredLevels(const Commander& commander) {
  int sum = 0;
  for (const Prerequisite& one : commander.Prerequisites) sum += one.level;
  return sum;
}

// Puts those who are not locked before the locked ones. Two locked ones are told apart by their
// required levels first; level and then cost settle what is still equal.
int CompareLevels(const Commander& a, const Commander& b) {
  const bool isLocked = a.IsLocked();
  if (const int locked = Compare(isLocked, b.IsLocked())) return locked;
  if (isLocked) {
    if (const int required = Compare(RequiredLevels(a), RequiredLevels(b))) return required;
  }
  if (const int level = Compare(a.Stats[Stats::Level], b.Stats[Stats::Level])) return level;
  return Compare(CostOf(a), CostOf(b));
}

}  // namespace

Commander::Commander(const Server::Card& record) { Refresh(record); }

Commander::Commander(Commanders kind) {
  // IsFake and UniqueCardId must be set before the definition is applied: the skill is made with
  // the one, and the definition is looked up by the other.
  IsFake = true;
  InventoryId = GameServer4X::GetFakeObjectID();
  UniqueCardId = std::int32_t(kind);
  LastStaminaUpdate = ServerTime::CurrentTime();
  CommanderState = CommanderStates::Locked;
  RefreshFromCommanderDefinition();
}

Commander::Commander(const Server::BattleSquadSlot& slot, const std::string& squadId)
    : Commander(Commanders(slot.cardId)) {
  SquadId = squadId;
  // Replaces the Locked state that the delegated constructor has set. The stats of the slot then
  // overwrite those of the definition, and stats the slot does not name keep the definition's
  // value.
  CommanderState = CommanderStates::Available;
  for (const Server::Stat& stat : slot.stats) Stats.Set(stat.type, stat.value);
  IsSnapshot = true;
}

Ref<CommanderDefinition> Commander::Definition() const {
  return GameDefinitions::Commanders[CardId()];
}

// The state alone does not decide: a commander in state Locked whose prerequisites are met counts
// as not locked.
bool Commander::IsLocked() const {
  return CommanderState == CommanderStates::Locked &&
         !EntityState::PrerequisitesMet(Prerequisites, false, false);
}

void Commander::Refresh(const Server::Card& record) {
  // A record with the default state is taken as Available.
  CommanderState = record.commanderState == CommanderStates() ? CommanderStates::Available
                                                              : record.commanderState;
  UniqueCardId = record.cardId;
  InventoryId = record.id.value_or("");
  SquadId = record.squadId;
  LastStaminaUpdate = TimeUtils::FromUnixTime(record.lastStaminaUpdate);
  ProductionEndTime = TimeUtils::FromUnixTime(record.productionEndTime);
  IsFavourite = record.favourite;
  // Has to come after UniqueCardId, by which the definition is found, and before RefreshStats,
  // because it replaces Stats as a whole.
  RefreshFromCommanderDefinition();
  RefreshStats(record);
}

void Commander::RefreshFromCommanderDefinition() {
  const Ref<CommanderDefinition> definition = Definition();
  if (!definition) return;
  Labels = definition->Labels;
  CardRarity = definition->CardRarity;
  Stats = definition->Stats;
  Images = definition->Images;
  ValidSlots = definition->ValidSlots;
  Prerequisites = definition->Prerequisites;
  // Reads the level out of Stats, so Stats must have been copied from the definition by now.
  Skills = {New<BattleSkill>(definition->Skill, ToInt(Stats[::Stats::Level]), 0, 0, IsFake)};
}

CardTypes Commander::GetCardType() const { return CardTypes::Commander; }

template <class Request>
void Commander::Send(const AckHandler& acknowledged) {
  const auto order = PlayerOrder::Of<Request>(std::to_string(int(CardId())));
  // A request dropped here never calls the handler.
  if (NetworkBusy || order.IsOpen()) return;
  // Looks the commander up anew by his kind instead of keeping this object, since a first hire
  // brings another card. Without a card of that kind the default state stands in, so a first hire
  // shows as a change too.
  const auto state = [kind = CardId()] {
    const Ref<Commander> now = CardInventoryState::Instance->GetCommanderByType(kind);
    return now ? now->CommanderState : CommanderStates();
  };
  GameServer4X::Send(
      Request{.cardId = CardId()},
      order.UntilAnswered(*this,
                          {kNoOwner, [state, before = state(), acknowledged](int id, int told) {
                             const int status = WithResult(told, state() != before);
                             RefusalMessage::ShowIfRefused(status);
                             acknowledged(id, status);
                           }}));
}

void Commander::Hire(const AckHandler& acknowledged) { Send<Server::HireCommander>(acknowledged); }

void Commander::Release(bool atOnce) {
  atOnce ? Send<Server::QuickReleaseCommander>({}) : Send<Server::ReleaseCommander>({});
}

int Commander::SortComparer(const Commander& a, const Commander& b, CommanderSortType type,
                            bool sortDecending) {
  // Turns the result round for descending lists. The order by name at the end does not use it and
  // always ascends.
  auto directed = [&](int order) { return sortDecending ? -order : order; };
  switch (type) {
    using enum CommanderSortType;
    case Rarity:
      return directed(Compare(CardDefinition::GetRarityIndex(a.CardRarity),
                              CardDefinition::GetRarityIndex(b.CardRarity)));
    case Level:
      return directed(CompareLevels(a, b));
    case Cost:
      return directed(Compare(CostOf(a), CostOf(b)));
    case SquadGrid:
      // The operands are swapped, so the higher squad index comes first when ascending: 3 stands
      // before 1.
      return directed(Compare(b.SquadIndex(), a.SquadIndex()));
    case None:
      break;
  }
  return Collate(definitions::GetString(a.Labels, LabelTypes::Name),
                 definitions::GetString(b.Labels, LabelTypes::Name));
}
