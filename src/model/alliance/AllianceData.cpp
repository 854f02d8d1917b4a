/*
 * Keeps one alliance's record in step with the server: a full record replaces most fields at once,
 * while smaller updates add, change or remove single members and requests. Members are kept as
 * objects that survive a refresh, and the leader's id is derived from them, so it is looked up
 * again whenever the list changes. The record that AllianceState holds also writes alliance and
 * role into the known Player objects; copies do not. Power has its own timestamp, which limits how
 * often a breakdown is requested.
 */
#include "model/alliance/AllianceData.h"

#include <algorithm>
#include <limits>

#include "core/TimeUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/Subjugator.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Rankings.h"
#include "texts/StringTable.h"

namespace {

// Exactly this age still counts as fresh; a request goes out only beyond it.
constexpr std::int64_t kPowerIsFreshFor = 120'000;  // milliseconds

// Adds a length from the global settings to a start: 12:00 and a setting of 3600 give 13:00.
DateTime ProtectionEnd(DateTime start, GlobalSettings seconds) {
  return start + TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(seconds));
}

// Returns the first entry whose field equals the value, or an empty Ref. The field is a pointer to
// member, so one search serves player ids and roles alike.
template <class List, class Field, class Value>
typename List::value_type FindRef(const List& list, Field field, const Value& value) {
  for (const auto& one : list) {
    if ((*one).*field == value) return one;
  }
  return {};
}

}  // namespace

// The id is const and set only here; SetDefinition never touches it, so a record must belong to
// the same alliance.
AllianceData::AllianceData(const Server::Alliance& record)
    : AllianceId(record.allianceId.value_or("")) {
  SetDefinition(record);
}
AllianceData::AllianceData(std::string allianceId) : AllianceId(std::move(allianceId)) {}
AllianceData::~AllianceData() = default;

void AllianceData::SetDefinition(const Server::Alliance& record) {
  AllianceName = record.allianceName.value_or("");
  // SetMembers also replaces the join requests and the leader, so a record without members leaves
  // those as they were too. The fields below are overwritten even when the record has them empty.
  if (!record.members.empty()) SetMembers(record);
  BaseCaptureTimers = record.baseCaptureTimers;
  MergeInRequests = record.mergeInRequests;
  Transfers = record.transfers;
  MergeOutRequests = record.mergeOutRequests;
  labels_ = LabelMap(record.labels);
  stats_ = definitions::ByKind(record.stats, &Server::Stat::type, &Server::Stat::value);
  SetSubjugation(record);
  tagLine = record.tagLine;
  bio = record.bio;
  slug = record.allianceSlug;
  Language = record.language;
  TradeEfficiencyBonus = record.tradeEfficiencyBonus;
  AlchemyEfficiencyBonus = record.alchemyEfficiencyBonus;
  HarvestEfficiencyBonuses = definitions::ByKind(record.harvestEfficiencyBonuses,
                                                 &Server::HarvestEfficiencyBonus::resourceType,
                                                 &Server::HarvestEfficiencyBonus::amount);
  Wisdom = record.wisdom;
  AlliancePoints = record.alliancePoints;
  RecruitStatus = record.recruitStatus;
  JoinPrerequisites = record.joinPrerequisites;
}

/// Who stays keeps his object, with what is known of his trades.
void AllianceData::SetMembers(const Server::Alliance& record) {
  // The new list is built apart because GetMember still has to search the old one for objects to
  // keep. Members that the record no longer names are dropped with the old list.
  Members members;
  for (const Server::AllianceMember& one : record.members) {
    const Ref<AllianceMember> known = GetMember(one.playerId.value_or(""));
    if (known) known->UpdateMember(one);
    members.push_back(known ? known : New<AllianceMember>(one, *this));
    ClaimMember(*members.back());
  }
  members_ = std::move(members);
  Requests.clear();
  for (const Server::AllianceMemberRequestDefinition& request : record.requests) {
    Requests.push_back(New<AllianceMemberRequest>(request, *this));
  }
  // Has to follow the move above, since it searches members_.
  FindLeader();
}

void AllianceData::SetSubjugation(const Server::Alliance& record) {
  // A missing subjugator and one with an empty id both mean that the alliance is free.
  const bool isFree = !record.subjugator || record.subjugator->subjugatorId.value_or("").empty();
  Subjugator = isFree ? nullptr : New<::Subjugator>(*record.subjugator);
  Vassals.clear();
  for (const Server::Vassal& vassal : record.vassals) Vassals.push_back(New<Vassal>(vassal));

  // One start time yields all three dates, each with a length from its own setting.
  const DateTime start = TimeUtils::FromUnixTime(record.subjugationSelfProtectionStartTime);
  using enum GlobalSettings;
  SubjugationSelfProtectionEndTime = ProtectionEnd(start, SubjugationSelfProtectionTimeSeconds);
  SubjugationAlliesProtectionEndTime = ProtectionEnd(start, SubjugationProtectionTimeSeconds);
  SacrificeCaptureStartTime = ProtectionEnd(start, SacrificeCaptureDurationSeconds);
}

