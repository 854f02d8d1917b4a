/*
 * Leads the player from the wish to teleport to the map where he picks a place, and follows
 * whether his teleport is under way. A request is first checked by the server; its answer either
 * opens a dialog with the broken rules or moves the map to the alliance leader's city or his own.
 * If the leader's data isn't there yet, the move waits for the update of that player. Answers to
 * checks that aren't preliminary are handed on through the event.
 */
#include "model/bases/TeleportState.h"

#include "core/CoroutineUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/TeleportRuleTypes.h"
#include "enums/Teleports.h"
#include "model/alliance/AllianceData.h"
#include "model/bases/BaseState.h"
#include "model/heroes/HeroInfo.h"
#include "model/map/MapFacts.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Teleports.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(TeleportState)

Global<Event<const Server::ValidateTeleportResponse&>>
    TeleportState::_onValidateTeleportResponseReceived;
Global<bool> TeleportState::PlayerIsTeleporting;

namespace {

/// Judged by all rules but the rune that it takes, with the broken ones first.
Server::ValidateTeleportResponse Cleaned(Server::ValidateTeleportResponse response) {
  auto& rules = response.validationList;
  std::erase_if(rules, [](const Server::ValidationReason& rule) {
    return rule.ruleType == TeleportRuleTypes::TeleportItemRequired;
  });
  // The sort is stable, so within the broken and the satisfied rules the server's order stays.
  StableSort(rules, [](const Server::ValidationReason& a, const Server::ValidationReason& b) {
    return !a.isSatisfied && b.isSatisfied;
  });
  // After the sort, a satisfied first rule means that none is broken. If the removed rule was the
  // only broken one, a response that came as invalid becomes valid here.
  response.isValid = rules.empty() || rules.front().isSatisfied;
  return response;
}

}  // namespace

void TeleportState::OnCreate() {
  MonoSingleton::OnCreate();
  SessionEvents::_onShutdown += {this, [this] {
                                   // A leader still awaited must not move the map in a later
                                   // session.
                                   awaitedLeaderId_.clear();
                                   PlayerIsTeleporting = false;
                                 }};
}

void TeleportState::OnEnable() {
  Listen(GameServer4X::_onValidateTeleportResponseReceived, &TeleportState::OnValidateResponse);
  Listen(PlayerState::_onUpdatePlayerState, &TeleportState::OnUpdatePlayerState);
  // Takes the present value at once, since the listener hears only of later updates.
  PlayerIsTeleporting = PlayerState::me && PlayerState::me->Teleporting;
}

void TeleportState::InitiateTeleportModeRequest(Teleports type) {
  // The monument's teleport needs no preliminary check here; it only leads to the main map.
  if (type == Teleports::MonumentTeleport) {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map});
  } else {
    GameServer4X::Send(Server::PreValidateTeleportRequest{.teleportType = type},
                       RefusalMessage::OnAnswered);
  }
}

// While the player or his hero data is unknown, this falls back to the alliance teleport. With a
// threshold of 10, castle level 9 gives that one too, and level 10 the advanced one.
Teleports TeleportState::PlayersTeleport() {
  int needed = GameDefinitions::GlobalSettingAsInt(GlobalSettings::CastleLevelForAdvanceThreshold);
  const Ref<Player>& me = PlayerState::me;
  return me && me->HeroInfo && me->HeroInfo->CastleLevel >= needed ? Teleports::AdvancedTeleport
                                                                   : Teleports::AllianceTeleport;
}

void TeleportState::OnValidateResponse(const Server::ValidateTeleportResponse& response) {
  const Server::ValidateTeleportResponse cleaned = Cleaned(response);
  // The listeners get the cleaned response, so they too see the broken rules first and no rule
  // about the item.
  if (!cleaned.isPreValidation) return _onValidateTeleportResponseReceived(cleaned);
  if (!cleaned.isValid) {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_teleport_invalid,
         InvalidTeleportDialogParameters{New<const Server::ValidateTeleportResponse>(cleaned)}});
  } else if (cleaned.teleportType == Teleports::AllianceTeleport) {
    // The type comes from the answer, not from a stored request, so nothing has to be remembered
    // in between. A valid answer of another type has no effect here.
    CompleteAllianceTeleportModeRequest();
  } else if (cleaned.teleportType == Teleports::AdvancedTeleport) {
    CompleteAdvanceTeleportModeRequest();
  }
}

void TeleportState::CompleteAllianceTeleportModeRequest() {
  const Ref<AllianceData> alliance = PlayerState::me ? PlayerState::me->Alliance() : nullptr;
  if (!alliance) return;
  const std::string leaderId = alliance->LeaderPlayerId;
  const Ref<Player> leader = PlayerState::GetPlayer(leaderId, true);
  if (leader && leader->HeroInfo) {
    MoveToMapAtTeleportLocation(leader->CityLocation, Teleports::AllianceTeleport);
  } else {
    // OnUpdatePlayerState finishes the move once an update for this id arrives. A later request
    // overwrites the id, so only one leader is awaited at a time.
    awaitedLeaderId_ = leaderId;
  }
}

void TeleportState::CompleteAdvanceTeleportModeRequest() {
  const Ref<Base> city = BaseState::Instance->City();
  if (city) MoveToMapAtTeleportLocation(city->Location, Teleports::AdvancedTeleport);
}

void TeleportState::MoveToMapAtTeleportLocation(Vector2 location, Teleports type) {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = location, .TeleportType = type});
  DialogSystem::CloseAllPages();
}

void TeleportState::OnUpdatePlayerState(const std::string& playerId) {
  if (!awaitedLeaderId_.empty() && playerId == awaitedLeaderId_) {
    // Cleared first, so that further updates of the leader don't move the map again.
    awaitedLeaderId_.clear();
    const Ref<Player> leader = PlayerState::GetPlayer(playerId, false);
    return MoveToMapAtTeleportLocation(leader->CityLocation, Teleports::AllianceTeleport);
  }
  const Ref<Player>& me = PlayerState::me;
  // Updates come for other players too, and for changes that have nothing to do with teleporting;
  // only a switch of the player's own flag goes on.
  if (!me || me->PlayerId != playerId || me->Teleporting == PlayerIsTeleporting) return;
  PlayerIsTeleporting = me->Teleporting;
  // Only the end of a teleport moves the view, and not before the frame is over; the start just
  // sets the flag.
  if (!PlayerIsTeleporting) CoroutineUtils::OnFrameEnd({this, &TeleportState::OnPlayerTeleportEnd});
}

/// Shows the city at its new place.
void TeleportState::OnPlayerTeleportEnd() {
  // The player is checked again, since time has passed since the update. Without an open map only
  // the pages are closed.
  if (MapFacts::IsOpen() && PlayerState::me) {
    MapFacts::ViewCoordinates({.DesiredFocusPoint = PlayerState::me->CityLocation});
  }
  DialogSystem::CloseAllPages();
}
