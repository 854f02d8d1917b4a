/*
 * Shows the current upgrade of one category together with the alliance's help for it. Refresh
 * derives all the bindables anew from EntityState and AllianceHelpState, once on enabling and
 * again whenever either reports a change.
 */
#include "alliance/help/AlliancePlayerHelpRequestView.h"

#include "engine/objects/Members.h"
#include "model/alliance/AllianceHelpState.h"
#include "model/entities/EntityState.h"
#include "protocol/AllianceHelp.h"

MEMBERS(AlliancePlayerHelpRequestView, category, Upgrade, SuggestBeginTask, IsRequested,
        ContributorCount, ContributorTotal)

void AlliancePlayerHelpRequestView::OnEnable() {
  Listen(AllianceHelpState::OnAllianceHelpUpdated, &AlliancePlayerHelpRequestView::Refresh);
  Listen(EntityState::EntitiesUpdated, &AlliancePlayerHelpRequestView::Refresh);
  Listen(EntityState::EntitiesDestroyed, &AlliancePlayerHelpRequestView::Refresh);
  Refresh();
}

void AlliancePlayerHelpRequestView::Refresh() {
  const Ref<EntityUpgrade> first = EntityState::Instance->CurrentUpgrade(category);
  // Level 0 marks a removal. It is published as no upgrade, so SuggestBeginTask becomes true while
  // it runs.
  const bool isRemoval = first && first->Level == 0;  // with which nobody helps
  Upgrade = isRemoval ? nullptr : first;
  SuggestBeginTask = !*Upgrade;
  // A set Upgrade implies that first is not null, so its parent is read only then.
  const Ref<const Server::AllianceHelpRequest> request =
      *Upgrade ? AllianceHelpState::Instance->FindHelpForEntity(first->Parent()->ID) : nullptr;
  IsRequested = bool(request);
  ContributorCount = request ? int(request->contributors.size()) : 0;
  ContributorTotal = request ? request->contributionLimit : 0;
}
