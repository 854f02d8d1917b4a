/*
 * The buttons of the panel work on the tile that info holds: some open another page with it,
 * others ask the player first and then send a request. ShowTile hands info its tile on each show
 * and reset. Ask copies the cell into the question, the order and the answer handler, so these
 * stay with the tile they began with when the panel moves on. Each such button also passes a test
 * that tells from a tile whether the order took effect; TellOfLost uses it after a cut-off, when
 * the answer can't be known. The panel closes once nothing has been selected for two frames.
 */
#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/Format.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Tasks.h"
#include "enums/Teleports.h"
#include "map/bases/MapBaseListDialog.h"
#include "map/bases/ScoutingDialog.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "map/tile/MapTileMoreInfoDialog.h"
#include "map/tile/TileInfo.h"
#include "model/bases/ArkMapState.h"
#include "model/bases/BaseState.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/battles/BattleHistoryDialogParameters.h"
#include "model/map/BookmarkState.h"
#include "model/map/MapData.h"
#include "model/map/TileInfoDialogParameters.h"
#include "model/map/TileUnitDetailsDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadSelectDialogParameters.h"
#include "model/squads/SquadState.h"
#include "net/IfCutOff.h"
#include "net/PlayerOrder.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"
#include "protocol/Teleports.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/OverlaySystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/context/ContextUIManager.h"
#include "views/tiles/TileView.h"

namespace {

/// s_overlay_map_tile_info: the panel of the tile that the player has chosen on the map, with all
/// that he can do there. It closes when the choice ends. Questions are about the tile that they
/// were asked about, whatever the panel shows by then.
class TileInfoDialog : public GuiPageContent {
 public:
  // Holds the tile and what may be done with it; the methods below read it at the moment of the
  // tap.
  Handle<TileInfo> info;

  /// What is less often done takes the place of the tile's description.
  Bindable<bool> ShowsMore;
  void ToggleMore() { ShowsMore = !ShowsMore; }

  // What buttons do.
  void DeployToTile();
  void BuildBase();
  void CancelBuild();
  void DemolishBase();
  void CancelDemolish();
  void ReleaseLand();
  void CancelReleaseLand();
  void ShowTeleportDialog();
  void CancelTeleport();
  void ReturnArkToBase();
  void ReturnStoredUnitFromBase();
  void Scout();
  void ShowMoreInfo();
  void ShowTileUnitDetailsDialog();
  void ShowBattleHistory();
  void BookmarkTile();
  /// For what leads away from the map.
  void Close();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override { ShowTile(parameters); }
  void OnReset(const GuiPageParameters& parameters) override { ShowTile(parameters); }
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void ShowTile(const GuiPageParameters& parameters);
  // Runs as a task because the new selection, if there is one, comes after the event that starts
  // it.
  Task CloseUnlessChosenAgain();
  // Dereferences the shown tile, so there must be one.
  Server::Coord Cell() const;
  // Picks the tab with which the unit details open.
  ManoeuvreTypes WhoIsThere() const;
  std::string BookmarkName() const;
};

}  // namespace

MEMBERS(TileInfoDialog, info, ShowsMore, ToggleMore, DeployToTile, BuildBase, CancelBuild,
        DemolishBase, CancelDemolish, ReleaseLand, CancelReleaseLand, ShowTeleportDialog,
        CancelTeleport, ReturnArkToBase, ReturnStoredUnitFromBase, Scout, ShowMoreInfo,
        ShowTileUnitDetailsDialog, ShowBattleHistory, BookmarkTile, Close)

using enum GuiPageIdentifier;

