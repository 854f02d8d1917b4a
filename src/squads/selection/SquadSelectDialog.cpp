/*
 * Shows the squads of one base at a time, keeps the ids of those chosen across bases, and sends
 * them to a tile, a nest or the arena. OnShow resets the choice and lists the bases, which leads
 * through ShowBase and ShowSquads to RefreshSelection. That method derives the marks on squads,
 * the totals and the permitted actions from the ids, so changes to the choice have to end there.
 * Attack and Reinforce lead through Send to a request per squad. Answers may come after the dialog
 * has closed or opened for something else, so they compare timesClosed_ with the value from when
 * they were asked for.
 */
#include "squads/selection/SquadSelectDialog.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/ArkStates.h"
#include "enums/BattleTypes.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/ReportTypes.h"
#include "enums/SquadStates.h"
#include "enums/Strings.h"
#include "enums/Tasks.h"
#include "model/arena/ArenaState.h"
#include "model/bases/BaseState.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/battles/BattleLogState.h"
#include "model/entities/EntityState.h"
#include "model/map/LightweightTileInfo.h"
#include "model/map/MapFacts.h"
#include "model/notifications/ToastSystem.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Reports.h"
#include "squads/army/SquadDrafts.h"
#include "squads/selection/TileAttack.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(SquadSelectDialog, squads, bases, tileInfo, TaskType, TargetName, HasTile, HasTarget,
        HasBases, GoingSquads, CanAttack, CanReinforce, Deed, TotalSiegeDamage, HasToBesiege,
        Distance, StaminaCost, RequestingData, Attack, Reinforce, OnCancel)

namespace {

constexpr auto kPage = GuiPageIdentifier::s_dialog_squad_selection;

// A task with an empty id counts as no task.
bool IsFree(const Squad& squad) { return !squad.CurrentTask || squad.CurrentTask->taskId.empty(); }

/// The squads of arks stay there until these have landed.
bool LetsSquadsGo(const Base& base) {
  return base.CanHoldSquads() && (!base.IsArk() || base.ArkState() == ArkStates::Landed);
}

/// Hordes, nests and shrines fall with those who defend them, and so does free land.
bool HasWalls(const Tile& tile) {
  using enum Entities;
  const Entities kind = tile.BuildingType;
  // Without a building, the owner decides: a player's land has to be besieged, while a tile with
  // no player id does not.
  if (kind == None) return !tile.PlayerId.empty();
  return kind != Horde && kind != RaidBoss && kind != DarkShrine;
}

PlayerOrder Departure(const Squad& squad) {
  // Reinforcing uses this key too, although it names the attack message. So a squad with either
  // order still open can't be sent again.
  return PlayerOrder::Of<Server::AttackMoveSquad>(squad.SquadId);
}

PlayerOrder FightAt(CityTiles nest) {
  // The key is the nest and not the squad, so a second squad can't be sent against the same nest
  // while the first order is open.
  return PlayerOrder::Of<Server::BattleMonsterNestSquad>(std::to_string(int(nest)));
}

bool MayLeave(const Squad& squad) {
  const Ref<Base> base = BaseState::Instance->GetBase(squad.BaseId);
  // A squad whose base isn't found is not held back by it.
  return IsFree(squad) && !Departure(squad).IsOpen() && (!base || LetsSquadsGo(*base));
}

std::vector<Ref<Squad>> SquadsIn(const std::string& baseId) {
  std::vector<Ref<Squad>> squads = SquadState::Instance->GetSquadsInBase(baseId);
  std::erase_if(squads,
                [](const auto& squad) { return squad->IsForArena() || squad->SquadCards.empty(); });
  return squads;
}

bool HasNestAt(CityTiles place) {
  return std::ranges::any_of(EntityState::Instance->Entities, [=](const Ref<Entity>& one) {
    return one->Location == place && one->Definition()->IsMonsterNest();
  });
}

void Close() {
  DialogSystem::ClosePages({kPage});
  OverlaySystem::HidePage(GuiPageIdentifier::s_overlay_map_tile_info);
}

}  // namespace

