/*
 * Turns a squad into the bound fields of one view: its cards, state, times and costs.
 * RefreshImmediate rebuilds everything in a fixed order, as the state is derived from the cards
 * and the way from the state. Updates of squads or cards trigger it only if they concern the squad
 * shown. Between them OnUpdate renews just what moves with the clock, the way and the training
 * text. A custom destination lets the view calculate a march that has not begun.
 */
#include "views/squads/SquadView.h"

#include <algorithm>
#include <array>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/Commanders.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "model/StateFacts.h"
#include "model/bases/BaseState.h"
#include "model/cards/CardInventoryState.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "model/store/SpendGate.h"
#include "net/ServerTime.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"

MEMBERS(SquadViewManager)
MEMBERS(SquadView, _onSelect, Cards, SlotFilled, ValidSlots, IsEmpty, HasCommander, CommanderImage,
        TotalCost, MaxCost, CurrentTroops, TroopsInProduction, TotalTroops, ProductionEndTime,
        SiegeCapability, LowestStamina, LowStamina, State, IsActive, CanModify, CanDeploy,
        CanCancel, CanReturnAtOnce, ValidForSelection, Selected, Locked, SquadIndex, IsEnemySquad,
        RealSquad, IsArenaSquad, IsFocus, Task, Location, Destination, TimesToDestinationValid,
        TotalTimeToDestination, TimeLeftToDestination, ReachedDestination, BattleInProgress,
        LowPredictedStamina, CompiledQuickReturnCost, OnSelect, OnCancel, OnQuickReturn,
        ViewSquadOverview, GotoLocation, GotoStart, GotoDestination)

using enum SquadStates;

namespace {

// The commander's place is left out: stamina, production and the check of the layout go by the
// monsters.
constexpr std::array kMonsterSlots = {SquadGridTypes::BackTop,     SquadGridTypes::BackMiddle,
                                      SquadGridTypes::BackBottom,  SquadGridTypes::FrontTop,
                                      SquadGridTypes::FrontMiddle, SquadGridTypes::FrontBottom};

bool IsAway(SquadStates state) {
  // Training is not among them: such a squad is active, yet can still be modified.
  return state == Deploying || state == Reinforcing || state == Returning;
}

Ref<Card> CardIn(const Squad& squad, SquadGridTypes slot) {
  const std::string* id = squad.SquadCards.Find(slot);
  if (!id) return {};
  const CardInventoryState& cards = *CardInventoryState::Instance;
  // The same slots may refer to real or to fake cards; the squad decides in which group its ids
  // are looked up.
  const auto group =
      squad.RealSquad ? CardInventoryState::Group::Real : CardInventoryState::Group::Fake;
  if (slot == SquadGridTypes::Commander) return cards.GetCommanders(group)[*id];
  return cards.GetMonsters(group)[*id];
}

ResourceAmount QuickReturnCost(const Squad& squad) {
  const Ref<StoreItem> item = GameDefinitions::StoreItems[StoreItems::QuickReturn];
  // The price grows or shrinks with the squad's multiplier; without a store item it is 0 gold.
  return item ? item->Cost * squad.CalculateQuickReturnMultiplier() : ResourceAmount::Gold(0);
}

}  // namespace

void SquadView::OnEnable() {
  ManagedItemView::OnEnable();
  Listen(SquadState::_onUpdateSquadStates, &SquadView::OnSquadsUpdated);
  Listen(CardInventoryState::_onUpdateInventoryState, &SquadView::OnCardsUpdated);
}

void SquadView::OnSquadsUpdated(const Server::UpdateSquadStates& update) {
  if (!Item()) return;
  const auto record = std::ranges::find(update.squads, Item()->SquadId, &Server::Squad::squadId);
  if (record != update.squads.end()) RefreshImmediate();
}

void SquadView::OnCardsUpdated(const Server::UpdateInventoryState& update) {
  const bool isShown = Item() && std::ranges::any_of(update.cardsAdded, [&](const auto& record) {
                         // Records without an id are passed over, and only cards that are in this
                         // squad cause a refresh.
                         return record.id && Item()->ContainsCard(*record.id);
                       });
  if (isShown) Refresh();
}

