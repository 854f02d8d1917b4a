// How the player is protected, and how he stands to others.
#include <algorithm>
#include <span>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/Subjugator.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

namespace {

using DisplayTypes = Player::EntrenchmentDisplayTypes;

/// The first that the player has is the one shown.
std::span<const EntrenchmentTypes> ShownAs(DisplayTypes type) {
  // The order matters twice: GetEntrenchment takes the first kind that fits, and Instant and Daily
  // below are cut from the two ends. The arrays are static because the returned spans point into
  // them.
  static constexpr EntrenchmentTypes any[] = {EntrenchmentTypes::Emergency,
                                              EntrenchmentTypes::Daily};
  static constexpr EntrenchmentTypes shield[] = {EntrenchmentTypes::Holiday};
  const std::span<const EntrenchmentTypes> all = any;
  switch (type) {
    case DisplayTypes::AnyEntrenchment:
      return all;
    case DisplayTypes::Instant:
      return all.first(1);
    case DisplayTypes::Daily:
      return all.last(1);
    case DisplayTypes::Shield:
      return shield;
  }
  return {};
}

// Gives the first match as a pointer into the list, good only until that list is changed or
// refilled.
template <class Record, class Field, class Value>
const Record* FindIn(const std::vector<Record>& list, Field field, const Value& value) {
  for (const Record& record : list) {
    if (record.*field == value) return &record;
  }
  return nullptr;
}

}  // namespace

const std::vector<Server::Entrenchment>* Player::GetEntrenchmentsVisibleToLocalPlayer() const {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return nullptr;
  // Compares ids, so this holds for any object that stands for the local player.
  if (me->PlayerId == PlayerId) return &entrenchments_;
  // Two players without an alliance have equal, empty ids; asking for the alliance itself keeps
  // them from counting as allies.
  if (AllianceId != me->AllianceId || !Alliance()) return nullptr;
  // For an ally the list comes from the record that PlayerState keeps, which need not be this
  // object.
  const Ref<Player> known = PlayerState::GetPlayer(PlayerId, false);
  return known ? &known->entrenchments_ : nullptr;
}

const Server::Entrenchment* Player::GetEntrenchment(DisplayTypes type,
                                                    bool startTimeRequired) const {
  const std::vector<Server::Entrenchment>* visible = GetEntrenchmentsVisibleToLocalPlayer();
  if (!visible) return nullptr;
  for (EntrenchmentTypes kind : ShownAs(type)) {
    const auto* found = FindIn(*visible, &Server::Entrenchment::type, kind);
    // An unfit kind doesn't end the search. For AnyEntrenchment with a start required, an
    // Emergency one with start 0 is passed over and a Daily one with a start is returned.
    if (found && (!startTimeRequired || found->startTime != 0)) return found;
  }
  return nullptr;
}

const Server::EntrenchmentPhase* Player::GetEntrenchmentPhase(DisplayTypes type,
                                                              EntrenchmentPhaseTypes phase) const {
  const Server::Entrenchment* found = GetEntrenchment(type);
  // There is one phase at most in an entrenchment, the current one; asking for another type gives
  // null.
  return found && found->phase && found->phase->type == phase ? &*found->phase : nullptr;
}

bool Player::IsEntrenchmentPhaseActive(DisplayTypes type, EntrenchmentPhaseTypes phase) const {
  // No clock is consulted: the phase counts for as long as the record holds it.
  return GetEntrenchmentPhase(type, phase);
}

bool Player::IsEntrenched() const {
  // Covers the Emergency and Daily kinds only. The Holiday kind is a shield and is asked for
  // through IsShielded.
  return IsEntrenchmentPhaseActive(DisplayTypes::AnyEntrenchment, EntrenchmentPhaseTypes::Active);
}

bool Player::IsShielded() const {
  return IsEntrenchmentPhaseActive(DisplayTypes::Shield, EntrenchmentPhaseTypes::Active);
}

