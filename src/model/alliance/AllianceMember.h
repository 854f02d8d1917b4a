#pragma once

#include <string>

#include "core/DictionaryWithDefault.h"
#include "engine/language/DateTime.h"
#include "engine/values/Handle.h"
#include "engine/values/Ref.h"

class AllianceData;
enum class AllianceMemberLevels : std::int32_t;
enum class AlliancePermissions : std::int32_t;
enum class Resources : std::int32_t;
namespace Server {
struct AllianceMember;
struct AllianceMemberRequestDefinition;
struct PlayerTrade;
struct ResourceRequest;
}  // namespace Server

/// What a member wants of one resource.
struct AllianceResourceRequestDefinition {
  AllianceResourceRequestDefinition() = default;
  /// Keeps the low 32 bits of the server's amounts.
  explicit AllianceResourceRequestDefinition(const Server::ResourceRequest& record);

  Resources Type{};
  std::int32_t Received = 0, Queued = 0, PreviousQueue = 0, Requested = 0;
  float Weight = 0;
};

/// One member of an alliance. The role gives a title, the rank decides what he may do.
class AllianceMember {
 public:
  AllianceMember(const Server::AllianceMember& record, AllianceData& alliance);

  std::string PlayerId;
  AllianceMemberLevels MemberLevel{};  // the role
  std::int32_t MemberRank = 0;         // 1 is the highest
  /// Of the local player only; true for what he may do.
  DictionaryWithDefault<AlliancePermissions, bool> MemberPermissions;
  // All of these are empty until the server has told what is traded.
  bool CanTrade = false;
  std::int32_t DonateCount = 0;
  DateTime RefreshTime;
  DictionaryWithDefault<Resources, AllianceResourceRequestDefinition> RequestedResources;
  DictionaryWithDefault<std::string, DateTime> PlayerNextDonateTimes;  // by player id

  Ref<AllianceData> Alliance() const;

  void UpdateMember(const Server::AllianceMember& record);
  void GeneratePermissions();
  void UpdateTrade(const Server::PlayerTrade& trade);
  /// What counts as received when the surplus of all requests is shared out by their weights.
  int CalculateWeightedReceivedResourceAmount(Resources resource) const;

  /// By rank, then by id.
  static int Compare(const AllianceMember& a, const AllianceMember& b);

 private:
  Handle<AllianceData> alliance_;
};

/// A player who wants to join an alliance, or whom it has invited.
struct AllianceMemberRequest {
  AllianceMemberRequest(const Server::AllianceMemberRequestDefinition& record,
                        AllianceData& alliance);

  std::string PlayerId;
  Handle<AllianceData> Alliance;
  std::string InvitedById;
  bool Invitation = false;
  std::string RequestText;
  std::int64_t TimeOfRequest = 0;
};
