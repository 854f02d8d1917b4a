/*
 * Models one squad, built from the player's own record, from a squad that fought or was shared, or
 * from an enemy's march. SquadCards holds only ids; the cards are looked up in CardInventoryState,
 * in the real or the fake group as RealSquad says, so a lookup can come back null and the sums
 * pass over such cards. Travel times come from the current task, from the tutorial or from a speed
 * that the server is asked for, and all of them end in SetTimes. Questions to the player keep the
 * squad's id instead of the object.
 */
#include "model/squads/Squad.h"

#include <algorithm>
#include <cmath>

#include "core/TimeUtils.h"
#include "core/math/VectorExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/TutorialDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Affinity.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "enums/Tasks.h"
#include "model/StateFacts.h"
#include "model/bases/SquadMovement.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/CardOrder.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"

using VectorExtensions::ToVector;

namespace {

IntVector2 CellOf(Vector2 place) { return {FloorToInt(place.x), FloorToInt(place.y)}; }

Vector2 LocationOn(const OptionalRecord<Server::Task>& task, Vector2 otherwise) {
  // Without a task, or with one that lacks either end, there is no line to move along and the
  // given place stands.
  if (!task || !task->startLocation || !task->endLocation) return otherwise;
  return SquadMovement::GetLiveLocation(*task->startLocation, *task->endLocation, task->startTime,
                                        task->endTime);
}

/// How long squads travel in the tutorial that the player is in, where it says so.
std::optional<float> SecondsInTutorial() {
  if (!PlayerState::me) return {};
  const FTUEPhaseTypes phase = PlayerState::me->FTUEPhase;
  const Ref<FTUETutorialDefinition> tutorial = FTUETutorialDefinition::GetTutorial(phase);
  // Find gives a pointer, so a phase without an entry differs from one whose duration is 0
  // seconds.
  const float* seconds = tutorial ? tutorial->PhaseSquadTravelDurationSeconds.Find(phase) : nullptr;
  return seconds ? std::optional(*seconds) : std::nullopt;
}

/// For the answer to a question: the server may have sent all squads anew meanwhile.
template <class Request>
Callback<void()> WithSquad(const std::string& id, Request request) {
  return {kNoOwner, [id, request] {
            if (const Ref<Squad> squad = SquadState::Instance->Squads[id]) request(*squad);
          }};
}

}  // namespace

// Only the ids and RealSquad are set here; the rest goes through Refresh, the same path that later
// records of this squad take.
Squad::Squad(const Server::Squad& record)
    : SquadId(record.squadId), PlayerId(record.playerId), RealSquad(true) {
  Refresh(record);
}

// The squad gets a made-up id first, because its cards are created with it. RealSquad stays false,
// which sends later card lookups to the fake group, where `keep` puts them.
Squad::Squad(const Server::BattleSquad& squad)
    : SquadId(GameServer4X::GetFakeObjectID()),
      PlayerId(squad.playerId.value_or("")),
      State(SquadStates::Idle) {
  CardInventoryState& inventory = *CardInventoryState::Instance;
  auto keep = [&](SquadGridTypes slot, const auto& card) {
    // SquadCards remembers the id alone, so the card has to be kept in the inventory for
    // GetMonster and GetCommander to find it.
    inventory.KeepFake(card);
    SquadCards.Set(slot, card->InventoryId);
  };
  for (const Server::BattleSquadSlot& slot : squad.cards) {
    if (slot.squadGridType == SquadGridTypes::Commander) {
      keep(slot.squadGridType, New<Commander>(slot, SquadId));
    } else {
      keep(slot.squadGridType, New<Monster>(slot, SquadId, false));
    }
  }
}

// Destination is declared before CurrentTask and thus already set when the task's endLocation is
// read from it; reordering those members would break this. SquadCards stays empty, so
// SquadCommander falls back to FakeCommander. The task gets an id of its own because
// CalculateTimesToDestination ignores tasks without one.
Squad::Squad(const IncomingAttack& attack)
    : SquadId(attack.ID),
      PlayerId(attack.AttackerId),
      State(SquadStates::Deploying),
      Destination(IntVector2::FromVector2(attack.EndLocation)),
      MapLocation(attack.EndLocation),
      CurrentTask(Server::Task{
          .type = Tasks::Attack,
          .startLocation = Server::FloatCoord{attack.StartLocation.x, attack.StartLocation.y},
          .endLocation = Server::Coord{Destination.x, Destination.y},
          .startTime = TimeUtils::ToUnixTime(attack.StartTime),
          .endTime = TimeUtils::ToUnixTime(attack.EndTime),
          .taskId = GameServer4X::GetFakeObjectID()}),
      IsEnemySquad(true),
      FakeCommander(attack.FakeCommander) {}

