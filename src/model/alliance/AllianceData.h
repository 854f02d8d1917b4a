#pragma once

#include <memory>

#include "definitions/Definition.h"
#include "model/alliance/AllianceMember.h"
#include "net/NetworkItem.h"
#include "protocol/Alliance.h"

class Subjugator;
class Vassal;
enum class Stats : std::int32_t;

/// One alliance as the server told of it last. AllianceState keeps one record for each and fills it
/// anew.
class AllianceData : public NetworkItem, public std::enable_shared_from_this<AllianceData> {
 public:
  using Members = std::vector<Ref<AllianceMember>>;

  explicit AllianceData(const Server::Alliance& record);
  /// One of which only the id is known.
  explicit AllianceData(std::string allianceId);
  ~AllianceData();

  const std::string AllianceId;
  std::string AllianceName;
  Ref<::Subjugator> Subjugator;  // none for a free one
  std::vector<Ref<Vassal>> Vassals;
  DateTime SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime;
  DateTime SacrificeCaptureStartTime;
  std::string tagLine, bio, slug;
  Languages Language{};
  float TradeEfficiencyBonus = 0, AlchemyEfficiencyBonus = 0;
  DictionaryWithDefault<Resources, float> HarvestEfficiencyBonuses;
  std::int32_t Wisdom = 0, AlliancePoints = 0;
  std::string LeaderPlayerId;  // empty for none
  std::vector<Server::Prerequisite> JoinPrerequisites;
  AllianceRecruitStatuses RecruitStatus{};
  std::vector<Ref<AllianceMemberRequest>> Requests;
  std::vector<Server::BaseCaptureTask> BaseCaptureTimers;
  std::vector<Server::AllianceRoleTransferDefinition> Transfers;
  std::vector<Server::AllianceMergeRequestDefinition> MergeInRequests;  // who wants to merge in
  std::vector<std::string> MergeOutRequests;  // the alliances that this one wants to merge into

  /// A record without members leaves those that are known.
  void SetDefinition(const Server::Alliance& record);

  // None, null or false for whom it does not know.
  Ref<AllianceMember> GetMember(std::string_view playerId) const;
  Ref<AllianceMember> GetMemberByRole(AllianceMemberLevels role) const;
  Ref<AllianceMemberRequest> GetRequest(std::string_view playerId) const;
  bool HasJoinRequest(std::string_view playerId) const { return bool(GetRequest(playerId)); }
  bool HasMergeInRequest(std::string_view allianceId) const;
  bool HasMergeOutRequest(std::string_view allianceId) const;
  /// In the server's order.
  const Members& GetMemberList() const { return members_; }
  float GetStat(Stats stat) const { return stats_[stat]; }
  const DictionaryWithDefault<Stats, float>& GetStats() const { return stats_; }
  const LabelMap& GetLabels() const { return labels_; }
  std::string GetLabel(LabelTypes label) const;
  std::string RecruitStatusString() const;
  int NoOfMembers() const { return int(members_.size()); }
  int NoOfVassals() const { return int(Vassals.size()); }
  /// Of players and of alliances.
  int NoOfRequests() const { return int(Requests.size() + MergeInRequests.size()); }

  std::vector<Server::AllianceRoleTransferDefinition> GetRoleTransfers(
      AllianceMemberLevels role) const;
  /// One that is still to come.
  const Server::AllianceRoleTransferDefinition* GetRoleTransfer(std::string_view playerId) const;

  /// How many hold each role, and the name of the first who does.
  DictionaryWithDefault<AllianceMemberLevels, int> GetMemberCounts() const;
  DictionaryWithDefault<AllianceMemberLevels, std::string> GetMemberNames() const;

  void UpdateMember(const Server::AllianceMember& record);
  void RemoveMember(const std::string& playerId);
  void ResetMemberList();
  void AddRequest(const Server::AllianceMemberRequestDefinition& request);
  void RemoveRequest(std::string_view playerId);
  void AddMergeInRequest(const Server::AllianceMergeRequestDefinition& request);
  void AddMergeOutRequest(const std::string& allianceId);
  void RemoveMergeRequest(std::string_view allianceId);

  /// Whether the local player may let one of the alliance's vassals go.
  bool CanReleaseVassal(const Vassal& vassal) const;

  /// Whether it has changed.
  bool UpdatePower(float power);
  /// Asks for it, if the last answer is older than two minutes.
  void GetPowerBreakdown();

  /// The role; Request for who has asked to join or is invited, Viewer for all others.
  static AllianceMemberLevels GetAllianceMemberLevel(const Ref<AllianceData>& alliance,
                                                     std::string_view playerId);
  /// Asks nobody: false for an alliance that is not known.
  static bool IsAllianceMember(std::string_view allianceId, std::string_view playerId);
  static bool IsAllianceMember(const Ref<AllianceData>& alliance, std::string_view playerId);

  /// The highest rank first.
  static int Compare(const AllianceData& a, const AllianceData& b);
  bool operator==(const AllianceData& other) const { return AllianceId == other.AllianceId; }

 private:
  void SetMembers(const Server::Alliance& record);
  void SetSubjugation(const Server::Alliance& record);
  void FindLeader();
  /// The one that the state keeps, not a copy that some dialog shows.
  bool IsCached() const;
  void ClaimMember(const AllianceMember& member) const;

  Members members_;
  LabelMap labels_;
  DictionaryWithDefault<Stats, float> stats_;
  std::int64_t lastUpdatedPowerTime_ = 0;
};