void SquadView::RefreshImmediate() {
  // A blank squad stands in for a missing one, so that the fields are reset instead of keeping the
  // values of the squad before. Locked tells the two apart, and so does SquadIndex, which counts
  // from 1 for a squad and is 0 without one.
  const Ref<Squad> squad = Item() ? Item() : New<Squad>(Server::Squad());
  Locked = !Item();
  SquadIndex = Item() ? squad->SquadIndex + 1 : 0;
  IsOwnSquad = !Item() || PlayerState::IsMe(squad->PlayerId);
  IsEnemySquad = squad->IsEnemySquad;
  RealSquad = squad->RealSquad;
  IsArenaSquad = squad->IsForArena();
  IsStationed = !squad->StationedBaseId.empty();
  IsFocus = squad->IsFocus;
  Selected = squad->SelectedForAttack;
  // The order matters: ShowState judges the slots, cost and troops set here, and ShowWay uses the
  // State, IsActive and CanDeploy that ShowState sets.
  ShowCards(*squad);
  ShowState(*squad);
  ShowWay(*squad);
}

void SquadView::ShowCards(const Squad& squad) {
  IsEmpty = squad.SquadCards.empty();
  const Ref<Commander> commander = RefCast<Commander>(CardIn(squad, SquadGridTypes::Commander));
  ShowCard(SquadGridTypes::Commander, commander, true);
  // Optional, to keep a squad without monsters apart from one with stamina 0. Monsters at 80, 35
  // and 60 give 35; without monsters LowestStamina is 0 but LowStamina stays false.
  std::optional<float> stamina;  // of the most tired one
  DateTime produced;
  for (const SquadGridTypes slot : kMonsterSlots) {
    const Ref<Card> card = CardIn(squad, slot);
    // Which places are open depends on the commander; without one they are all closed.
    ShowCard(slot, card, commander && commander->ValidSlots[slot]);
    if (!card) continue;
    // Brings the value up to date before it is read from the stats below.
    card->UpdateStaminaValue();
    const float own = card->Stats[Stats::Stamina];
    stamina = std::min(stamina.value_or(own), own);
    // The latest end counts, since the squad is ready only when its last monster is.
    produced = std::max(produced, card->ProductionEndTime);
  }
  LowestStamina = ToInt(stamina.value_or(0));
  LowStamina = stamina && LowestStamina <= GameDefinitions::GlobalSettingAsInt(
                                               GlobalSettings::LowStaminaThreshold);
  ProductionEndTime = produced;

  // The land tile's commander fills its slot, but is not presented as a commander.
  HasCommander = commander && commander->CardId() != Commanders::LandTileCommander;
  if (HasCommander) {
    CommanderImage.SetCRC(commander->Images[ImageTypes::Thumb], CRCUtils::DefaultSprite);
  } else {
    CommanderImage = Handle<Sprite>();
  }
  TotalCost = squad.GetCost();
  MaxCost = GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaxUnitCost);
  const StateFacts::Troops troops = squad.GetTroopCountWithProduction();
  CurrentTroops = troops.count;
  TroopsInProduction = troops.inProduction;
  TotalTroops = troops.count + troops.inProduction;
  SiegeCapability = squad.GetSiegeCapability();
}

void SquadView::ShowCard(SquadGridTypes slot, const Ref<Card>& card, bool isOpen) {
  Cards[slot] = card;
  SlotFilled[slot] = bool(card);
  ValidSlots[slot] = isOpen;
}

void SquadView::ShowState(const Squad& squad) {
  const SquadStates state = FindState(squad);
  // Stored before the labels are made, because StateText reads State.
  State = state;
  IsActive = IsAway(state) || state == Training;
  CanModify = Item() && !IsAway(state);
  CanDeploy = state == Idle;
  CanCancel = IsOwnSquad && squad.CanCancel();
  // Asks the squad's own state, not the derived one: a returning squad that is over its cost shows
  // as OverCost and can still be brought home.
  CanReturnAtOnce = IsOwnSquad && squad.State == Returning;

  const std::string name = squad.SquadOrCommanderName();
  PopulateLabels(squad.Labels());
  // After PopulateLabels, so that a name of the squad's own replaces the general label; an empty
  // one leaves that label in place.
  if (!Item() || !name.empty()) Labels[LabelTypes::Name] = name;
  Labels[LabelTypes::State] = Item() ? StateText(squad) : "";
}