// Details without a squad give one without cards. The other constructor has already made up an id,
// and the cards were created with it; it is replaced only if there is a movement.
Squad::Squad(const Server::EnemySquadDetails& details)
    : Squad(details.squad ? *details.squad : Server::BattleSquad()) {
  IsEnemySquad = true;
  State = SquadStates::Deploying;
  if (!details.movement) return;
  SquadId = details.movement->id.value_or("");
  CurrentTask = details.movement->task;
  if (!CurrentTask) return;
  // With an id the task counts in CalculateTimesToDestination, which then takes the times from it
  // instead of treating the squad as standing still.
  CurrentTask->taskId = SquadId;
  MapLocation = LocationOn(CurrentTask, MapLocation);
  if (CurrentTask->endLocation) Destination = CellOf(ToVector(*CurrentTask->endLocation));
}

// Written by hand because not all is copied: RealSquad stays false, so the copy looks for its
// cards in the fake group, and the owner, focus, selection and travel times keep their defaults. A
// new field is copied only if it is added here.
Squad::Squad(const Squad& other)
    : SquadId(other.SquadId),
      BaseId(other.BaseId),
      Name(other.Name),
      State(other.State),
      SquadCards(other.SquadCards),
      Destination(other.Destination),
      MapLocation(other.MapLocation),
      CityEntity(other.CityEntity),
      CurrentTask(other.CurrentTask),
      SquadIndex(other.SquadIndex),
      IsInArena(other.IsInArena),
      IsSpecialArenaSquad(other.IsSpecialArenaSquad),
      IsEnemySquad(other.IsEnemySquad),
      FakeCommander(other.FakeCommander),
      StationedBaseId(other.StationedBaseId),
      StationedBaseType(other.StationedBaseType) {}

// Changes the object in place, so whoever holds a Ref to the squad sees the new values. The owner,
// the marks set by pages and the travel times are left as they are.
void Squad::Refresh(const Server::Squad& record) {
  BaseId = record.baseId;
  // Cleared first, or slots that the record no longer names would keep their old cards.
  SquadCards.Clear();
  for (const Server::SquadSlot& slot : record.cards) {
    SquadCards.Set(slot.squadGridType, slot.inventoryId.value_or(""));
  }
  Name = record.name;
  // A record without a location leaves both MapLocation and Destination at their last values.
  if (record.location) {
    MapLocation = ToVector(*record.location);
    const bool isOnTheWay = record.task && record.task->endLocation;
    // A squad without a target has its own cell as destination: at (3.7, 5.2) that is (3, 5).
    Destination = CellOf(isOnTheWay ? ToVector(*record.task->endLocation) : MapLocation);
  }
  CurrentTask = record.task;
  State = record.state;
  SquadIndex = record.squadIndex;
  IsInArena = record.isInArena;
  IsSpecialArenaSquad = record.isSpecialArenaSquad;
  StationedBaseId = record.stationedBaseId;
  StationedBaseType = record.stationedBaseType;
}

// The counterpart of Refresh: each field read there is written here, so a field added to one
// belongs in the other too. The initializers have to follow the order in which Server::Squad
// declares its fields.
Server::Squad Squad::ToServerSquad() const {
  Server::Squad record{.squadId = SquadId,
                       .task = CurrentTask,
                       .location = Server::FloatCoord{MapLocation.x, MapLocation.y},
                       .baseId = BaseId,
                       .state = State,
                       .squadIndex = SquadIndex,
                       .name = Name,
                       .isInArena = IsInArena,
                       .isSpecialArenaSquad = IsSpecialArenaSquad,
                       .stationedBaseId = StationedBaseId,
                       .stationedBaseType = StationedBaseType};
  for (const auto& [slot, card] : SquadCards) {
    record.cards.push_back({.squadGridType = slot, .inventoryId = card});
  }
  return record;
}

bool Squad::IsActive() const {
  return State == SquadStates::Training || IsMoving() || State == SquadStates::Reinforcing;
}