void SquadSelectDialog::OnEnable() {
  Listen(squads->onSelect, &SquadSelectDialog::Toggle);
  Listen(squads->RefreshHandlers, &SquadSelectDialog::PrepareViews);
  Listen(tileInfo->Attackable.Changed, &SquadSelectDialog::RefreshSelection);
  Listen(tileInfo->Reinforcable.Changed, &SquadSelectDialog::RefreshSelection);
  ListenWhileOpen(tileInfo->Tile.Changed, &SquadSelectDialog::CloseIfTargetIsGone);
  ListenWhileOpen(SquadState::_onUpdateSquadStates, &SquadSelectDialog::ShowSquads);
  ListenWhileOpen(PlayerOrder::Changed, &SquadSelectDialog::RefreshSelection);
  Listen(GameServer4X::_onUpdatePlayerReports, &SquadSelectDialog::OnReports);
  Listen(DialogSystem::OnPageClosed, &SquadSelectDialog::OnDialogClosed);
}

void SquadSelectDialog::OnShow(const GuiPageParameters& parameters) {
  chosen_.clear();
  const auto* opened = parameters.As<SquadSelectDialogParameters>();
  opened_ = opened ? *opened : SquadSelectDialogParameters();
  isInUse_ = true;
  TaskType = opened_.TaskType;
  Deed = TaskType == Tasks::Arena ? Strings::BUTTON_CHOOSE : Strings::BUTTON_ATTACK;
  HasTile = IsForMap();
  if (IsForMap()) {
    tileInfo->RefreshTileView(opened_.TileData);
    opened_.TileData = tileInfo->Tile;  // a copy, since the map uses its records again
    tileInfo->RequestDetailedTileInfo();
    HasToBesiege = HasWalls(*opened_.TileData);
  }
  // The name comes from the tile and base that were set above, so this can't move before that
  // block.
  TargetName = FindTargetName();
  HasTarget = !TargetName->empty();
  ListBases();
}

void SquadSelectDialog::OnReturn(const GuiPageParameters&) {
  // Does again what the listeners do on changes to squads and tile, in case some came while
  // another page lay on top.
  ShowSquads();
  CloseIfTargetIsGone();
}

/// Squads would find bare land.
void SquadSelectDialog::CloseIfTargetIsGone() {
  const Ref<Tile>& now = tileInfo->Tile;
  // While an answer is due, the player's own attack may be what cleared the tile, so nothing is
  // reported then.
  if (RequestingData || !IsForMap() || !now || now->BuildingType != Entities::None) return;
  // Only a building that has vanished counts. A tile that was bare when the dialog opened is still
  // a valid target.
  if (opened_.TileData->BuildingType == Entities::None) return;
  DialogSystem::ClosePages({kPage});
  GeneralInfoDialog::ShowDialog({{"{0}", {*TargetName}}, Strings::SQUAD_TARGET_GONE});
}

/// It may have been closed while another one covered it.
void SquadSelectDialog::OnDialogClosed() {
  if (!isInUse_ || DialogSystem::PageIsOpen(kPage)) return;
  // Makes pending answers stale: one that was asked for at 2 finds 3 here and leaves the dialog
  // alone.
  ++timesClosed_;
  isInUse_ = RequestingData = awaitsNest_ = false;
  chosen_.clear();
  // With no ids left and isInUse_ false, this takes the attack mark off every squad, including
  // those on their way.
  RefreshSelection();
}

std::string SquadSelectDialog::FindTargetName() const {
  const auto nameOf = [](const auto& definition) {
    return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
  };
  if (IsForMap()) {
    const Ref<Base> base = tileInfo->Base;
    return base ? base->GetName(false)
                : nameOf(GameDefinitions::Terrains[opened_.TileData->Terrain]);
  }
  // No nest is named, as for the arena, so the target stays hidden.
  if (opened_.CityTile == CityTiles()) return "";
  const Ref<Entity> nest = EntityState::Instance->EntitiesById.FindValue(
      [this](const auto& entity) { return entity->Location == opened_.CityTile; });
  return nest ? nameOf(nest->Definition()) : "";
}

