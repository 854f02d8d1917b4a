/*
 * Keeps the page's fields in step with ArenaState while the page is open. OnShow writes the wished
 * campaign and contest into that shared state and has content ask for the contests. The answers
 * arrive as events: LoadContests fills the list and selects a contest, and OnContestSelected takes
 * over the choice. UpdateReadyState derives the three flags from the contests, the choice and
 * whether a contest is being entered.
 */
#include "events/arena/ArenaCampaignContestsPage.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "engine/objects/Members.h"
#include "model/squads/SquadState.h"
#include "net/PlayerOrder.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(ArenaCampaignContestsPage, content, Campaign, Contests, SelectedContest, Squad, IsReady,
        IsLocked, IsValidForBattle, ShowUnitScreen, EnterContest)

void ArenaCampaignContestsPage::OnEnable() {
  ListenWhileOpen(ArenaState::ArenaCampaignsUpdated, &ArenaCampaignContestsPage::LoadContests);
  ListenWhileOpen(ArenaState::ArenaContestsUpdated, &ArenaCampaignContestsPage::LoadContests);
  ListenWhileOpen(ArenaState::ArenaContestSelected, &ArenaCampaignContestsPage::OnContestSelected);
  ListenWhileOpen(SquadState::_onUpdateSquadStates, &ArenaCampaignContestsPage::ShowSquad);
  ListenWhileOpen(PlayerOrder::Changed, &ArenaCampaignContestsPage::UpdateReadyState);
}

void ArenaCampaignContestsPage::OnShow(const GuiPageParameters& parameters) {
  ArenaState& arena = *ArenaState::Instance;
  // Without such parameters the campaign and contest that ArenaState holds stay in force. With
  // them the old list is emptied, so that another campaign's contests don't stand there until the
  // answer comes.
  if (const auto* wish = parameters.As<ArenaCampaignContestsPageParameters>()) {
    arena.CampaignId = wish->CampaignId;
    if (!wish->ContestId.empty()) arena.ContestId = wish->ContestId;
    Contests = ArenaState::ContestList();
    SelectedContest = nullptr;
  }
  if (arena.CampaignId.empty()) return;
  ShowSquad();
  UpdateReadyState();
  content->Ask({this, &ArenaCampaignContestsPage::AskForContests});
}

void ArenaCampaignContestsPage::ShowSquad() {
  Squad = ArenaState::ArenaSquad();
  // Without a squad the SquadId stays as it was.
  if (Squad.Value()) ArenaState::Instance->SquadId = Squad.Value()->SquadId;
}

/// They can only be asked for by their campaign, which somebody may not have looked at yet.
void ArenaCampaignContestsPage::AskForContests(const AckHandler& answered) {
  ArenaState& arena = *ArenaState::Instance;
  if (arena.Campaigns[arena.CampaignId]) return arena.RequestArenaContests(answered);
  const auto ask = [answered] { ArenaState::Instance->RequestArenaContests(answered); };
  const auto isThere = [&arena] { return bool(arena.Campaigns[arena.CampaignId]); };
  // A status that isn't handled goes straight to the asker. Otherwise the asker's handler is kept
  // for the second request, which waits until the campaign is there.
  arena.RequestArenaCampaigns({this, [=, this](int number, int status) {
                                 if (!IsHandled(status)) return answered(number, status);
                                 CoroutineUtils::OnceTold({this, ask}, {this, isThere});
                               }});
}

/// Only where all of the campaign's are there, in its order: those of another one may come late.
/// The first one that is still to be won is chosen, unless the player has chosen another.
void ArenaCampaignContestsPage::LoadContests() {
  ArenaState& arena = *ArenaState::Instance;
  Campaign = arena.Campaigns[arena.CampaignId];
  if (!Campaign.Value()) return;
  const std::vector<std::string>& stages = Campaign.Value()->StageIds;
  ArenaState::ContestList contests = arena.GetContests();
  std::erase_if(contests,
                [&](const auto& one) { return std::ranges::count(stages, one->ID) == 0; });
  // With the stages a, b, c, a list of x, a, b shrinks to a, b and is not taken yet. The test for
  // an empty list is needed as well: a campaign without stages would pass the comparison, and
  // back() below would have no element.
  if (contests.empty() || !std::ranges::equal(contests, stages, {}, &ArenaContest::ID)) return;
  if (!arena.Contests[arena.ContestId]) {
    // When all are won, the last one is chosen.
    const auto open = std::ranges::find(contests, false, &ArenaContest::HasWon);
    arena.ContestId = (open == contests.end() ? contests.back() : *open)->ID;
  }
  // Comes before the list is filled, since the list looks for the chosen contest when it has
  // refreshed.
  arena.SelectCampaignContest(arena.ContestId, true);
  Contests = contests;  // whose list scrolls to the chosen one
  UpdateReadyState();
}

void ArenaCampaignContestsPage::OnContestSelected(const Ref<ArenaContest>& contest, bool selected) {
  if (!contest) return;
  SelectedContest = selected ? contest : nullptr;
  UpdateReadyState();
}

void ArenaCampaignContestsPage::UpdateReadyState() {
  const Ref<ArenaContest>& contest = SelectedContest;
  // Without a choice both IsLocked and IsValidForBattle are false, so a contest that isn't locked
  // need not be one that can begin.
  IsReady = !ArenaState::IsEntering() && !Contests->empty();
  IsLocked = contest && !contest->CanEnter;
  IsValidForBattle = IsReady && contest && contest->CanEnter;
}

void ArenaCampaignContestsPage::ShowUnitScreen() {
  ArenaState::Instance->ShowCampaignContestUnitScreen();
}

void ArenaCampaignContestsPage::EnterContest() {
  if (IsValidForBattle) ArenaState::Instance->EnterArenaCampaignContest();
}