/// What it trains takes its time.
std::string SquadView::StateText(const Squad& squad) const {
  const Ref<SquadStateDefinition> definition = GameDefinitions::SquadStateDefinitions[State];
  const std::string text =
      definition ? definitions::GetString(definition->Labels, LabelTypes::State) : "";
  if (State == Stationed) {
    const Ref<EntityDefinition> base = GameDefinitions::Entities[squad.StationedBaseType];
    return Format(text, base ? definitions::GetString(base->Labels, LabelTypes::Name) : "");
  }
  const TimeSpan left = *ProductionEndTime - ServerTime::CurrentTime();
  // Only training with time left gets a duration added; in the other cases the plain text is
  // enough.
  if (State != Training || left <= TimeSpan()) return text;
  return Format(StringTable::GetString(Strings::STATE_UNTIL), text,
                TimeFormatting::LocaliseDuration(left, {.dynamic = true}));
}

// The first match wins, so problems of the layout and cost hide what the squad is doing: at a cost
// of 120 with 100 allowed it is OverCost even while troops are in production.
SquadStates SquadView::FindState(const Squad& squad) {
  if (!HasValidLayout()) return InvalidLayout;
  if (TotalCost > MaxCost) return OverCost;
  if (TroopsInProduction > 0) return Training;
  if (!SlotFilled[SquadGridTypes::Commander]) return Empty;
  if (CurrentTroops == 0) return NoMonsters;
  return IsStationed ? Stationed : squad.State;
}

bool SquadView::HasValidLayout() {
  // Without a commander the layout is valid only if there are no troops, and FindState can then go
  // on to report Empty.
  if (!SlotFilled[SquadGridTypes::Commander]) return CurrentTroops == 0;
  return std::ranges::all_of(kMonsterSlots,
                             [this](auto slot) { return !SlotFilled[slot] || ValidSlots[slot]; });
}

bool SquadView::IsValidForSelection(const Squad& squad) const {
  if (squad.IsForArena()) return true;
  // Without a custom destination there is no target to check, and being deployable is enough.
  if (!CanDeploy || !customDestination_) return CanDeploy;
  const Ref<::Base> base = BaseState::Instance->GetBase(squad.BaseId);
  // An ark that has not landed cannot send its squads out.
  if (base && base->IsArk() && base->ArkState() != ArkStates::Landed) return false;
  // The player's own city only where he may free himself.
  const Ref<::Base> city = BaseState::Instance->City();
  if (!city || city->Location != *Destination) return true;
  const Ref<Player> owner = PlayerState::GetPlayer(customDestination_->PlayerId, false);
  return owner && owner->IsSubjugated();
}

int SquadView::CompareTo(const SquadView* other) const {
  if (!other) return -1;
  return Item() ? Item()->CompareTo(other->Item().get()) : 1;
}

void SquadView::SetCustomDestination(const Ref<Tile>& tile) {
  customDestination_ = tile;
  // The destination and the times depend on the tile, so they are worked out again at once.
  if (Item()) ShowWay(*Item());
}

void SquadView::ShowWay(Squad& squad) {
  Task = squad.CurrentTask ? *squad.CurrentTask : Server::Task();
  Location = squad.MapLocation;
  // A squad under way keeps its real destination even if a custom one is set; one that is neither
  // away nor given a tile has its own place as destination.
  if (IsAway(squad.State)) {
    Destination = squad.Destination;
  } else if (customDestination_) {
    Destination = IntVector2{customDestination_->X, customDestination_->Y};
    squad.CalculateTimesToDestination(Destination, {});  // OnUpdate sees when they are known
  } else {
    Destination = squad.MapLocation;
  }
  RefreshWay();
  // Comes after Destination is set, since IsValidForSelection compares the city's location with
  // it.
  ValidForSelection = Item() && IsValidForSelection(squad);
}

