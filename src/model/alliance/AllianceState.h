#pragma once

#include "model/ServerStateBase.h"
#include "model/alliance/AllianceData.h"
#include "net/AckHandler.h"

class Player;
namespace Server {
struct RequestAlliancePowerBreakdownResult;
struct UpdateAllianceTrade;
}  // namespace Server

/// For s_dialog_alliance_summary and other dialogs about one alliance.
struct AlliancePageParameters {
  Ref<AllianceData> Alliance;
  bool operator==(const AlliancePageParameters&) const = default;
};

/// All alliances that the client has heard of, and the local player's place in his own.
class AllianceState : public ServerStateBase<AllianceState> {
 public:
  using Alliances = std::vector<Ref<AllianceData>>;
  /// Hears the status of the server's acknowledgement.
  using Answered = Callback<void(int status)>;

  /// The local player as a member; none while he is in no alliance. Only this state changes it.
  static Global<Ref<AllianceMember>> me;

  static Global<Event<const Ref<AllianceData>&>> OnAllianceUpdated, OnMemberListUpdated,
      OnRequestListUpdated;
  static Global<Event<>> OnPlayerAllianceUpdated, OnPlayerJoinedAlliance, OnPlayerLeftAlliance;
  /// The local player is in another alliance now, or in none: what members of the former one told
  /// each other is over.
  static Global<Event<>> OnFormerAllianceOver;
  static Global<Event<>> OnTopAlliancesUpdated, OnFindAlliancesUpdated, OnRequestedAlliancesUpdated;

  /// None for an empty id. An unknown alliance is none, too, or is asked for and fills in later.
  static Ref<AllianceData> GetAlliance(std::string_view allianceId, bool requestIfNotFound);

  Alliances TopAlliances, FindAlliances;  // as the server answered last
  Alliances RequestedAlliances;           // that the player wants to join, or that invited him

  void RefreshTopAlliances(const AckHandler& answered = {});
  void RemoveCachedAlliance(const std::string& allianceId);
  /// Forgets an alliance that the server no longer knows.
  void HandleAllianceServerErrors(const std::string& allianceId, int status);
  /// The player hears it, also that there is no such alliance any more.
  static void TellIfRefused(int status);

  // Requests of the local player; what comes of them follows as a push.
  void RequestJoinAlliance(const std::string& allianceId, const std::string& message,
                           bool instantJoin, const Answered& answered = {});
  void RequestMergeAlliance(const std::string& allianceId, const std::string& message,
                            const Answered& answered = {});
  void AcceptRequest(const std::string& playerId, const Answered& answered = {});
  void AcceptInviteToJoin(const std::string& allianceId, const Answered& answered = {});
  void CancelMergeRequest(const std::string& allianceId, const Answered& answered = {});
  void LeaveAlliance(const std::string& allianceId, const Answered& answered = {});
  /// Takes a wish to join back, or declines an invitation.
  void CancelJoinRequest(const std::string& allianceId, const Answered& answered = {});
  void InvitePlayerToAlliance(const Ref<Player>& player, const Ref<Player>& inviter,
                              const std::string& message, const Answered& answered = {});
  void CreateAlliance(const std::string& allianceName, const Answered& answered = {});
  /// Asks what the members trade: once for each membership, and again when what one of them gives
  /// and gets is counted anew.
  void EnsureAllianceTradeRequested();

  static bool CanInvitePlayerToAlliance(const Ref<Player>& player, const Ref<Player>& inviter);
  static bool ValidatelocalPlayerMeetsJoinRequirements(const AllianceData& alliance);
  /// A shield of the player, or of the local one who gives his own role away, keeps some roles from
  /// changing hands.
  static bool PlayerIsBlockedFromTransferToRole(const Ref<Player>& player,
                                                AllianceMemberLevels role);

  /// The menu of the player's own alliance, or the summary of another one.
  void ShowAllianceProfilePage(const Ref<AllianceData>& alliance);
  void ShowAllianceProfilePage(const std::string& allianceId);
  void ShowPowerBreakdown(const std::string& allianceId);

  /// The player has looked at the requests that the badge counts.
  void MarkRequestsAsSeen();
  /// Counts the requests that the player has not seen, if it is his business.
  void UpdateLocalPlayerRequestNotifications(const Ref<AllianceData>& alliance);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  Ref<AllianceData> Cache(const Server::Alliance& record);
  Ref<AllianceData> Find(std::string_view allianceId) const;

  void OnAllianceInfo(const Server::AllianceInfo& info);
  void OnAllianceMemberUpdate(const Server::AllianceMemberUpdate& update);
  void OnAllianceRequestAdded(const Server::AllianceRequestAdded& added);
  void OnAllianceRequestRemoved(const Server::AllianceRequestRemoved& removed);
  void OnAllianceMergeRequestAdded(const Server::AllianceMergeRequestAdded& added);
  void OnAllianceMergeRequestRemoved(const Server::AllianceMergeRequestRemoved& removed);
  void OnAlliancePowerBreakdown(const Server::RequestAlliancePowerBreakdownResult& result);
  void OnUpdateAllianceTrade(const Server::UpdateAllianceTrade& update);
  void OnMultipleAllianceResult(const Server::MultipleAllianceResult& result);
  void OnCreateAllianceResult(const Server::CreateAllianceResult& result);
  void Fill(Alliances& list, const std::vector<Server::Alliance>& records);
  void OnFindAlliancesResult(const Server::FindAlliancesResult& result);
  void OnTopAlliancesResult(const Server::TopAlliancesResult& result);

  void UpdatePlayerAllianceState(const Ref<AllianceData>& alliance);
  void ResetLocalAllianceData();
  void UpdatePlayerAllianceData();
  void ForgetFormerAlliance();
  void RefreshAllianceInvitations();
  void AddRequestedAlliance(const Ref<AllianceData>& alliance);
  void OnRequestedAlliancesChanged();
  void OnMergeRequestsChanged(const Ref<AllianceData>& alliance);
  /// Those that came after the player last looked at them.
  static int CountNewRequests(const AllianceData& alliance);

  Task PollPendingAlliances();
  void RequestPendingAlliances();
  bool IsTradeCountedAnew() const;
  void AskAgain(const std::vector<std::string>& allianceIds);
  /// For a request about an alliance, which is busy until the acknowledgement.
  AckHandler AskAbout(const std::string& allianceId, const Answered& answered);

  Dictionary<std::string, Ref<AllianceData>> alliances_;
  Ref<AllianceData> own_;  // kept as long as the player is a member
  // Ids that wait for the next request, and those that were asked for.
  std::vector<std::string> pending_, inFlight_;
  bool hasRequestedTradeData_ = false;
  DateTime tradeRequestedAt_;
};
