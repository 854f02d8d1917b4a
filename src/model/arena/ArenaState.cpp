/*
 * Keeps the arena's campaigns and contests and leads the player through choosing, fighting and
 * collecting. Requests go out with a flag that says what is awaited; the results arrive as
 * separate events, which fill the dictionaries, drop the flag and then tell the views. The chosen
 * CampaignId, ContestId and SquadId tie the steps together: a page sets them and later requests
 * read them. A battle passes from awaited to shown to closed, and closing it leads back to the
 * campaign's page.
 */
#include "model/arena/ArenaState.h"

#include <algorithm>

#include "core/CoroutineUtils.h"
#include "core/DictionaryExtensions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/CardTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "model/battles/BattleHistoryDialogParameters.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/squads/SquadConstructionPageParameters.h"
#include "model/squads/SquadState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/PlayerOrder.h"
#include "protocol/Arena.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(ArenaState)

Global<Event<const ArenaState::CampaignList&>> ArenaState::ArenaCampaignsUpdated;
Global<Event<const ArenaState::ContestList&>> ArenaState::ArenaContestsUpdated;
Global<Event<const Ref<ArenaContest>&, bool>> ArenaState::ArenaContestSelected;

namespace {

// Made without an id, so one open entry blocks entering any other contest as well.
PlayerOrder Entry() { return PlayerOrder::Of<Server::EnterArenaCampaign>(); }

// Each contest has its own order, so loot of one can be claimed while another claim is still open.
PlayerOrder LootOf(const std::string& contestId) {
  return PlayerOrder::Of<Server::ClaimArenaContestLoot>(contestId);
}

template <class Thing>
std::vector<Ref<Thing>> Sorted(const DictionaryWithDefault<std::string, Ref<Thing>>& things) {
  std::vector<Ref<Thing>> sorted = GetValues(things);
  // Things with the same SortOrder stay in the order in which GetValues gave them.
  StableSort(sorted, [](const Ref<Thing>& a, const Ref<Thing>& b) -> bool {
    return a->SortOrder < b->SortOrder;
  });
  return sorted;
}

}  // namespace

void ArenaState::OnCreate() {
  ServerStateBase::OnCreate();
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::Campaign, {this, &ArenaState::CountWon});
}

void ArenaState::OnEnable() {
  Listen(GameServer4X::_onArenaCampaignsResult, &ArenaState::OnArenaCampaignsReceived);
  Listen(GameServer4X::_onArenaContestsResult, &ArenaState::OnArenaContestsReceived);
  Listen(GameServer4X::_onArenaBattleFinished, &ArenaState::OnBattleFinished);
}

void ArenaState::ResetState() {
  awaitsCampaigns_ = awaitsContests_ = awaitsBattle_ = isShowingBattle_ = false;
  wereCampaignsNeeded_ = false;
  Campaigns.Clear();
  Contests.Clear();
}

ArenaState::CampaignList ArenaState::GetCampaigns() const { return Sorted(Campaigns); }
ArenaState::ContestList ArenaState::GetContests() const { return Sorted(Contests); }

void ArenaState::EndRequest(bool& isAwaited) {
  isAwaited = false;
  // Campaigns and contests can be awaited at the same time, and the first answer must not make the
  // state idle while the other is missing. A battle that is awaited does not count here.
  if (!awaitsCampaigns_ && !awaitsContests_) SetStatus(StateStatus::Idle);
}

AckHandler ArenaState::EndIfRefused(bool& isAwaited, AckHandler acknowledged) {
  // The flag is captured by reference and read when the acknowledgement comes, so it has to be a
  // member of this state, never a local variable. A handled status leaves it set, because the
  // result itself is still to come and ends the request then.
  return {this, [this, &isAwaited, acknowledged = std::move(acknowledged)](int number, int status) {
            if (!IsHandled(status) && isAwaited) EndRequest(isAwaited);
            acknowledged(number, status);
          }};
}

Callback<void()> ArenaState::AskWhatCameOfIt() {
  return {this, [this] { RequestArenaContests(); }};
}

int ArenaState::CountWon(const Prerequisite& needed) {
  // The exchange lets this ask at most once between two resets, however often progress is counted.
  // Until the answer is there the count is 0; afterwards it is 1 for a campaign that is won, else
  // 0.
  if (!std::exchange(wereCampaignsNeeded_, true) && Campaigns.empty()) AskForCampaigns();
  const Ref<ArenaCampaign> campaign = Campaigns[needed.campaignId];
  return int(campaign && campaign->HasWon);
}