EntrenchmentPhaseTypes Player::GetCurrentEntrenchmentPhaseType(DisplayTypes type) const {
  const Server::Entrenchment* found = GetEntrenchment(type);
  // None stands both for no visible entrenchment and for one without a phase.
  return found && found->phase ? found->phase->type : EntrenchmentPhaseTypes::None;
}

DateTime Player::GetEntrenchmentPhaseEndTime(DisplayTypes type,
                                             EntrenchmentPhaseTypes phase) const {
  const Server::EntrenchmentPhase* found = GetEntrenchmentPhase(type, phase);
  // Without the phase, 0 gives the start of 1970, which any comparison with the present takes as
  // long over.
  return TimeUtils::FromUnixTime(found ? found->endTime : 0);
}

DateTime Player::GetCurrentEntrenchmentPhaseEndTime(DisplayTypes type) const {
  return GetEntrenchmentPhaseEndTime(type, GetCurrentEntrenchmentPhaseType(type));
}

DateTime Player::GetEntrenchmentLocalTime(DisplayTypes type, bool start) const {
  // Requires a start time, so an entrenchment that isn't planned gives Epoch for its end as well.
  const Server::Entrenchment* found = GetEntrenchment(type, true);
  if (!found) return TimeUtils::Epoch;
  // Converted to the device's time zone, unlike the phase end times above; don't compare the two
  // kinds directly.
  return TimeUtils::FromUnixTime(start ? found->startTime : found->endTime).ToLocalTime();
}

bool Player::IsEntrenchmentScheduled(DisplayTypes type) const {
  return GetEntrenchment(type, true);
}

bool Player::IsEntrenchmentRenewing(DisplayTypes type) const {
  const Server::Entrenchment* found = GetEntrenchment(type);
  return found && found->renew;
}

TimeSpan Player::GetEntrenchmentResourceDuration(DisplayTypes type) const {
  const Server::Entrenchment* found = GetEntrenchment(type);
  // The duration is told in milliseconds: 5400000 is an hour and a half.
  return TimeSpan::FromMilliseconds(found ? double(found->resourceDuration) : 0);
}

std::int32_t Player::GetEntrenchmentResourceSpriteCRC(DisplayTypes type) const {
  const Server::Entrenchment* found = GetEntrenchment(type);
  if (!found) return 0;
  const Ref<ResourceDefinition> item = GameDefinitions::Resources[found->resourceType];
  return item ? item->Images[ImageTypes::Icon] : 0;
}

bool Player::IsVassal(const Vassal& vassal) const {
  // Compares by content through IsSameThing, since SetSubjugation makes new Vassal objects with
  // every record.
  return std::ranges::any_of(Vassals, [&](const auto& one) { return one->IsSameThing(vassal); });
}

bool Player::IsAllianceLord() const {
  const Ref<AllianceData> alliance = Alliance();
  return alliance && alliance->LeaderPlayerId == PlayerId;
}

const Server::BaseCaptureTask* Player::GetBaseCaptureTask(std::string_view baseId) const {
  const auto* own = FindIn(BaseCaptureTimers, &Server::BaseCaptureTask::baseId, baseId);
  const Ref<AllianceData> alliance = Alliance();
  if (!alliance) return own;
  const auto* shared =
      FindIn(alliance->BaseCaptureTimers, &Server::BaseCaptureTask::baseId, baseId);
  // With just one of the two found, that one is the answer; with neither, null.
  if (!own || !shared) return own ? own : shared;
  // The capture that ends sooner wins, and a tie goes to the player's own. The pointer leads into
  // his list or the alliance's, so don't keep it past the next update of either.
  return shared->endTime < own->endTime ? shared : own;
}

DateTime Player::AllianceCooldownEndTime() const {
  return LastAllianceJoinTime + TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(
                                    GlobalSettings::AllianceJoinCooldownDurationSeconds));
}

bool Player::IsOnAllianceJoinCooldown() const {
  // Measured by the server's time, as the cooldown is counted from a moment that the server told.
  return !ServerTime::HasUnixTimeBeenPassed(TimeUtils::ToUnixTime(AllianceCooldownEndTime()));
}
