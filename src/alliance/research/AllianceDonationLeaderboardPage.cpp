/*
 * Shows the donation ranking of the player's alliance for one period and caches those already
 * received. ViewPeriod draws what is cached at once and asks the server just when that is missing
 * or out of date; the answer comes in through LeaderboardReceived, which stores it and redraws if
 * its period is showing. ShowEntries also starts a task that calls ViewPeriod again once the
 * ranking expires, so an open page renews itself until OnHide stops it.
 */
#include "alliance/research/AllianceDonationLeaderboardPage.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/LeaderboardPeriods.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(AllianceDonationLeaderboardEntryView, PlayerId, ResearchPoints, Rank)
LIST(AllianceDonationLeaderboardEntryListView, AllianceDonationLeaderboardEntryView)
MEMBERS(AllianceDonationLeaderboardPage, content, Period, Entries, ViewPeriod)

namespace {

// Period is an index into this array, so 0 is daily, 1 weekly and 2 all time. ViewPeriod doesn't
// check the range.
constexpr LeaderboardPeriods kPeriods[] = {LeaderboardPeriods::Daily, LeaderboardPeriods::Weekly,
                                           LeaderboardPeriods::AllTime};

// A ranking made at 06:00 with a setting of 6 hours is good until 12:00.
DateTime EndOf(const Server::AllianceDonationLeaderboard& leaderboard) {
  return TimeUtils::FromUnixTime(leaderboard.generationTime) +
         TimeSpan::FromHours(GameDefinitions::GlobalSettingAsInt(
             GlobalSettings::AllianceDonationLeaderboardRefreshTimeHours));
}

}  // namespace

void AllianceDonationLeaderboardEntryView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  PlayerId = Item()->playerId;
  ResearchPoints = Item()->researchPoints;
  Rank = Item()->rank;
}

void AllianceDonationLeaderboardPage::OnEnable() {
  ListenWhileOpen(GameServer4X::_onAllianceDonationLeaderboardReceived,
                  &AllianceDonationLeaderboardPage::LeaderboardReceived);
}

void AllianceDonationLeaderboardPage::OnShow(const GuiPageParameters&) { ViewPeriod(Period); }

void AllianceDonationLeaderboardPage::OnHide(const GuiPageParameters&) { refreshing_.Stop(); }

void AllianceDonationLeaderboardPage::ViewPeriod(int period) {
  const std::string& alliance = PlayerState::me->AllianceId;
  // Takes over the new id and compares the old one in a single step. The cache must be emptied
  // before ShowEntries, or the former alliance's ranking would show.
  if (std::exchange(allianceId_, alliance) != alliance) cachedLeaderboards_.Clear();
  Period = period;
  ShowEntries();
  content->Ask(
      {this, [this](const AckHandler& answered) {
         const LeaderboardPeriods asked = kPeriods[Period];
         const auto* known = cachedLeaderboards_.Find(asked);
         // A ranking still in date is reported as answered without any message to the server.
         if (known && ServerTime::CurrentTime() <= EndOf(*known)) return answered(0, 0);
         GameServer4X::Send(
             Server::RequestAllianceDonationLeaderboard{.allianceId = allianceId_, .period = asked},
             answered);
       }});
}

void AllianceDonationLeaderboardPage::LeaderboardReceived(
    const Server::AllianceDonationLeaderboard& leaderboard) {
  cachedLeaderboards_[leaderboard.period] = leaderboard;
  if (leaderboard.period == kPeriods[Period]) ShowEntries();
}

/// One that was out of date when it came is not asked for again.
void AllianceDonationLeaderboardPage::ShowEntries() {
  refreshing_.Stop();
  std::vector<Ref<const Server::AllianceDonationLeaderboardEntry>> entries;
  if (const auto* known = cachedLeaderboards_.Find(kPeriods[Period])) {
    for (const Server::AllianceDonationLeaderboardEntry& entry : known->entries) {
      // Each entry is copied into an object of its own, so the list doesn't hang on a cache that
      // the next answer overwrites.
      entries.push_back(New<Server::AllianceDonationLeaderboardEntry>(entry));
    }
    const DateTime end = EndOf(*known);
    if (end > ServerTime::CurrentTime()) refreshing_ = StartTask(RefreshLeaderboard(end));
  }
  // Members of equal rank keep the order in which the server sent them.
  std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry->rank; });
  Entries = std::move(entries);
}

Task AllianceDonationLeaderboardPage::RefreshLeaderboard(DateTime time) {
  // Strictly later, because at the very end ViewPeriod still takes the ranking as current: it
  // would neither ask for a new one nor start another task.
  co_await Until([&] { return ServerTime::CurrentTime() > time; });
  ViewPeriod(Period);
}