/// The nearest one that has squads is chosen at first. Only the city has to do with its nests.
void SquadSelectDialog::ListBases() {
  std::vector<Ref<Base>> found = BaseState::Instance->GetBases([this](const Base& base) {
    return opened_.TaskType == Tasks::BattleMonsterNest ? base.IsCity()
           : opened_.TaskType == Tasks::Arena           ? base.CanHoldSquads()
                                                        : LetsSquadsGo(base);
  });
  StableSort(found, &BaseState::CreationDateSort);
  bases->ClearEntries();
  for (const Ref<Base>& base : found) {
    bases->AddEntry(base->GetName(false), {this, [this, id = base->ServerId] { ShowBase(id); }});
  }
  HasBases = found.size() > 1;
  if (found.empty()) return ShowBase("");
  const auto remoteness = [this](const Ref<Base>& base) {
    const float distance = IsForMap() ? (base->Location - opened_.TileData->Location).Length() : 0;
    // Pairs compare their first part first, and false comes before true. An empty base at distance
    // 3 gives (true, 3), one with squads at 10 gives (false, 10), and the second wins. Off the
    // map, distances are all 0, so the first in the sorted list with squads is taken.
    return std::pair{SquadsIn(base->ServerId).empty(), distance};
  };
  const auto nearest = std::ranges::min_element(found, {}, remoteness);
  // Entries were added in the order of found, so the position in one is the index in the other.
  bases->SelectEntry(int(nearest - found.begin()));
  ShowBase((*nearest)->ServerId);
}

void SquadSelectDialog::ShowBase(const std::string& baseId) {
  baseId_ = baseId;
  const Ref<Base> base = BaseState::Instance->GetBase(baseId);
  // Without a base or a tile the distance counts as 0. The stamina cost is rounded down, so 4.8
  // would show as 4.
  Distance = base && IsForMap() ? (base->Location - opened_.TileData->Location).Length() : 0;
  StaminaCost = FloorToInt(Card::CalculateStaminaCost(Distance));
  ShowSquads();
}

void SquadSelectDialog::ShowSquads() {
  squads->SetItems(SquadsIn(baseId_));
  RefreshSelection();
}

void SquadSelectDialog::PrepareViews() {
  for (SquadView& view : squads->Views()) view.SetCustomDestination(opened_.TileData);
}

Server::Coord SquadSelectDialog::Destination() const {
  return {opened_.TileData->X, opened_.TileData->Y};
}

bool SquadSelectDialog::IsOnItsWayHere(const Squad& squad) const {
  // IsFree being false also means that there is a task, which makes it possible to look at its
  // endLocation next.
  if (!IsForMap() || !squad.RealSquad || IsFree(squad) || !squad.CurrentTask->endLocation) {
    return false;
  }
  const Server::Task& task = *squad.CurrentTask;
  return (task.type == Tasks::Attack || task.type == Tasks::Reinforce) &&
         *task.endLocation == Destination();
}

/// Whoever is copied into the arena stays where he is.
bool SquadSelectDialog::CanChoose(const Squad& squad) const {
  return opened_.TaskType == Tasks::Arena ? IsFree(squad) : MayLeave(squad);
}

void SquadSelectDialog::Toggle(const Ref<Squad>& squad) {
  if (RequestingData || !CanChoose(*squad)) return;
  // Nothing erased means that the squad wasn't chosen yet. The limit is tested only then, so a
  // chosen squad can be taken back even when no more fit.
  if (std::erase(chosen_, squad->SquadId) == 0) {
    if (SelectedSquadsMaxedOut) return;
    chosen_.push_back(squad->SquadId);
  }
  RefreshSelection();
}