namespace {

/// Whether the tile shows that an order was carried out.
using IsDone = Callback<bool(const Tile&)>;

/// After a break of the line the map knows nothing new of the tile until it is asked.
void TellOfLost(const Grid::Region& cell, const IsDone& isDone) {
  // Looks the tile up at each call, so that it judges what the map holds by then. A tile that the
  // map doesn't have counts as not done.
  const auto isTold = [=] {
    const Ref<Tile>& now = MapData::MainTileContainer().GetTile(cell.xMin, cell.yMin);
    return now && isDone(*now);
  };
  // Tests once more when the wait is over: the player hears of a lost order only if the tile still
  // doesn't show its effect.
  const auto tell = [=] {
    if (!isTold()) RefusalMessage::ShowLost();
  };
  // Starts the wait only after the map request has been answered, as the old tile says nothing
  // about the order.
  const auto answered = [=] { CoroutineUtils::OnceTold({kNoOwner, tell}, {kNoOwner, isTold}); };
  MapData::RequestRegionMapData(cell, {kNoOwner, answered});
}

/// Before a request about the tile is sent, which then says where it was asked. Returns the
/// question.
template <class Request>
GuiPageParameters Ask(const Handle<TileInfo>& info, OptionallyLocalisedString question,
                      Strings deed, const Request& request, const IsDone& isDone) {
  // A copy of the coordinates, since info may show another tile by the time the player confirms or
  // the server answers.
  const Grid::Region cell(info->Tile.Value()->X, info->Tile.Value()->Y);
  // The order is told apart by request type and cell, for example "12 7" for x 12 and y 7. The
  // same request for another cell is thus an order of its own.
  const auto order = PlayerOrder::Of<Request>(Format("{0} {1}", cell.xMin, cell.yMin));
  // A cut-off leaves open whether the server acted, so the map is asked. Otherwise the status is
  // the server's own word, and a refusal can be shown at once. The handler has no owner and uses
  // only copies, so it needs nothing of the panel.
  const AckHandler answered{kNoOwner, [=](int messageId, int status) {
                              if (IsCutOff(messageId, status)) return TellOfLost(cell, isDone);
                              RefusalMessage::ShowIfRefused(status);
                            }};
  // Runs on confirmation. While the same order for this cell still awaits its answer, a second
  // confirmation sends nothing.
  const auto send = [=] {
    if (!order.IsOpen()) info->SendServerRequest(request, order.UntilAnswered(answered));
  };
  // Kept in a variable because the caller gets the same parameters back, by which CloseWithBase
  // finds this very question among the open pages.
  const GuiPageParameters asked =
      ConfirmationDialogParameters{.headingText = Strings::MENU_ARE_YOU_SURE,
                                   .infoText = std::move(question),
                                   .okAction = {info.get(), send},
                                   .okText = deed,
                                   .cancelText = Strings::BUTTON_LATER};
  DialogSystem::ShowPage({s_dialog_confirmation, asked});
  return asked;
}

/// There is nothing left to ask once the player's base is gone.
void CloseWithBase(const GuiPageParameters& question, const std::string& baseId) {
  // The wait ends in two ways: the base is gone, or the player has already closed the question.
  // Without the second test it would go on for as long as the base stands.
  const auto isOver = [=] {
    return !BaseState::Instance->GetBase(baseId) || !DialogSystem::PageIsOpen(question);
  };
  CoroutineUtils::OnPredicateActive({kNoOwner, [=] { DialogSystem::ClosePage(question); }},
                                    {kNoOwner, isOver});
}

}  // namespace

void TileInfoDialog::OnEnable() {
  // Doesn't close at once, because choosing another tile also begins with a deselection.
  ListenWhileOpen(ContextUIManager::ContextUIDeselected,
                  [this] { StartTask(CloseUnlessChosenAgain()); });
}

/// A tap on another tile, or on the same one, ends the choice before it makes it anew.
Task TileInfoDialog::CloseUnlessChosenAgain() {
  co_await NextFrame();
  co_await NextFrame();
  // Something selected by now means that the choice was made anew, and the panel stays for it.
  if (!ContextUIManager::Instance->Selected()) Close();
}

void TileInfoDialog::ShowTile(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<TileInfoDialogParameters>();
  // Without a tile, or before the player's own data is there, the panel keeps what it showed.
  if (!opened || !opened->tileData || !PlayerState::me) return;
  // Every tile starts with its description, even if the player had switched to the other actions
  // on the one before.
  ShowsMore = false;
  const Ref<Tile>& chosen = opened->tileData;
  // The main container's tile is preferred to the one passed in, but only while it is marked
  // valid; otherwise the tile from the parameters is shown.
  const Ref<Tile>& known = MapData::MainTileContainer().GetTile(chosen->X, chosen->Y);
  info->RefreshTileView(known && known->Valid ? known : chosen);
}

void TileInfoDialog::OnHide(const GuiPageParameters&) {
  // Takes the mark off the map together with the panel. The map view may not exist when the page
  // is hidden.
  if (MapView::Instance) MapView::Instance->selection->RemoveSelection();
}

void TileInfoDialog::Close() { OverlaySystem::HidePage(s_overlay_map_tile_info); }

