/*
 * Copies a server record into a gift ready for display, with its contents sorted and its cards
 * built as monsters, and defines the order of the inbox. Refresh replaces every field but the id,
 * so an update leaves nothing behind from the earlier record.
 */
#include "model/gifts/Gift.h"

#include "engine/language/StableSort.h"
#include "enums/Monsters.h"
#include "model/cards/Monster.h"
#include "net/ServerTime.h"
#include "protocol/Rewards.h"

namespace {

constexpr float kSecondsPerDay = 86164;  // of the stars
constexpr float kDaysShown = 365;

// A time already past gives a negative number of days and so counts as near.
bool IsNear(std::int64_t time) {
  const std::int64_t seconds = (time - ServerTime::CurrentTimeMS()) / 1000;
  return float(seconds) / kSecondsPerDay < kDaysShown;
}

}  // namespace

Gift::Gift(const Server::Gift& record) : Id(record.id.value_or("")) { Refresh(record); }

void Gift::Refresh(const Server::Gift& record) {
  Description = record.description ? OptionallyLocalisedString(*record.description)
                                   : OptionallyLocalisedString();
  SentTime = record.sentTime;
  ExpiryTime = record.expiryTime;
  // Decided when the record arrives and not again as time passes; CompareTo relies on it.
  DisplayExpiry = ExpiryTime != 0 && IsNear(ExpiryTime);
  Contents.assign(record.contents.begin(), record.contents.end());
  StableSort(Contents, &ResourceAmount::Compare);
  Cards.clear();
  // The ids are those of kinds, whatever the schema calls them.
  for (MonsterTypes kind : record.cards) Cards.push_back(New<Monster>(Monsters(kind)));
  IsEventGift = record.event != 0;
  EventImage = IsEventGift ? ImageMap(record.eventImages) : ImageMap();
  EventMilestone = record.eventMilestone;
  EventRank = record.eventRank;
}

bool Gift::HasExpired() const {
  return ExpiryTime != 0 && ExpiryTime < ServerTime::CurrentTimeMS();
}

int Gift::CompareTo(const Gift* other) const {
  if (!other) return -1;
  // Gifts that show an expiry come before the rest, so both sides below are compared by the same
  // kind of time.
  if (DisplayExpiry != other->DisplayExpiry) return DisplayExpiry ? -1 : 1;
  const std::int64_t own = DisplayExpiry ? ExpiryTime : SentTime;
  const std::int64_t others = DisplayExpiry ? other->ExpiryTime : other->SentTime;
  // Gives -1, 0 or 1 without narrowing a 64-bit difference to int: 100 against 250 is 0 - 1 = -1.
  return (own > others) - (own < others);
}