void ArenaState::AskForCampaigns() {
  // Passes itself on as what to do when the line breaks, so the request is made again.
  RequestArenaCampaigns(IfCutOff({this, &ArenaState::AskForCampaigns}));
}

void ArenaState::RequestArenaCampaigns(AckHandler acknowledged) {
  // Contests go at once, while the campaigns stay visible until the new ones replace them.
  Contests.Clear();
  awaitsCampaigns_ = true;
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(Server::RequestArenaCampaigns(),
                     EndIfRefused(awaitsCampaigns_, std::move(acknowledged)));
}

void ArenaState::RequestArenaContests(AckHandler acknowledged) {
  Contests.Clear();
  awaitsContests_ = true;
  SetStatus(StateStatus::Requesting);
  const Ref<ArenaCampaign> campaign = Campaigns[CampaignId];
  if (!campaign) {
    // With no known campaign there are no stage ids to ask for. The flag set above has to be
    // dropped again, or the state would stay at Requesting, and the caller still gets its
    // acknowledgement.
    EndRequest(awaitsContests_);
    return acknowledged(-1, 1);
  }
  GameServer4X::Send(Server::RequestArenaContests{.arenaContestIds = campaign->StageIds},
                     EndIfRefused(awaitsContests_, std::move(acknowledged)));
}

void ArenaState::OnArenaCampaignsReceived(const Server::ArenaCampaignsResult& result) {
  Campaigns.Clear();
  for (const Server::ArenaCampaignDefinition& record : result.arenaCampaigns) {
    Campaigns.Set(record.id, New<ArenaCampaign>(record));
  }
  // Comes before the event, so that listeners already see the request as ended.
  EndRequest(awaitsCampaigns_);
  ArenaCampaignsUpdated(GetCampaigns());
}

void ArenaState::OnArenaContestsReceived(const Server::ArenaContestsResult& result) {
  // The first contest of the result is open, and each later one only if the one before it is won.
  // With won, lost, lost the three get true, true, false. This goes by the order of the records,
  // not by SortOrder.
  bool canEnter = true;
  for (const Server::ArenaContestDefinition& record : result.arenaContests) {
    Contests.Set(record.id, New<ArenaContest>(record, canEnter));
    canEnter = record.haveWon;
  }
  // Needs the contests just stored above, and runs before the event so that views find the
  // campaign's HasWon up to date.
  NoteWonCampaign();
  EndRequest(awaitsContests_);
  ArenaContestsUpdated(GetContests());
}

/// The player may have won its last contest since the campaigns were asked for.
void ArenaState::NoteWonCampaign() {
  const Ref<ArenaCampaign> campaign = Campaigns[CampaignId];
  // Without stages all_of would be true and count the campaign as won.
  if (!campaign || campaign->StageIds.empty()) return;
  // The |= can only add a win: a contest that is not known yet counts as not won, but does not
  // take back what the server said.
  campaign->HasWon |= std::ranges::all_of(campaign->StageIds, [&](const std::string& id) {
    const Ref<ArenaContest> contest = Contests[id];
    return contest && contest->HasWon;
  });
}

void ArenaState::ShowCampaignContestsScreen(const std::string& campaignId) {
  // Set before the page opens, because RequestArenaContests takes the campaign from here.
  CampaignId = campaignId;
  ContestId.clear();
  Contests.Clear();
  // Coming from the battle page, the contests take its place, so that going back does not lead
  // into a battle already watched.
  const bool hasWatched =
      MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_battle_anamatic;
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_arena_contests,
                          ArenaCampaignContestsPageParameters{.CampaignId = campaignId}},
                         {.replaceCurrent = hasWatched});
}

void ArenaState::SelectCampaignContest(const std::string& contestId, bool selected) {
  // A deselection that arrives after another contest was chosen must not disturb the new choice.
  if (!selected && contestId != ContestId) return;
  ContestId = contestId;
  ArenaContestSelected(Contests[contestId], selected);
}

Ref<Squad> ArenaState::ArenaSquad() {
  return SquadState::Instance->Squads.FindValue(
      [](const Ref<Squad>& one) { return one->IsSpecialArenaSquad; });
}

