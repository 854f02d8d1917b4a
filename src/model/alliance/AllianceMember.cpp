/*
 * Holds what an alliance knows of a member: role and rank, the permissions that follow from the
 * rank, and his resource trades. These parts are refreshed separately, so an update of role and
 * rank leaves trades and permissions alone.
 */
#include "model/alliance/AllianceMember.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "model/alliance/AllianceData.h"
#include "protocol/AllianceTrade.h"

AllianceResourceRequestDefinition::AllianceResourceRequestDefinition(
    const Server::ResourceRequest& record)
    : Type(record.type),
      Received(std::int32_t(record.received)),
      Queued(std::int32_t(record.queued)),
      PreviousQueue(std::int32_t(record.previousQueue)),
      Requested(std::int32_t(record.requested)),
      Weight(record.weight) {}

AllianceMember::AllianceMember(const Server::AllianceMember& record, AllianceData& alliance)
    : PlayerId(record.playerId.value_or("")), alliance_(alliance) {
  UpdateMember(record);
}

Ref<AllianceData> AllianceMember::Alliance() const {
  // Gives none while the alliance is not yet owned by a Ref, as during its constructor, where
  // members can already be made.
  return alliance_ ? alliance_->weak_from_this().lock() : nullptr;
}

void AllianceMember::UpdateMember(const Server::AllianceMember& record) {
  MemberLevel = record.memberLevel;
  MemberRank = record.memberRank;
}

void AllianceMember::GeneratePermissions() {
  for (const auto& [permission, definition] : GameDefinitions::AlliancePermissions) {
    // Rank 1 is the highest, so a permission that requires rank 3 goes to ranks 1 to 3.
    // UpdateMember does not call this; after a change of rank it has to run again.
    MemberPermissions.Set(permission, definition->allianceRankRequired >= MemberRank);
  }
}

void AllianceMember::UpdateTrade(const Server::PlayerTrade& trade) {
  CanTrade = true;
  // Merges: resources and donation times that the trade does not name keep their earlier values.
  for (const Server::ResourceRequest& request : trade.requestedResources) {
    RequestedResources.Set(request.type, AllianceResourceRequestDefinition(request));
  }
  DonateCount = trade.donateCount;
  RefreshTime = TimeUtils::FromUnixTime(trade.refreshTime);
  for (const Server::TradeDonationTime& next : trade.playerNextDonateTimes) {
    PlayerNextDonateTimes.Set(next.playerId.value_or(""), TimeUtils::FromUnixTime(next.time));
  }
}

int AllianceMember::CalculateWeightedReceivedResourceAmount(Resources resource) const {
  int surplus = 0;
  float weights = 0;
  for (const auto& [type, request] : RequestedResources) {
    // Only the excess counts; a request that is still short adds 0 instead of reducing the
    // surplus.
    surplus += std::max(0, request.Received + request.Queued - request.Requested);
    weights += request.Weight;
  }
  const AllianceResourceRequestDefinition& wanted = RequestedResources[resource];
  // Example: one request has 120 of 100 at weight 1, another 10 of 100 at weight 3. The surplus of
  // 20 gives the second 20 * 3 / 4 = 15, so 25 count as received. The zero check avoids a division
  // by zero.
  const int share = weights == 0 ? 0 : ToInt(float(surplus) * wanted.Weight / weights + 0.5f);
  // A share never lifts a resource above what was requested.
  return std::min(wanted.Received + wanted.Queued + share, wanted.Requested);
}

int AllianceMember::Compare(const AllianceMember& a, const AllianceMember& b) {
  // Two records of one player are equal even when their ranks differ.
  if (a.PlayerId == b.PlayerId) return 0;
  return a.MemberRank != b.MemberRank ? a.MemberRank - b.MemberRank
                                      : a.PlayerId.compare(b.PlayerId);
}

AllianceMemberRequest::AllianceMemberRequest(const Server::AllianceMemberRequestDefinition& record,
                                             AllianceData& alliance)
    : PlayerId(record.playerId.value_or("")),
      Alliance(alliance),
      InvitedById(record.invitedById),
      Invitation(record.invitation),
      RequestText(record.requestText),
      TimeOfRequest(record.timeOfRequest) {}