// Takes the first member with the leader role. Call it after every change to members_ or to a
// role, or LeaderPlayerId goes stale.
void AllianceData::FindLeader() {
  const Ref<AllianceMember> leader = GetMemberByRole(AllianceMemberLevels::Leader);
  LeaderPlayerId = leader ? leader->PlayerId : "";
}

bool AllianceData::IsCached() const {
  // Compares the object itself, not the id: operator== would also hold for a copy of the same
  // alliance.
  return AllianceState::GetAlliance(AllianceId, false) == this;
}

void AllianceData::ClaimMember(const AllianceMember& member) const {
  const Ref<Player> player = PlayerState::GetPlayer(member.PlayerId, false);
  // A copy may be out of date, so only the record in the state may overwrite what a player is said
  // to belong to.
  if (!player || !IsCached()) return;
  player->AllianceId = AllianceId;
  player->AllianceMemberLevel = member.MemberLevel;
}

Ref<AllianceMember> AllianceData::GetMember(std::string_view playerId) const {
  return FindRef(members_, &AllianceMember::PlayerId, playerId);
}

Ref<AllianceMember> AllianceData::GetMemberByRole(AllianceMemberLevels role) const {
  return FindRef(members_, &AllianceMember::MemberLevel, role);
}

Ref<AllianceMemberRequest> AllianceData::GetRequest(std::string_view playerId) const {
  return FindRef(Requests, &AllianceMemberRequest::PlayerId, playerId);
}

bool AllianceData::HasMergeInRequest(std::string_view allianceId) const {
  return std::ranges::any_of(MergeInRequests,
                             [&](const auto& one) { return one.allianceId == allianceId; });
}

bool AllianceData::HasMergeOutRequest(std::string_view allianceId) const {
  return std::ranges::count(MergeOutRequests, allianceId) > 0;
}

std::string AllianceData::GetLabel(LabelTypes label) const {
  // The name comes from its own field, whatever the labels hold.
  if (label == LabelTypes::Name) return AllianceName;
  return labels_.empty() ? "" : definitions::GetString(labels_, label);
}

std::string AllianceData::RecruitStatusString() const {
  const Ref<AllianceRecruitStatusDefinition> definition =
      GameDefinitions::AllianceRecruitStatuses[RecruitStatus];
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
}

std::vector<Server::AllianceRoleTransferDefinition> AllianceData::GetRoleTransfers(
    AllianceMemberLevels role) const {
  // Filters a copy, so Transfers stays whole. Transfers that are over are included, unlike in
  // GetRoleTransfer.
  std::vector<Server::AllianceRoleTransferDefinition> transfers = Transfers;
  std::erase_if(transfers, [&](const auto& one) { return one.targetRole != role; });
  return transfers;
}

const Server::AllianceRoleTransferDefinition* AllianceData::GetRoleTransfer(
    std::string_view playerId) const {
  for (const Server::AllianceRoleTransferDefinition& transfer : Transfers) {
    const bool isOver = ServerTime::HasUnixTimeBeenPassed(transfer.endTime);
    // Points into Transfers, so it must not be kept past the next SetDefinition. An expired entry
    // is passed over, and a later one for the same player can still be found.
    if (transfer.playerId == playerId && !isOver) return &transfer;
  }
  return nullptr;
}

DictionaryWithDefault<AllianceMemberLevels, int> AllianceData::GetMemberCounts() const {
  DictionaryWithDefault<AllianceMemberLevels, int> counts;
  for (const Ref<AllianceMember>& member : members_) {
    // A role seen for the first time starts from the default 0. Two members of one role and one of
    // another give 2 and 1.
    counts.Set(member->MemberLevel, counts[member->MemberLevel] + 1);
  }
  return counts;
}

DictionaryWithDefault<AllianceMemberLevels, std::string> AllianceData::GetMemberNames() const {
  DictionaryWithDefault<AllianceMemberLevels, std::string> names;
  // Goes through the defined roles rather than the members, so that vacant roles get an entry as
  // well. A role that is held, but whose player is not available, gets an empty name.
  for (const auto& [role, definition] : GameDefinitions::AllianceMemberLevels) {
    const Ref<AllianceMember> member = GetMemberByRole(role);
    const Ref<Player> player = member ? PlayerState::GetPlayer(member->PlayerId, true) : nullptr;
    names.Set(role, !member  ? StringTable::GetString(Strings::RANKED_ROLE_UNASSIGNED)
                    : player ? player->Name()
                             : "");
  }
  return names;
}

void AllianceData::UpdateMember(const Server::AllianceMember& record) {
  const std::string playerId = record.playerId.value_or("");
  if (const Ref<AllianceMember> member = GetMember(playerId)) {
    member->UpdateMember(record);
  } else {
    members_.push_back(New<AllianceMember>(record, *this));
    // A newcomer changes the alliance's power, so the time is set back and the next
    // GetPowerBreakdown asks at once. An update to a known member leaves it.
    lastUpdatedPowerTime_ = 0;
  }
  FindLeader();
  // Finds a member in either case, because the branch above has just added whoever was not there.
  ClaimMember(*GetMember(playerId));
}

