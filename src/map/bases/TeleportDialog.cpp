/*
 * Asks the server whether a teleport to the chosen place is allowed, then orders it with a rune
 * that the player owns or buys here. OnShow and ToggleMonument settle the place and the kind;
 * ShowKind then fills in the texts and the rune pack, and RequestValidate withdraws the old
 * verdict and asks for a new one. ShowStock joins verdict and stock into CanConfirm and CanBuy,
 * which guard the two ways to Send. Once the page has closed, OnDialogsChanged clears place_, and
 * verdicts that come later are dropped.
 */
#include "map/bases/TeleportDialog.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Resources.h"
#include "enums/StoreBundles.h"
#include "enums/Strings.h"
#include "enums/Teleports.h"
#include "map/land/MapView.h"
#include "map/land/TileSelection.h"
#include "model/bases/MonumentState.h"
#include "model/bases/TeleportDialogParameters.h"
#include "model/bases/TeleportState.h"
#include "model/player/PlayerState.h"
#include "model/store/StoreBundleState.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "protocol/Teleports.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/widgets/ServerContent.h"
#include "views/store/StoreBundleView.h"

MEMBERS(TeleportDialog, runeBundleView, verdict, ValidationList, IsMonumentTeleport,
        CanMoveMonument, Question, Deed, TileLocation, PreparationTimeString, CooldownTimeString,
        RunesOwned, CanConfirm, CanBuy, Confirm, ConfirmAfterRunePurchase, ToggleMonument)

namespace {

std::string TextOf(int seconds, Strings none) {
  if (seconds <= 0) return StringTable::GetString(none);
  return TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(seconds), {.useLongStrings = true});
}

// Kept in an Order, so that OnRuneBought can tell by a changed count that the connection was
// opened again since.
int Login() { return GameServer4X::Connection()->GetClient().Openings(); }

Server::Coord CellOf(const Tile& place) { return {place.X, place.Y}; }

// The city's move is read from the player and the monument's from MonumentState; where either is
// absent, nothing is under way.
bool IsUnderWay(Teleports type) {
  if (type != Teleports::MonumentTeleport) return PlayerState::me && PlayerState::me->Teleporting;
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  return monument && monument->IsTeleporting;
}

}  // namespace

TeleportRune TeleportRune::For(Teleports type) {
  using enum Teleports;
  if (type == MonumentTeleport) {
    return {Resources::MonumentTeleportRune, StoreBundles::MonumentTeleportRunePack};
  }
  if (type == AdvancedTeleport) {
    return {Resources::AdvancedTeleportRune, StoreBundles::AdvancedTeleportRunePack};
  }
  // Also the answer for a kind that has no branch above, such as the default value.
  return {Resources::AllianceTeleportRune, StoreBundles::AllianceTeleportRunePack};
}

void TeleportDialog::OnEnable() {
  Listen(TeleportState::_onValidateTeleportResponseReceived, &TeleportDialog::OnValidateResponse);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &TeleportDialog::ShowStock);
  Listen(DialogSystem::OnPagesUpdated, &TeleportDialog::OnDialogsChanged);
}

void TeleportDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<TeleportDialogParameters>();
  if (!opened || !opened->tileData || !PlayerState::me) return;
  place_ = opened->tileData;
  TileLocation = place_->Location;
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  CanMoveMonument = PlayerState::me->IsAllianceLord() && monument && monument->Exists;
  // Each showing starts with the city. This comes before the two calls below, as both work from
  // the kind.
  IsMonumentTeleport = false;
  ShowKind();
  RequestValidate();
}

/// It may have been closed while another one covered it.
void TeleportDialog::OnDialogsChanged() {
  if (!place_ || DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_teleport)) return;
  // Cleared first, so that further page updates stop at the test above and the selection is
  // removed once for each closing.
  place_ = {};
  const bool isChoosing = MapView::Instance && *MapFacts::InTeleportType != Teleports();
  if (isChoosing) MapView::Instance->selection->RemoveSelection();
}

Teleports TeleportDialog::GetTeleportType() const {
  return IsMonumentTeleport ? Teleports::MonumentTeleport : TeleportState::PlayersTeleport();
}