bool Squad::IsMoving() const {
  return State == SquadStates::Deploying || State == SquadStates::Returning;
}

bool Squad::IsOnItsWay() const {
  // Reinforcing covers both the march and the stay after it, so only the end time of the task
  // tells them apart.
  return CurrentTask && (IsMoving() || (State == SquadStates::Reinforcing &&
                                        !ServerTime::HasUnixTimeBeenPassed(CurrentTask->endTime)));
}

bool Squad::CanCancel() const {
  return State == SquadStates::Deploying || State == SquadStates::Reinforcing;
}

Vector2 Squad::LiveLocation() const {
  return IsOnItsWay() ? LocationOn(CurrentTask, MapLocation) : MapLocation;
}

int Squad::CompareTo(const Squad* other) const {
  // A squad comes before a missing one.
  return other ? CardOrder::Compare(SquadIndex, other->SquadIndex) : -1;
}

// Null for an empty commander's slot as well as for a card that the inventory doesn't have.
Ref<Commander> Squad::GetCommander() const {
  const CardInventoryState& inventory = *CardInventoryState::Instance;
  return inventory.GetCommanders(CardGroup())[SquadCards[SquadGridTypes::Commander]];
}

Ref<Monster> Squad::GetMonster(std::string_view inventoryId) const {
  return CardInventoryState::Instance->GetMonsters(CardGroup())[inventoryId];
}

Commanders Squad::SquadCommander() const {
  if (const Ref<Commander> card = GetCommander()) return card->CardId();
  // The player's own squad without a known commander yields none; FakeCommander counts for enemies
  // alone.
  return IsEnemySquad ? FakeCommander : Commanders();
}

LabelMap Squad::Labels() const {
  const Ref<Commander> card = GetCommander();
  const Strings* name = card ? card->Labels.Find(LabelTypes::Name) : nullptr;
  return LabelMap({{LabelTypes::Name, name ? *name : Strings::EMPTY_UNIT}});
}

std::string Squad::SquadOrCommanderName() const {
  // A name given by the player wins; else it is the commander's, and empty if he has no
  // definition.
  if (!Name.empty()) return Name;
  const Ref<CommanderDefinition> commander = GameDefinitions::Commanders[SquadCommander()];
  return commander ? definitions::GetString(commander->Labels, LabelTypes::Name) : "";
}

bool Squad::ContainsCard(std::string_view inventoryId) const {
  return std::ranges::any_of(SquadCards,
                             [&](const auto& entry) { return entry.value == inventoryId; });
}

SquadGridTypes Squad::GetCardSlot(std::string_view inventoryId) const {
  for (const auto& [slot, card] : SquadCards) {
    if (card == inventoryId) return slot;
  }
  // The same answer as for the real commander's card, so a caller who needs to tell them apart has
  // to ask ContainsCard first.
  return SquadGridTypes::Commander;
}

std::vector<Ref<Monster>> Squad::GetMonsters() const {
  std::vector<Ref<Monster>> monsters;
  // Goes through the inventory and not through the slots, so the result follows the inventory's
  // order, and ids without a known monster drop out.
  for (const auto& [id, monster] : CardInventoryState::Instance->GetMonsters(CardGroup())) {
    if (ContainsCard(id)) monsters.push_back(monster);
  }
  return monsters;
}

StateFacts::Troops Squad::GetTroopCountWithProduction() const {
  StateFacts::Troops troops;
  for (const Ref<Monster>& monster : GetMonsters()) {
    troops.count += monster->TroopCount();
    troops.inProduction += monster->TroopsInProduction();
  }
  return troops;
}

int Squad::GetCost() const {
  int cost = 0;
  for (const auto& [slot, card] : SquadCards) {
    if (slot != SquadGridTypes::Commander) cost += CalculateMonsterCost(card);
  }
  return cost;
}

int Squad::CalculateMonsterCost(std::string_view inventoryId) const {
  const Ref<Monster> monster = GetMonster(inventoryId);
  return monster ? ToInt(monster->GetStat(Stats::Cost)) : 0;
}

