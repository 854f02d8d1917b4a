/*
 * Answers questions about a set of quests from the current player and the server's clock, and
 * keeps no state.
 */
#include "model/quests/QuestSetRules.h"

#include <cstdlib>

#include "definitions/QuestDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/QuestSets.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"

namespace {

constexpr int kLongestDelay = 3600;  // in seconds; nobody has to wait as long as that

TimeSpan DelayOf(const std::string& playerId) {
  // The remainder is taken before abs, so the delay is 0 to 3599 seconds: -7250 leaves -50, which
  // becomes 50.
  return TimeSpan::FromSeconds(std::abs(CRCUtils::GenerateInt(playerId) % kLongestDelay));
}

}  // namespace

bool QuestSetRules::IsTimed(QuestSets set) { return set != QuestSets::Tharnum; }

DateTime QuestSetRules::GetNextRefreshTime(const QuestSetDefinition& set) {
  const Ref<Player>& me = PlayerState::me;
  const TimeSpan period = TimeSpan::FromHours(set.durationHours);
  // With a period of zero the loop below would not end.
  if (!me || !IsTimed(set.questSet) || period <= TimeSpan()) return {};
  const DateTime now = ServerTime::CurrentTime() + me->TimezoneOffset;
  // With start hour 0, a period of 24 hours and a delay of 600 seconds, 10:00 local time gives
  // 00:10 tomorrow.
  DateTime next = now.Date() + TimeSpan::FromHours(set.startHour) + DelayOf(me->PlayerId);
  while (next < now) next = next + period;
  return next - me->TimezoneOffset;
}

bool QuestSetRules::AllowedToCollect(QuestSets set) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return false;
  if (set == QuestSets::Vip) return me->IsVip;
  return set != QuestSets::Alliance || !me->AllianceId.empty();
}