void SquadSelectDialog::RefreshSelection() {
  std::vector<Ref<Squad>> selected;
  // All squads are gone through, not just those shown, so that a choice made in another base still
  // counts.
  for (const auto& [id, squad] : SquadState::Instance->Squads) {
    // A chosen squad that has got a task meanwhile no longer counts as chosen, although its id
    // stays in the list.
    const bool isChosen = std::ranges::count(chosen_, id) > 0 && IsFree(*squad);
    squad->SelectedForAttack = isChosen || (isInUse_ && IsOnItsWayHere(*squad));
    if (squad->SelectedForAttack) selected.push_back(squad);
  }
  int siege = 0;
  for (const Ref<Squad>& squad : selected) siege += squad->GetSiegeCapability();
  TotalSiegeDamage = siege;
  // Against a nest or for the arena, one squad is the limit; for a tile there is none here.
  SelectedSquadsMaxedOut = !IsForMap() && !selected.empty();
  // Squads already on their way are in the selection and its siege total, but can't be sent: two
  // chosen and one under way make three selected and two going.
  GoingSquads =
      int(std::ranges::count_if(selected, [this](const auto& squad) { return CanChoose(*squad); }));
  CanSendSquad = GoingSquads > 0;
  CanAttack =
      CanSendSquad && (IsForMap() ? tileInfo->Attackable : !FightAt(opened_.CityTile).IsOpen());
  CanReinforce = CanSendSquad && IsForMap() && tileInfo->Reinforcable;
  SelectedSquads = std::move(selected);
  squads->RefreshAllViews();
}

void SquadSelectDialog::Attack() {
  if (!IsForMap()) return Send(opened_.TaskType);
  // Sending waits until TileAttack calls back. Send then asks Leaving again, so a squad that can't
  // go any more by that time is left out.
  TileAttack{.tile = tileInfo->Tile,
             .squads = Leaving(),
             .warning = opened_.Warning,
             .attack = {this, [this] { Send(Tasks::Attack); }}}
      .Begin();
}

void SquadSelectDialog::Reinforce() { Send(Tasks::Reinforce); }

void SquadSelectDialog::OnCancel() {
  if (!IsForMap() || !MapFacts::IsOpen()) return;
  const IntVector2 cell{opened_.TileData->X, opened_.TileData->Y};
  MapFacts::ViewCoordinates({.DesiredFocusPoint = cell, .SelectTile = true});
}

/// Who arrives first leaves first.
std::vector<Ref<Squad>> SquadSelectDialog::Leaving() const {
  std::vector<Ref<Squad>> leaving = SelectedSquads;
  // Takes out those that are already on their way, which the selection also holds.
  std::erase_if(leaving, [this](const auto& squad) { return !CanChoose(*squad); });
  std::ranges::stable_sort(leaving, {}, &Squad::TimeLeftToDestination);
  return leaving;
}

void SquadSelectDialog::Send(Tasks task) {
  // The loop runs over a list of its own, since sending changes orders and states and so may
  // rebuild the selection. The ids are cleared only afterwards; a squad that fails puts its own
  // back.
  for (const Ref<Squad>& squad : Leaving()) SendOut(task, squad);
  chosen_.clear();
  RefreshSelection();
}

void SquadSelectDialog::SendOut(Tasks task, const Ref<Squad>& squad) {
  switch (task) {
    case Tasks::Arena:
      return CopyIntoArena(*squad);
    case Tasks::BattleMonsterNest:
      return BattleNest(*squad);
    case Tasks::Reinforce:
      return SendRequest(
          Server::ReinforceMoveSquad{.squadId = squad->SquadId, .destination = Destination()},
          squad);
    default:
      return SendRequest(
          Server::AttackMoveSquad{.squadId = squad->SquadId,
                                  .destination = Destination(),
                                  .attackLandOnly = TileAttack::IsOnLandOnly(*opened_.TileData)},
          squad);
  }
}