Server::Coord TileInfoDialog::Cell() const {
  return {info->Tile.Value()->X, info->Tile.Value()->Y};
}

void TileInfoDialog::DeployToTile() {
  // The call shows the warning itself and returns true if it did, so there is nothing more to do
  // here.
  if (PlayerState::Instance->ShowDeploymentDisabledWarning()) return;
  DialogSystem::ShowPage(
      {s_dialog_squad_selection,
       SquadSelectDialogParameters{
           .TaskType = Tasks::Attack, .TileData = info->Tile, .Warning = info->Warning}},
      {.applyBackgroundProcess = false});
}

void TileInfoDialog::BuildBase() {
  DialogSystem::ShowPage(
      {s_dialog_map_base_list,
       MapBaseListDialogParameters{info->Tile, info->tileView->ViableMonumentBuildTarget}});
}

void TileInfoDialog::CancelBuild() {
  // Done once no building is left on the tile.
  Ask(info, Strings::CANCEL_MAP_BUILDING_BUILD, Strings::BUTTON_STOP,
      Server::RequestCancelBuildBase{.position = Cell()},
      {kNoOwner, [](const Tile& now) { return now.BuildingType == Entities::None; }});
}

void TileInfoDialog::DemolishBase() {
  const Ref<Base>& base = info->Base;
  if (!base) return;
  // Either the demolition runs or it is already over and the building gone; both prove that the
  // request arrived.
  const auto isDone = [](const Tile& now) {
    return now.IsDemolishingBuilding || now.BuildingType == Entities::None;
  };
  // The question is closed if the base vanishes while it is open, since its request names that
  // base by id.
  CloseWithBase(Ask(info, Strings::MENU_DEMOLISH_BASE_DETAIL, Strings::BUTTON_DEMOLISH,
                    Server::RequestDemolishBase{.baseId = base->ServerId}, {kNoOwner, isDone}),
                base->ServerId);
}

void TileInfoDialog::CancelDemolish() {
  const Ref<Base>& base = info->Base;
  if (!base) return;
  // The exact opposite of the test in DemolishBase: a building must still stand. A tile whose
  // building has gone means that the cancelling came too late.
  const auto isDone = [](const Tile& now) {
    return !now.IsDemolishingBuilding && now.BuildingType != Entities::None;
  };
  CloseWithBase(Ask(info, Strings::CANCEL_MAP_BUILDING_DEMOLISH, Strings::BUTTON_KEEP,
                    Server::RequestCancelDemolishBase{.position = Cell()}, {kNoOwner, isDone}),
                base->ServerId);
}

// Done when the release runs or the land is no longer the player's, which is how a finished
// release looks. CancelReleaseLand tests the opposite: no release runs and the land is still his.
void TileInfoDialog::ReleaseLand() {
  Ask(info, Strings::RELEASE_LAND, Strings::BUTTON_GIVE_UP,
      Server::InitiateReleaseLand{.location = Cell()},
      {kNoOwner,
       [](const Tile& now) { return now.IsBeingReleased || !PlayerState::IsMe(now.PlayerId); }});
}

void TileInfoDialog::CancelReleaseLand() {
  Ask(info, Strings::CANCEL_MAP_LAND_RELEASE, Strings::BUTTON_KEEP,
      Server::RequestCancelReleaseLand{.location = Cell()},
      {kNoOwner,
       [](const Tile& now) { return !now.IsBeingReleased && PlayerState::IsMe(now.PlayerId); }});
}

void TileInfoDialog::ShowTeleportDialog() {
  DialogSystem::ShowPage({s_dialog_teleport, TeleportDialogParameters{info->Tile}});
}

void TileInfoDialog::CancelTeleport() {
  const Teleports type = info->CancelableTeleport();
  const Ref<TeleportDefinition>& kind = GameDefinitions::TeleportDefinitions[type];
  // A teleport without a definition counts as having no cooldown, which leads to the plain
  // question.
  const int cooldown = kind ? kind->cooldownTimeCancelled : 0;
  OptionallyLocalisedString question = Strings::CANCEL_MAP_TELEPORT_BASE;
  // The player is told the price before he agrees: with a cooldown of 3600 seconds the question
  // names one hour, with 0 it mentions no cooldown.
  if (cooldown != 0) {
    question = {Strings::CANCEL_MAP_TELEPORT_BASE_COOLDOWN,
                {TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(cooldown),
                                                  {.useLongStrings = true})}};
  }
  // Remembers the building type from when the question was asked. Cleared teleport marks alone
  // could also mean that the teleport has finished, so the same building must still stand there
  // too.
  const auto isStopped = [stood = info->Tile.Value()->BuildingType](const Tile& now) {
    return !now.TeleportingTo && !now.TeleportingFrom && now.BuildingType == stood;
  };
  Ask(info, question, Strings::BUTTON_STOP, Server::RequestCancelTeleport{.teleportType = type},
      {kNoOwner, isStopped});
}