void AllianceData::RemoveMember(const std::string& playerId) {
  const auto isMeant = [&](const auto& member) { return member->PlayerId == playerId; };
  // Only a member who was really in the list makes the known power outdated.
  if (std::erase_if(members_, isMeant) > 0) lastUpdatedPowerTime_ = 0;
  FindLeader();
  const Ref<Player> player = PlayerState::GetPlayer(playerId, false);
  // The player may have been claimed by another alliance by now; that newer entry must not be
  // wiped.
  if (!player || player->AllianceId != AllianceId) return;
  player->AllianceId.clear();
  player->AllianceMemberLevel = {};
}

void AllianceData::ResetMemberList() {
  members_.clear();
  // With the list empty this clears LeaderPlayerId. Join requests stay.
  FindLeader();
}

void AllianceData::AddRequest(const Server::AllianceMemberRequestDefinition& request) {
  // One request for each player: a second one is ignored and the first keeps its text and time.
  if (HasJoinRequest(request.playerId.value_or(""))) return;
  Requests.push_back(New<AllianceMemberRequest>(request, *this));
}

void AllianceData::RemoveRequest(std::string_view playerId) {
  std::erase_if(Requests, [&](const auto& request) { return request->PlayerId == playerId; });
}

void AllianceData::AddMergeInRequest(const Server::AllianceMergeRequestDefinition& request) {
  MergeInRequests.push_back(request);
}

void AllianceData::AddMergeOutRequest(const std::string& allianceId) {
  MergeOutRequests.push_back(allianceId);
}

void AllianceData::RemoveMergeRequest(std::string_view allianceId) {
  // Clears both directions, so the caller need not know which side asked for the merger.
  std::erase_if(MergeInRequests, [&](const auto& one) { return one.allianceId == allianceId; });
  std::erase(MergeOutRequests, allianceId);
}

bool AllianceData::CanReleaseVassal(const Vassal& vassal) const {
  const Ref<AllianceMember>& me = AllianceState::me;
  // Needs both the local member's permission and a vassal that is in this alliance's own list.
  return me && me->MemberPermissions[AlliancePermissions::ReleaseVassals] &&
         std::ranges::any_of(Vassals, [&](const auto& one) { return one->IsSameThing(vassal); });
}

bool AllianceData::UpdatePower(float power) {
  // Set even when the value is the same, because an unchanged answer is fresh too. A power that
  // was not known before counts as a change.
  lastUpdatedPowerTime_ = ServerTime::CurrentTimeMS();
  const float* known = stats_.Find(Stats::Power);
  if (known && *known == power) return false;
  stats_.Set(Stats::Power, power);
  return true;
}

void AllianceData::GetPowerBreakdown() {
  const std::int64_t now = ServerTime::CurrentTimeMS();
  if (now - lastUpdatedPowerTime_ <= kPowerIsFreshFor) return;
  // Set when asking, not only when answered, so that repeated calls do not send again while the
  // answer is on its way. After a request at 1,000,000 ms, a call at 1,120,000 is still silent and
  // one at 1,120,001 sends.
  lastUpdatedPowerTime_ = now;
  GameServer4X::Send(Server::RequestAlliancePowerBreakdown{.allianceId = AllianceId});
}

AllianceMemberLevels AllianceData::GetAllianceMemberLevel(const Ref<AllianceData>& alliance,
                                                          std::string_view playerId) {
  if (!alliance) return AllianceMemberLevels::Viewer;
  // Membership goes before a request, so a request left over for somebody who has joined does not
  // lower his role.
  if (const Ref<AllianceMember> member = alliance->GetMember(playerId)) return member->MemberLevel;
  return alliance->HasJoinRequest(playerId) ? AllianceMemberLevels::Request
                                            : AllianceMemberLevels::Viewer;
}

bool AllianceData::IsAllianceMember(std::string_view allianceId, std::string_view playerId) {
  return IsAllianceMember(AllianceState::GetAlliance(allianceId, false), playerId);
}

bool AllianceData::IsAllianceMember(const Ref<AllianceData>& alliance, std::string_view playerId) {
  const AllianceMemberLevels level = GetAllianceMemberLevel(alliance, playerId);
  // These two levels stand for people outside the alliance; every other level counts as
  // membership.
  return level != AllianceMemberLevels::Viewer && level != AllianceMemberLevels::Request;
}

/// Who has no rank yet comes last.
int AllianceData::Compare(const AllianceData& a, const AllianceData& b) {
  const auto rankOf = [](const AllianceData& one) {
    const float rank = one.GetStat(Stats::Rank);
    // A rank of 0 or less becomes the largest float and so sorts behind every real rank.
    return rank > 0 ? rank : std::numeric_limits<float>::max();
  };
  const float rank = rankOf(a), other = rankOf(b);
  // Gives -1, 0 or 1: ranks 3 and 7 give -1, 3 and none give -1, and two without a rank give 0.
  return int(rank > other) - int(rank < other);
}
