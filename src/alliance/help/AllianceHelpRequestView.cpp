/*
 * Turns one help request into bindable values for a list row and sends the player's contribution
 * to it. Refresh copies the item's fields, and Contribute hands its id to Help, which works on
 * AllianceHelpState and not on the view.
 */
#include "alliance/help/AllianceHelpRequestView.h"

#include "core/TimeUtils.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceHelpState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/AllianceHelp.h"
#include "texts/StringTable.h"
#include "views/entities/EntityUpgradeView.h"

MEMBERS(AllianceHelpRequestView, PlayerId, PlayerName, Task, ContributorCount, ContributorTotal,
        Progress, EndTime, Contribute)
LIST(AllianceHelpRequestListView, AllianceHelpRequestView)

namespace {

// The handler captures copies of the id and belongs to no view, so a retry does not depend on the
// row that was pressed. It repeats only while the request is found and the player can still
// contribute.
void Help(const std::string& id) {
  AllianceHelpState::Instance->RemoveHelpRequest(id);
  // A break of the line brings back the request that nobody has heard about.
  const auto isOpen = [id] {
    const auto* request = AllianceHelpState::Instance->HelpRequests.Find(id);
    return request && AllianceHelpState::CanPlayerContribute(**request);
  };
  GameServer4X::Send(Server::RequestAllianceHelpContribution{.helpId = id},
                     IfCutOff({kNoOwner, [=] {
                                 if (isOpen()) Help(id);
                               }}));
}

}  // namespace

void AllianceHelpRequestView::Refresh() {
  ItemView::Refresh();
  PlayerId = Item() ? Item()->playerId.value_or("") : "";
  PlayerName = Item() ? Item()->playerName.value_or("") : "";
  // Without an item the two player fields are emptied and the others keep their last values.
  if (!Item()) return;
  const Server::AllianceHelpRequest& request = *Item();
  const Ref<EntityDefinition> task = GameDefinitions::Entities[request.type];
  const std::string& withLevel = StringTable::GetString(Strings::ALLIANCE_HELP_TASK);
  Task = task ? EntityUpgradeView::TitleOf(*task, request.level, withLevel) : "";
  ContributorCount = int(request.contributors.size());
  ContributorTotal = request.contributionLimit;
  // Three contributors of ten give 0.3; a limit of zero gives 0 instead of a division by zero.
  Progress =
      ContributorTotal > 0 ? float(ContributorCount.Value()) / float(ContributorTotal.Value()) : 0;
  EndTime = TimeUtils::FromUnixTime(request.endTime);
}

void AllianceHelpRequestView::Contribute() {
  if (!Item()) return;
  Help(Item()->id.value_or(""));
}
