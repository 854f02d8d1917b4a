/*
 * Publishes the help requests to which the player can still contribute, and sends his help for all
 * of them in one message. Refresh rebuilds the bindables from AllianceHelpState when the page is
 * shown and when that state reports a change. Showing and hiding the page both tell the server
 * that the requests were seen.
 */
#include "alliance/help/AllianceHelpPage.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/notifications/NotificationState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "protocol/AllianceHelp.h"

MEMBERS(AllianceHelpPage, Requests, RequestCount, CanHelpAll, OnHelpAllButtonPressed)

namespace {

void MarkAllAsSeen() {
  if (PlayerState::me) PlayerState::me->LastHelpRequestCheckTime = ServerTime::CurrentTime();
  GameServer4X::Send(Server::NotifyAllianceHelpRequestsChecked{});
}

}  // namespace

void AllianceHelpPage::OnEnable() {
  ListenWhileOpen(AllianceHelpState::OnAllianceHelpUpdated, &AllianceHelpPage::Refresh);
}

void AllianceHelpPage::OnShow(const GuiPageParameters&) {
  MarkAllAsSeen();
  Refresh();
}

/// Again: the player has seen what came meanwhile.
void AllianceHelpPage::OnHide(const GuiPageParameters&) { MarkAllAsSeen(); }

void AllianceHelpPage::Refresh() {
  NotificationState::ClearUnseenNotifications(NotificationBadges::AllianceHelp);
  const int most =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AllianceHelpMaxRequestsDisplayed);
  std::vector<Ref<const Server::AllianceHelpRequest>> shown;
  int count = 0;
  for (const auto& [id, request] : AllianceHelpState::Instance->HelpRequests) {
    if (!AllianceHelpState::CanPlayerContribute(*request)) continue;
    // The count goes on past the limit: with a limit of 2 and three open requests, two are listed
    // and RequestCount is 3.
    if (++count <= most) shown.push_back(request);
  }
  Requests = std::move(shown);
  RequestCount = count;
  CanHelpAll = count > 0;
}

void AllianceHelpPage::OnHelpAllButtonPressed() {
  // This also ends the retry below: if the Refresh there finds nothing left to help with, nothing
  // more is sent.
  if (!CanHelpAll) return;
  // The requests leave the local state before the server has answered.
  AllianceHelpState::Instance->RemoveAllContributableHelpRequests();
  GameServer4X::Send(Server::RequestAllianceHelpContribution{},  // without an id: for all
                     IfCutOff({this, [this] {
                                 Refresh();  // a break of the line brings back who still waits
                                 OnHelpAllButtonPressed();
                               }}));
}