void TeleportDialog::ShowKind() {
  Question = IsMonumentTeleport ? Strings::TELEPORT_MONUMENT_HERE : Strings::TELEPORT_HERE;
  Deed = IsMonumentTeleport ? Strings::TELEPORT_MONUMENT_CONFIRM : Strings::TELEPORT_CONFIRM;
  const Teleports type = GetTeleportType();
  const Ref<TeleportDefinition>& kind = GameDefinitions::TeleportDefinitions[type];
  // A kind without a definition counts as zero seconds and gets the text for none.
  CooldownTimeString =
      TextOf(kind ? kind->cooldownTime : 0, Strings::TELEPORT_COOLDOWN_TIME_TEXT_NONE);
  PreparationTimeString =
      TextOf(kind ? kind->preparationTime : 0, Strings::TELEPORT_PREPARATION_TIME_TEXT_NONE);
  // Set before ShowStock, which offers the purchase only if this view has an item.
  runeBundleView->SetItem(StoreBundleState::Instance->StoreBundles[TeleportRune::For(type).pack]);
  ShowStock();
}

void TeleportDialog::ShowStock() {
  if (!place_) return;
  RunesOwned = PlayerState::StockOf(TeleportRune::For(GetTeleportType()).resource);
  // The two exclude each other: with 2 runes the player can confirm, with 0 he can only buy, and
  // without a valid verdict he can do neither.
  CanConfirm = AllValid && RunesOwned > 0;
  CanBuy = AllValid && RunesOwned == 0 && runeBundleView->Item();
}

void TeleportDialog::RequestValidate() {
  // The old verdict goes first, so that neither button works until the answer for the new place or
  // kind is in.
  AllValid = false;
  ValidationList = std::vector<Server::ValidationReason>();
  ShowStock();
  // Cell and kind are captured as they are now, so the question stays the same even if it is sent
  // later.
  verdict->Ask(
      {this, [cell = CellOf(*place_), type = GetTeleportType()](const AckHandler& answered) {
         GameServer4X::Send(
             Server::ValidateTeleportRequest{.toLocation = cell, .teleportType = type}, answered);
       }});
}

/// The verdict on another place or kind may still come.
void TeleportDialog::OnValidateResponse(const Server::ValidateTeleportResponse& response) {
  // A response without a location never matches. After a switch to the monument, a late verdict on
  // the city must not set AllValid.
  const bool isMeant = place_ && response.toLocation && *response.toLocation == CellOf(*place_) &&
                       response.teleportType == GetTeleportType();
  if (!isMeant) return;
  AllValid = response.isValid;
  ValidationList = response.validationList;
  ShowStock();
}

void TeleportDialog::ToggleMonument(bool on) {
  if (on == IsMonumentTeleport || !place_) return;
  IsMonumentTeleport = on;
  ShowKind();
  RequestValidate();
}

void TeleportDialog::Confirm() {
  if (CanConfirm) Send({place_, GetTeleportType()});
}

void TeleportDialog::ConfirmAfterRunePurchase() {
  if (!CanBuy) return;
  // Fixed before the purchase, since the dialog can close or turn to another place or kind before
  // the callback runs.
  const Order order{place_, GetTeleportType(), Login()};
  runeBundleView->OnEndTransactionCallback = {
      this, [this, order](bool success) { OnRuneBought(order, success); }};
  // Started only once the callback is in place, so that its end can't be missed.
  runeBundleView->PurchaseAtShownCost();
}

/// Unless the player has turned to something else meanwhile: then he keeps the rune. Where the line
/// broke, which closes the dialog, he goes on from there.
void TeleportDialog::OnRuneBought(const Order& order, bool success) {
  // Cells are compared, not references, since another record can stand for the same place.
  // AllValid counts too: switching to the other kind and back starts a new check, which may still
  // be open.
  const bool isMeant = AllValid && place_ && CellOf(*place_) == CellOf(*order.place) &&
                       GetTeleportType() == order.type;
  if (success && isMeant) return Send(order);
  // With 4 openings noted in the order and 5 now, the connection was opened again in between.
  const bool wasBroken = GameServer4X::Connection()->LoginComplete && Login() != order.login;
  if (wasBroken && !place_) {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_teleport, TeleportDialogParameters{order.place}});
  }
}

// Static and built on the order alone, so it needs nothing of the dialog's state, which closing
// the pages below clears.
void TeleportDialog::Send(const Order& order) {
  const auto isDone = [type = order.type] { return IsUnderWay(type); };
  GameServer4X::Send(
      Server::InitiateTeleport{.toLocation = CellOf(*order.place), .teleportType = order.type},
      RefusalMessage::Unless({kNoOwner, isDone}));
  DialogSystem::CloseAllPages();
  // The mode's callback may be unset, so it is tested before the call.
  if (MapFacts::CancelTeleportMode) MapFacts::CancelTeleportMode(false);
}