// Both bonuses are taken from the monster's own value, so they add up instead of multiplying, and
// each is rounded by itself. With an own value of 100, an affinity bonus of 0.25, a race bonus of
// 0.125 and two others of the same race, a positive affinity gives 100 + 25 + 25 = 150 and a
// negative one 100 - 25 + 25 = 100.
DictionaryWithDefault<std::string, int> Squad::CardSiegeCapability() const {
  using enum GlobalSettings;
  const float sameRaceBonus =
      GameDefinitions::GlobalSettingAsFloat(MonsterSiegeRaceBonusMultiplier);
  const float affinityBonus =
      GameDefinitions::GlobalSettingAsFloat(MonsterSiegeRaceAffinityMultiplier);
  const Ref<CommanderDefinition> commander = GameDefinitions::Commanders[SquadCommander()];
  const std::vector<Ref<Monster>> monsters = GetMonsters();

  DictionaryWithDefault<std::string, int> capabilities;
  for (const Ref<Monster>& monster : monsters) {
    const float own = float(monster->GetSiegeCapability());
    // Without a known commander the affinity is the default value, just as for a race that he has
    // no entry for.
    const Affinity affinity = commander ? commander->Affinity[monster->Race] : Affinity();
    const float factor = affinity == Affinity::Positive   ? affinityBonus
                         : affinity == Affinity::Negative ? -affinityBonus
                                                          : 0;
    // The monster counts itself too, hence the 1 taken off: alone of its race it gets no bonus.
    const auto sameRace = std::ranges::count(monsters, monster->Race, &Monster::Race) - 1;
    capabilities.Set(monster->InventoryId,
                     ToInt(own + RoundToEven(own * factor) +
                           RoundToEven(sameRaceBonus * own * float(sameRace))));
  }
  return capabilities;
}

int Squad::GetSiegeCapability() const {
  int sum = 0;
  for (const auto& [card, capability] : CardSiegeCapability()) sum += capability;
  return sum;
}

void Squad::SetTimes(TimeSpan total, TimeSpan left) {
  TotalTimeToDestination = total;
  TimeLeftToDestination = left;
  TimeToDestinationValid = true;
}

// Tries the sources in order: a task, the tutorial, the server, and last a squad that stays where
// it is. `answered` is called at the end only if the times are known by then; after a request its
// acknowledgement calls it.
void Squad::CalculateTimesToDestination(Vector2 customDestination,
                                        const Callback<void()>& answered) {
  // A task with an empty id counts as none; ForceReachedDestination leaves one like that.
  if (CurrentTask && !CurrentTask->taskId.empty()) {
    CalculateTimeLeft();
  } else if (RealSquad && customDestination != MapLocation) {
    if (const std::optional<float> seconds = SecondsInTutorial()) {
      // Whole seconds, as for the times worked out from the server's speed. No request is needed,
      // and the full time is also the time left.
      const TimeSpan time = TimeSpan::FromSeconds(std::trunc(*seconds));
      SetTimes(time, time);
    } else if (const Way way = WayTo(customDestination);
               way_ != way || (!TimeToDestinationValid && !isRequestingTime_)) {
      // Reached when the start, target, cards or speed bonus differ from the last way, even if a
      // request is running, or when the times are unknown and none is. The same way with known
      // times needs no request.
      RequestSpeed(way, answered);
    }
  } else if (!isRequestingTime_) {
    // The squad goes nowhere, so its times are zero. Remembering this as its way makes the next
    // call with a real target differ from it and ask the server. While a request is running
    // nothing is touched, as its answer still needs way_.
    way_ = WayTo(MapLocation);
    Destination = CellOf(MapLocation);
    SetTimes({}, {});
  }
  if (TimeToDestinationValid) answered();
}

Squad::Way Squad::WayTo(Vector2 destination) const {
  Way way{.from = MapLocation,
          .to = destination,
          .speedBonus = GameDefinitions::GlobalSettingAsInt(GlobalSettings::SquadMarchSpeedBonus)};
  for (const auto& [slot, card] : SquadCards) way.cards.push_back(card);
  // Sorted, so that swapping two cards between slots leaves the way equal and causes no new
  // request.
  std::ranges::sort(way.cards);
  return way;
}

void Squad::RequestSpeed(const Way& way, const Callback<void()>& answered) {
  isRequestingTime_ = true;
  // The old times belong to another way and must not pass for known until the speed arrives.
  TimeToDestinationValid = false;
  // Stored before sending, because the answer brings only a speed and the distance is measured
  // along way_.
  way_ = way;
  Destination = CellOf(way.to);
  // That of the last request is still there.
  GameServer4X::_onCalculateSquadMoveSpeedResponse -= {this, &Squad::SquadMoveSpeedResultReceived};
  GameServer4X::_onCalculateSquadMoveSpeedResponse += {this, &Squad::SquadMoveSpeedResultReceived};
  // The speed arrives through the event above, not through this acknowledgement. `answered` runs
  // whatever the status is, so it has to look at TimeToDestinationValid.
  GameServer4X::Send(Server::CalculateSquadMoveSpeed{.squadId = SquadId, .taskType = Tasks::Attack},
                     {this, [this, answered](int, int) {
                        isRequestingTime_ = false;
                        answered();
                      }});
}

