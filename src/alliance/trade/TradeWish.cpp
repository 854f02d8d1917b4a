/*
 * Turns the requests of an alliance member into wishes for a list, and orders them. Of first finds
 * out whether the player can send this member anything at all, from the trades remaining and the
 * next donation time, then judges each resource by what is still missing.
 */
#include "alliance/trade/TradeWish.h"

#include <algorithm>
#include <tuple>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Collation.h"
#include "enums/GlobalSettings.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "views/players/NameOfPlayer.h"

namespace {

/// None for who can be sent something now.
DateTime NextDonationTo(const std::string& playerId) {
  const DateTime next =
      AllianceState::me ? AllianceState::me->PlayerNextDonateTimes[playerId] : DateTime();
  // A time that has passed becomes none, so that Compare treats members who needn't be waited for
  // alike.
  return next > ServerTime::CurrentTime() ? next : DateTime();
}

}  // namespace

int TradeWish::TradesRemaining() {
  if (!AllianceState::me) return 0;
  const int most = GameDefinitions::GlobalSettingAsInt(GlobalSettings::DailySendActions);
  const AllianceMember& me = *AllianceState::me;
  // Without such a time the count stands.
  const bool countsAnew =
      me.RefreshTime > TimeUtils::Epoch && me.RefreshTime <= ServerTime::CurrentTime();
  // With 10 a day and 7 sent, 3 remain; once RefreshTime has passed, it is 10 again. A count above
  // the limit gives 0, not less.
  return countsAnew ? most : std::max(most - me.DonateCount, 0);
}

std::vector<TradeWish> TradeWish::Of(const AllianceMember& member) {
  const DateTime next = NextDonationTo(member.PlayerId);
  const bool isReachable = next == DateTime() && TradesRemaining() > 0 &&
                           PlayerState::Instance->CanDonateTo(member.PlayerId);
  std::vector<TradeWish> wishes;
  for (const auto& [type, wanted] : member.RequestedResources) {
    const Ref<ResourceDefinition> resource = GameDefinitions::Resources[type];
    if (!resource || !resource->canDonate || wanted.Requested <= 0) continue;
    // What is queued counts for CanDonate: 900 received and 100 queued of 1000 leave nothing to
    // send.
    wishes.push_back(
        {.PlayerId = member.PlayerId,
         .Type = type,
         .Received = member.CalculateWeightedReceivedResourceAmount(type),
         .Requested = wanted.Requested,
         .MemberRank = member.MemberRank,
         .NextDonation = next,
         .CanDonate = isReachable && wanted.Received + wanted.Queued < wanted.Requested});
  }
  return wishes;
}

int TradeWish::Compare(const TradeWish& a, const TradeWish& b) {
  const auto place = [](const TradeWish& wish) {
    // The smaller comes first: 200 of 1000 is -800, and stands before 500 of 1000, which is -500.
    return std::tuple(wish.NextDonation.ticks, wish.Received - wish.Requested, wish.MemberRank);
  };
  if (place(a) != place(b)) return place(a) < place(b) ? -1 : 1;
  if (a.PlayerId == b.PlayerId) return ResourceDefinition::Compare(a.Type, b.Type);
  return Collate(NameOfPlayer(a.PlayerId), NameOfPlayer(b.PlayerId));
}
