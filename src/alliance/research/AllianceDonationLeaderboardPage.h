#pragma once

#include "protocol/AllianceResearch.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;

/// What a member has given for the research of the alliance.
class AllianceDonationLeaderboardEntryView
    : public ItemView<Ref<const Server::AllianceDonationLeaderboardEntry>> {
 public:
  Bindable<std::string> PlayerId;
  Bindable<int> ResearchPoints, Rank;

  void Refresh() override;
};

/// Who has given the most for research: today, this week or ever. The server makes such a ranking
/// up from time to time; until the next one the page keeps what it has.
class AllianceDonationLeaderboardPage : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<int> Period;  // the number of the one that shows
  Bindable<std::vector<Ref<const Server::AllianceDonationLeaderboardEntry>>> Entries;

  void ViewPeriod(int period);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void LeaderboardReceived(const Server::AllianceDonationLeaderboard& leaderboard);
  void ShowEntries();
  Task RefreshLeaderboard(DateTime time);

  std::string allianceId_;  // of which these are
  Dictionary<LeaderboardPeriods, Server::AllianceDonationLeaderboard> cachedLeaderboards_;
  TaskHandle refreshing_;
};