void Squad::SquadMoveSpeedResultReceived(const Server::CalculateSquadMoveSpeedResponse& response) {
  // Each squad that has asked hears the event and picks out its own answer by the id.
  if (response.squadId != SquadId) return;
  if (!way_ || !(response.speed > 0)) return;  // has a task by now, or cannot travel
  // The speed is distance per hour: 30 at a speed of 20 takes 1.5 hours, which is 5400 seconds.
  const float hours = (way_->to - way_->from).Length() / response.speed;
  const TimeSpan time = TimeSpan::FromSeconds(std::trunc(hours * 3600));
  SetTimes(time, time);
}

// Needs a CurrentTask, which it doesn't check. For a task from 1000 to 1600 at time 1500 the total
// is 600 seconds and 100 are left; from 1600 on the rest stays at zero instead of turning
// negative.
void Squad::CalculateTimeLeft() {
  const DateTime start = TimeUtils::FromUnixTime(CurrentTask->startTime);
  const DateTime end = TimeUtils::FromUnixTime(CurrentTask->endTime);
  SetTimes(end - start, std::max(end - ServerTime::CurrentTime(), TimeSpan()));
  // With no way a speed that comes late is ignored, and once the task is over the next call asks
  // anew.
  way_.reset();
}

int Squad::CalculateQuickReturnMultiplier() const {
  if (!CurrentTask || CurrentTask->type != Tasks::Return) return 0;
  // Uses the time left as it was last calculated, so CalculateTimeLeft has to run shortly before
  // for a current result.
  return SquadMovement::QuickReturnMultiplier(TimeLeftToDestination);
}

void Squad::CancelProduction() {
  for (const auto& [slot, card] : SquadCards) {
    const Ref<Monster> monster = GetMonster(card);
    // The null check passes over slots whose id belongs to no known monster.
    if (monster && monster->TroopsInProduction() > 0) monster->CancelProduction();
  }
}

void Squad::CancelDeployment() {
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::RETURN_UNIT_CONFIRM_TITLE,
       .infoText = Strings::MENU_CONFIRM_CANCEL_SQUAD,
       .okAction = WithSquad(
           SquadId, [](Squad& squad) { SquadState::Instance->RequestSquadCancelAction(squad); }),
       .okText = Strings::RETURN_UNIT_CONFIRM_TITLE,
       .cancelText = Strings::BUTTON_LATER});
}

void Squad::QuickReturn(const Callback<void()>& onRequest) {
  ConfirmationDialog::ShowConfirm(
      {.headingText = Strings::MENU_ARE_YOU_SURE,
       .infoText = Strings::MENU_CONFIRM_QUICK_RETURN,
       .okAction = WithSquad(SquadId,
                             [onRequest](Squad& squad) {
                               // `onRequest` runs when the request is really sent, which may be
                               // some time after the player has agreed, or not at all if the squad
                               // arrives first.
                               SquadState::Instance->RequestSquadQuickReturn(squad, onRequest);
                             }),
       .okText = Strings::BUTTON_AT_ONCE,
       .cancelText = Strings::BUTTON_LATER});
}

void Squad::ShowSquadOverview(const Ref<Squad>& squad) {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_squad_overview,
       SquadOverviewDialogParameters{squad->IsEnemySquad ? nullptr : squad, squad->SquadId}});
}

void Squad::ForceReachedDestination() {
  // Called for a squad in any other state it does nothing, so a newer order is not wiped out.
  if (State != SquadStates::Returning) return;
  State = SquadStates::Idle;
  CurrentTask = Server::Task();
  Destination = CellOf(MapLocation);
}

void Squad::MarkSquadMonsterStatsAsDirty() const {
  std::vector<std::string> cards;
  for (const auto& [slot, card] : SquadCards) cards.push_back(card);
  CardInventoryState::Instance->MarkMonsterStatsAsDirty(cards);
}