void TileInfoDialog::ReturnArkToBase() {
  // The ark is looked up among the player's bases by the id of the base shown here. Nothing is
  // sent if it isn't found, if there is no city to return to, or while a request for the ark is
  // still running.
  const Ref<Base> ark =
      BaseState::Instance->GetBase(info->Base.Value() ? info->Base.Value()->ServerId : "");
  const Ref<Base>& city = BaseState::Instance->City();
  if (!ark || !city || ark->NetworkBusy) return;
  // The answer may come late. The panel closes only if it still shows the place from which the ark
  // was called back, not a tile chosen since.
  const auto close = [this, place = info->Tile.Value()->Location] {
    const Ref<Tile>& shown = info->Tile;
    if (shown && shown->Location == place) Close();
  };
  ArkMapState::Instance->RequestDeployArk(*ark, city->Location, {this, close});
}

void TileInfoDialog::ReturnStoredUnitFromBase() {
  const Ref<Base>& base = info->Base;
  if (!info->CanReturnDarkShrineSquad) return;
  // Takes the first squad that the base lists; the flag checked above must hold before the list is
  // read.
  const Ref<Squad> squad = SquadState::Instance->Squads[base->OwnedSquadIds.front()];
  if (squad) squad->CancelDeployment();
}

void TileInfoDialog::Scout() {
  DialogSystem::ShowPage({s_dialog_scouting, ScoutingDialogParameters{info->Tile}});
}

void TileInfoDialog::ShowMoreInfo() {
  DialogSystem::ShowPage({s_dialog_tile_more_info, MapTileMoreInfoDialogParameters{info->Tile}});
}

void TileInfoDialog::ShowTileUnitDetailsDialog() {
  DialogSystem::ShowPage({s_dialog_tile_unit_details,
                          TileUnitDetailsDialogParameters{.tabToSelect = WhoIsThere(),
                                                          .tile = IntVector2{Cell().x, Cell().y}}});
}

/// Of those whom the panel counts, the most urgent ones.
ManoeuvreTypes TileInfoDialog::WhoIsThere() const {
  using enum ManoeuvreTypes;
  // The first count above zero decides. With no enemy attacks, 2 friendly attacks and 5
  // reinforcements, the friendly attacks' tab opens. If all are zero, the tab depends on whether
  // the tile can be reinforced.
  const TileView& tile = *info->tileView;
  if (tile.IncomingEnemyAttackCount > 0) return IncomingEnemyAttacks;
  if (tile.IncomingFriendlyAttackCount > 0) return IncomingFriendlyAttacks;
  if (tile.ReinforcementCount > 0) return CurrentReinforcements;
  if (tile.IncomingReinforcementCount > 0) return IncomingReinforcements;
  return info->Reinforcable ? CurrentReinforcements : IncomingFriendlyAttacks;
}

void TileInfoDialog::ShowBattleHistory() {
  DialogSystem::ShowPage({s_dialog_battle_history, BattleHistoryDialogParameters{info->Tile}});
}

void TileInfoDialog::BookmarkTile() {
  if (!info->Tile.Value()->Valid) return;
  BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypeLocation>(Cell().x, Cell().y),
                                             BookmarkName());
}

/// "Ana Frontier Base [12, 7]"
std::string TileInfoDialog::BookmarkName() const {
  const Ref<Player>& owner = info->Player;
  const Ref<Base>& base = info->Base;
  // A tile without a base goes by the name on its label.
  const std::string name = base ? base->GetName(false) : *info->tileView->Labels[LabelTypes::Name];
  // The space belongs to the owner's part, so an unowned tile gives "Frontier Base [12, 7]" with
  // no gap in front.
  return Format("{0}{1} [{2}, {3}]", owner ? owner->Name() + " " : "", name, Cell().x, Cell().y);
}
