#pragma once

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/arena/ArenaCampaign.h"
#include "model/arena/ArenaContest.h"
#include "net/AckHandler.h"

class Squad;
namespace Server {
struct ArenaBattleFinished;
struct ArenaCampaignsResult;
struct ArenaContestsResult;
}  // namespace Server

/// For s_menu_arena_contests.
struct ArenaCampaignContestsPageParameters {
  std::string CampaignId, ContestId;
  bool operator==(const ArenaCampaignContestsPageParameters&) const = default;
};

/// The arena, where the player fights squads that nobody owns: its campaigns, what he has chosen
/// there, and the battle that he watches.
class ArenaState : public ServerStateBase<ArenaState> {
 public:
  using CampaignList = std::vector<Ref<ArenaCampaign>>;
  using ContestList = std::vector<Ref<ArenaContest>>;

  // By their ids. They are asked for when somebody wants to see them, campaigns also when something
  // first asks for one that the player has won. The old ones stay until the answer.
  DictionaryWithDefault<std::string, Ref<ArenaCampaign>> Campaigns;
  DictionaryWithDefault<std::string, Ref<ArenaContest>> Contests;
  // What the player has chosen; his choice outlives the session.
  std::string CampaignId, ContestId, SquadId;

  static Global<Event<const CampaignList&>> ArenaCampaignsUpdated;
  static Global<Event<const ContestList&>> ArenaContestsUpdated;
  /// Or deselected, where it is false. None for a contest that is not known.
  static Global<Event<const Ref<ArenaContest>&, bool>> ArenaContestSelected;

  // In the order in which they are shown.
  CampaignList GetCampaigns() const;
  ContestList GetContests() const;

  void RequestArenaCampaigns(AckHandler acknowledged = {});
  /// Those of the chosen campaign.
  void RequestArenaContests(AckHandler acknowledged = {});

  /// Opens the page of the campaign, which asks for its contests.
  void ShowCampaignContestsScreen(const std::string& campaignId);
  void SelectCampaignContest(const std::string& contestId, bool selected);
  /// The one that fights there; none where the server has told of none.
  static Ref<Squad> ArenaSquad();
  /// Opens the army page for the squad that fights in the arena.
  void ShowCampaignContestUnitScreen();
  /// That squad shall have the same cards as another one.
  void SetCampaignContestUnit(const Squad& squadToCopy);
  /// Sends the squad into the contest; the battle shows as soon as it was fought.
  void EnterArenaCampaignContest();
  static bool IsEntering();
  void CollectCampaignContestReward(const std::string& contestId);
  static bool IsCollecting(const std::string& contestId);
  void ShowBattleLog(const std::string& contestId);

  /// For the page that shows battles: these are the ones of the contest that the player watches.
  bool IsPlayingBattle(const std::vector<std::string>& battleLogIds) const;
  /// He has closed them: back to the campaign.
  void OnEndBattle(const std::vector<std::string>& battleLogIds);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  int CountWon(const Prerequisite& needed);
  void AskForCampaigns();
  void OnArenaCampaignsReceived(const Server::ArenaCampaignsResult& result);
  void OnArenaContestsReceived(const Server::ArenaContestsResult& result);
  void NoteWonCampaign();
  void OnBattleFinished(const Server::ArenaBattleFinished& battle);
  /// The state is up to date once nothing is awaited any more.
  void EndRequest(bool& isAwaited);
  /// After the line broke: whether a battle was fought or loot taken.
  Callback<void()> AskWhatCameOfIt();
  /// Ends the request where the server refuses it, and passes the acknowledgement on.
  AckHandler EndIfRefused(bool& isAwaited, AckHandler acknowledged);

  bool awaitsCampaigns_ = false, awaitsContests_ = false, awaitsBattle_ = false;
  bool isShowingBattle_ = false, wereCampaignsNeeded_ = false;
};
