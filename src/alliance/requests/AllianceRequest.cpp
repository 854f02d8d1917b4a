/*
 * Gathers everything that waits for an answer in an alliance into one sorted list of plain values.
 * AllOf converts merge requests in both directions and member requests into AllianceRequest, and
 * IsStillThere rebuilds that list to look for an equal entry. Names are looked up when needed
 * rather than stored, so the order can change as alliance and player data arrive.
 */
#include "alliance/requests/AllianceRequest.h"

#include <algorithm>

#include "engine/language/Collation.h"
#include "engine/language/StableSort.h"
#include "model/alliance/AllianceState.h"
#include "views/alliance/MyAlliance.h"
#include "views/players/NameOfPlayer.h"

namespace {

AllianceRequest Of(const AllianceMemberRequest& request) {
  using enum AllianceRequest::Kinds;
  return {.Kind = request.Invitation ? Invitation : Join,
          .Id = request.PlayerId,
          .Text = request.RequestText,
          .InvitedById = request.InvitedById,
          .Time = request.TimeOfRequest};
}

int CompareAlliances(const std::string& a, const std::string& b) {
  const Ref<AllianceData> one = AllianceState::GetAlliance(a, true);
  const Ref<AllianceData> other = AllianceState::GetAlliance(b, true);
  // While either alliance is unknown the result is 0, which leaves the decision to the names.
  return one && other ? AllianceData::Compare(*one, *other) : 0;
}

}  // namespace

std::string AllianceRequest::Name() const {
  if (IsMerge()) {
    const Ref<AllianceData> alliance = AllianceState::GetAlliance(Id, true);
    return alliance ? alliance->AllianceName : "";
  }
  return NameOfPlayer(Id);
}

bool AllianceRequest::IsStillThere() const {
  const Ref<AllianceData> alliance = MyAlliance();
  // Equality covers all fields, so a request by the same player with another text or time counts
  // as a different one.
  return alliance && std::ranges::count(AllOf(*alliance), *this) > 0;
}

std::vector<AllianceRequest> AllianceRequest::AllOf(const AllianceData& alliance) {
  std::vector<AllianceRequest> all;
  for (const Server::AllianceMergeRequestDefinition& one : alliance.MergeInRequests) {
    all.push_back(
        {.Kind = Kinds::Merge, .Id = one.allianceId.value_or(""), .Time = one.timeOfRequest});
  }
  for (const std::string& id : alliance.MergeOutRequests) {
    // Only the id is known for these, so the time stays 0.
    all.push_back({.Kind = Kinds::OwnMerge, .Id = id});
  }
  for (const Ref<AllianceMemberRequest>& one : alliance.Requests) all.push_back(Of(*one));
  StableSort(all, [](const AllianceRequest& a, const AllianceRequest& b) {
    // A negative result puts the first one ahead: a merge against a join request gives -1, so
    // alliances come before players.
    if (a.IsMerge() != b.IsMerge()) return a.IsMerge() ? -1 : 1;
    // Players get 0 here and go straight on to the comparison of names, as do alliances that rank
    // equally.
    if (const int byRank = a.IsMerge() ? CompareAlliances(a.Id, b.Id) : 0) return byRank;
    return Collate(a.Name(), b.Name());
  });
  return all;
}
