/*
 * Turns an event's rewards and its ways to earn points into the values that their rows show. A
 * reward's medal type decides both its title and its picture; one without a bronze, silver or gold
 * medal is named by its places on the leaderboard.
 */
#include "events/timed/EventRewardView.h"

#include <array>

#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "enums/ImageTypes.h"
#include "enums/Strings.h"
#include "texts/StringTable.h"
#include "ui/lists/DynamicListView.h"

MEMBERS(EventRewardView, Title, Rewards, IsLeaderboardReward, PointsThreshold)
MEMBERS(EventPointsView, Reason, Points)
LIST(EventRewardListView, EventRewardView)
LIST(EventPointsListView, EventPointsView)

std::string TitleOf(const EventReward& reward) {
  const auto text = [](Strings id) { return StringTable::GetString(id); };
  switch (reward.RewardMedalType) {
    using enum EventReward::MedalType;
    case Bronze:
      return text(Strings::EVENT_REWARD_BRONZE);
    case Silver:
      return text(Strings::EVENT_REWARD_SILVER);
    case Gold:
      return text(Strings::EVENT_REWARD_GOLD);
    default:
      break;
  }
  // The high position is the better place, and so the smaller number. Positions 2 and 5 fill the
  // range text with 2, then 5; positions 3 and 3 fill the single text with 3.
  const int first = reward.HighPosition, last = reward.LowPosition;
  if (first == last) return Format(text(Strings::EVENT_LEADERBOARD_RANK_SINGLE), last);
  return Format(text(Strings::EVENT_LEADERBOARD_RANK_RANGE), first, last);
}

namespace {

std::int32_t PictureOf(const EventReward& reward) {
  // The medal type is the index, so the order here must match the values of
  // EventReward::MedalType, from 0 to 3. A new type needs a picture here, or the lookup runs past
  // the end.
  static constexpr std::array kPictures{"icons/rank", "events/medal-bronze", "events/medal-silver",
                                        "events/medal-gold"};
  return CRCUtils::GenerateInt(kPictures[std::size_t(reward.RewardMedalType)]);
}

}  // namespace

void EventRewardView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  Title = TitleOf(*Item());
  Images[ImageTypes::Icon].SetCRC(PictureOf(*Item()));
  Rewards = Item()->Rewards;
  IsLeaderboardReward = Item()->IsLeaderboardReward;
  PointsThreshold = Item()->PointsThreshold;
}

void EventPointsView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  Reason = Item()->Reason.ToString();
  Points = Item()->Points;
}