bool SquadView::IsTravelling() const {
  return Item() && Item()->CurrentTask && !Item()->CurrentTask->taskId.empty();
}

void SquadView::OnUpdate() {
  // Other squads have no times that run, so they cost nothing per frame.
  if (IsTravelling() || (Item() && customDestination_)) RefreshWay();
  if (Item() && State == Training) Labels[LabelTypes::State] = StateText(*Item());
}

void SquadView::RefreshWay() {
  if (IsTravelling()) Item()->CalculateTimeLeft();
  const bool isKnown = (IsTravelling() || customDestination_) && Item()->TimeToDestinationValid;
  TotalTimeToDestination = isKnown ? Item()->TotalTimeToDestination : TimeSpan();
  TimeLeftToDestination = isKnown ? Item()->TimeLeftToDestination : TimeSpan();
  TimesToDestinationValid = isKnown;
  // A time of zero also stands for an unknown one, hence the check of isKnown.
  ReachedDestination = isKnown && TimeLeftToDestination <= TimeSpan();
  BattleInProgress = ReachedDestination && Item()->State == Deploying;
  CompiledQuickReturnCost = IsTravelling() ? QuickReturnCost(*Item()) : ResourceAmount::Gold(0);

  const Vector2 place = Item() ? Item()->LiveLocation() : Vector2();
  // Written before the stamina forecast, which measures the remaining way from this position.
  PositionOnGrid = {place.x, place.y};
  LowPredictedStamina =
      isKnown && MovementUsesStamina() && std::ranges::any_of(kMonsterSlots, [this](auto slot) {
        const Ref<Card>& card = Cards[slot];
        // One monster that would arrive with less than 1 stamina is enough for the warning.
        return card &&
               card->PredictStaminaOnArrival(RemainingMovement(), TimeLeftToDestination) < 1;
      });
}

bool SquadView::MovementUsesStamina() const { return State != Reinforcing && State != Returning; }

Vector2 SquadView::RemainingMovement() const {
  // Nothing is left to go for a squad that is neither active nor given a custom destination.
  if (!IsActive && !customDestination_) return {};
  // As a vector, not a length: from (7, 8) to (10, 4) it is (3, -4).
  return *Destination - PositionOnGrid->XY();
}

void SquadView::OnCancel() {
  if (Item()) Item()->CancelDeployment();
}

void SquadView::OnQuickReturn() {
  if (Item()) ReturnAtOnce(*Item());
}

void SquadView::ReturnAtOnce(const Squad& squad) {
  // A further press does nothing while the squad is busy.
  if (squad.NetworkBusy) return;
  // Meanwhile it may have come home, and all squads may have been sent anew.
  const auto request = [id = squad.SquadId] {
    const Ref<Squad> returning = SquadState::Instance->Squads[id];
    if (returning) SquadState::Instance->RequestSquadQuickReturn(*returning);
  };
  // The price is worked out anew at the press. The request is only handed over here, for the gate
  // to run once the cost can be met.
  SpendGate::CanAffordOrPromptForGold({QuickReturnCost(squad)},
                                      StringTable::GetString(Strings::MENU_QUICK_RETURN),
                                      {kNoOwner, request});
}

void SquadView::ViewSquadOverview() {
  if (Item()) Squad::ShowSquadOverview(Item());
}

void SquadView::GotoLocation() {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = PositionOnGrid->XY(), .SelectTile = true});
}

void SquadView::GotoStart() {
  // The start is known only from a task that carries one; otherwise the map stays where it is.
  if (!Item() || !Item()->CurrentTask || !Item()->CurrentTask->startLocation) return;
  const Server::FloatCoord& start = *Item()->CurrentTask->startLocation;
  MapFacts::ViewCoordinates({.DesiredFocusPoint = {start.x, start.y}, .SelectTile = true});
}

void SquadView::GotoDestination() {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Destination, .SelectTile = true});
}