/// Until the server has answered, the squad counts as on its way.
void SquadSelectDialog::SendRequest(Packet message, const Ref<Squad>& squad) {
  RequestingData = true;
  // The former state is kept so that a refusal can restore it.
  const SquadStates before = std::exchange(squad->State, SquadStates::Deploying);
  const auto answered = [this, squad, before, asked = timesClosed_](int, int status) {
    if (IsRefused(status)) squad->State = before;
    // Looked up again by id, as an update may have put another object in its place since the
    // request.
    const Ref<Squad> now = SquadState::Instance->Squads[squad->SquadId];
    const bool hasLeft = now && now->State != before && now->IsOnItsWay();
    RefusalMessage::ShowIfRefused(WithResult(status, hasLeft));
    // Where the server tells only what has changed, it still counts as on its way.
    if (IsLost(status) && !hasLeft) SquadState::Instance->RequestSquadState();
    // What stands above concerns the squad and happens even if the dialog has closed. What follows
    // touches the dialog, so it must still be the same opening.
    if (asked != timesClosed_) return;
    // The first order that is handled closes the dialog. With three squads sent, the answers to
    // the other two then stop at the check above.
    if (IsHandled(status)) return Close();
    RequestingData = false;
    chosen_.push_back(squad->SquadId);  // to try again
    RefreshSelection();
  };
  GameServer4X::Send(std::move(message), Departure(*squad).UntilAnswered({this, answered}));
}

/// That is fought at once. Its report comes by itself.
void SquadSelectDialog::BattleNest(const Squad& squad) {
  // Set before sending, so that OnReports already knows the report when it comes.
  RequestingData = awaitsNest_ = true;
  ToastSystem::BlockToastTriggering(true);  // until another page shows, so that none tells the end
  const CityTiles place = opened_.CityTile;
  const auto answered = [this, place, asked = timesClosed_](int, int status) {
    RefusalMessage::ShowIfRefused(WithResult(status, !HasNestAt(place)));
    // A handled order keeps the dialog waiting, since the report ends it and not this answer.
    // Otherwise the flags are reset, and the player can try again.
    if (IsHandled(status) || asked != timesClosed_) return;
    RequestingData = awaitsNest_ = false;
  };
  GameServer4X::Send(
      Server::BattleMonsterNestSquad{.squadId = squad.SquadId, .monsterNestCityTile = place},
      FightAt(place).UntilAnswered({this, answered}));
}

void SquadSelectDialog::OnReports(const Server::UpdatePlayerReports& update) {
  const auto isNest = [](const Server::Report& report) {
    return report.type == ReportTypes::BattleLog && report.battleLogReport &&
           report.battleLogReport->battleType == BattleTypes::MonsterNest;
  };
  const auto report = std::ranges::find_if(update.reports, isNest);
  if (!awaitsNest_ || report == update.reports.end()) return;
  // Cleared at once, so that a further report can't request a second replay.
  awaitsNest_ = false;
  const std::string id = report->battleLogReport->battleLogId.value_or("");
  BattleLogState::Instance->RequestBattleLog(
      id, true, {this, [this, id, asked = timesClosed_](const Ref<BattleLog>& log) {
                   if (asked != timesClosed_) return;
                   // Closing changes timesClosed_, so it has to follow the comparison. If no log
                   // arrives, the dialog still closes, but no replay opens.
                   Close();
                   if (!log) return;
                   ToastSystem::BlockToastTriggering(true);  // the replay is still to be loaded
                   MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_battle_anamatic,
                                           BattleLogDisplayDialogParameters(id)});
                 }});
}

void SquadSelectDialog::CopyIntoArena(const Squad& squad) {
  ArenaState& arena = *ArenaState::Instance;
  arena.SetCampaignContestUnit(squad);
  // The arena's squad id is read only after the unit has been set, so that the lookup finds the
  // copy. If there is none, no draft is kept, and the dialog closes all the same.
  const Ref<Squad> copy = SquadState::Instance->Squads[arena.SquadId];
  if (copy) SquadDrafts::Instance->Keep(*copy);
  Close();
}