void ArenaState::ShowCampaignContestUnitScreen() {
  const Ref<Squad> squad = ArenaSquad();
  if (!squad) return;
  // SetCampaignContestUnit and EnterArenaCampaignContest both work with this id later, so it is
  // noted before the page opens.
  SquadId = squad->SquadId;
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_card_inventory_page,
       SquadConstructionPageParameters{.CardType = CardTypes::Monster, .SquadId = SquadId}});
}

void ArenaState::SetCampaignContestUnit(const Squad& squadToCopy) {
  if (const Ref<Squad> squad = SquadState::Instance->Squads[SquadId]) {
    // Replaces all the squad's cards in the local copy; nothing is sent from here.
    squad->SquadCards = squadToCopy.SquadCards;
  }
}

void ArenaState::EnterArenaCampaignContest() {
  if (IsEntering()) return;
  // Set before sending, since OnBattleFinished ignores a battle that is not awaited.
  awaitsBattle_ = true;
  GameServer4X::Send(
      Server::EnterArenaCampaign{.squadId = SquadId,
                                 .arenaCampaignId = CampaignId,
                                 .arenaContestId = ContestId,
                                 .runNow = true},
      Entry().UntilAnswered(IfCutOff(
          AskWhatCameOfIt(),
          {this, [this](int, int status) {
             // A handled status keeps the flag, because the battle comes as an event of its own.
             if (!IsHandled(status)) awaitsBattle_ = false;
             if (!IsRefused(status)) return;
             GeneralInfoDialog::ShowAtOnce({Strings::MENU_ARENA, Strings::ARENA_SQUAD_REFUSED});
           }})));
}

bool ArenaState::IsEntering() { return Entry().IsOpen(); }

void ArenaState::OnBattleFinished(const Server::ArenaBattleFinished& battle) {
  const Ref<ArenaContest> contest = Contests[battle.arenaContestId.value_or("")];
  // Shows just the battle that the player has asked for: it must be awaited, and its contest must
  // be known and still be the chosen one.
  if (!awaitsBattle_ || !contest || contest->ID != ContestId) return;
  awaitsBattle_ = false;
  isShowingBattle_ = true;
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_battle_anamatic,
                          BattleLogDisplayDialogParameters(contest->BattleLogIds)});
}

bool ArenaState::IsPlayingBattle(const std::vector<std::string>& battleLogIds) const {
  const Ref<ArenaContest> contest = Contests[ContestId];
  // The lists have to match in full and in the same order.
  return isShowingBattle_ && contest && contest->BattleLogIds == battleLogIds;
}

void ArenaState::OnEndBattle(const std::vector<std::string>& battleLogIds) {
  if (!IsPlayingBattle(battleLogIds)) return;
  // Cleared first, so that a second report of the same end does nothing.
  isShowingBattle_ = false;
  ShowCampaignContestsScreen(CampaignId);
}

void ArenaState::CollectCampaignContestReward(const std::string& contestId) {
  SelectCampaignContest(contestId, true);
  // The contest is selected even if nothing is claimed, because it is unknown or its claim is
  // still open.
  if (!Contests[contestId] || IsCollecting(contestId)) return;
  const AckHandler tellIfRefused{kNoOwner, [](int, int status) {
                                   if (IsRefused(status)) RefusalMessage::ShowIfRefused(status);
                                 }};
  // RequestArenaContests empties Contests, so finding this contest again means that the new answer
  // has arrived. Only then does HasClaimedLoot tell whether the claim got through before the line
  // broke; if it did not, the player hears of it.
  const auto isTold = [this, contestId] { return bool(Contests[contestId]); };
  const auto tell = [this, contestId] {
    const Ref<ArenaContest> now = Contests[contestId];
    if (now && !now->HasClaimedLoot) RefusalMessage::ShowLost();
  };
  const AckHandler tellIfLost{this, [=, this] {
                                CoroutineUtils::OnceTold({this, tell}, {this, isTold});
                              }};
  awaitsContests_ = true;  // the server sends them anew with what was claimed
  GameServer4X::Send(Server::ClaimArenaContestLoot{.playerId = PlayerState::me->PlayerId,
                                                   .arenaContestId = contestId},
                     LootOf(contestId).UntilAnswered(
                         IfCutOff({this, [=, this] { RequestArenaContests(tellIfLost); }},
                                  EndIfRefused(awaitsContests_, tellIfRefused))));
}

bool ArenaState::IsCollecting(const std::string& contestId) { return LootOf(contestId).IsOpen(); }

void ArenaState::ShowBattleLog(const std::string& contestId) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_battle_history,
                          BattleHistoryDialogParameters{.contestId = contestId}});
}
