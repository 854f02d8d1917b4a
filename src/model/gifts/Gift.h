#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "engine/values/Ref.h"
#include "net/NetworkItem.h"
#include "texts/OptionallyLocalisedString.h"

class Monster;
namespace Server {
struct Gift;
}

/// Something that the server has put into the player's inbox: what he won in events and auctions,
/// and presents. Times are milliseconds since 1970.
class Gift : public NetworkItem {
 public:
  explicit Gift(const Server::Gift& record);

  const std::string Id;
  OptionallyLocalisedString Description;
  std::int64_t SentTime = 0;
  std::int64_t ExpiryTime = 0;  // 0 for a gift that stays
  bool DisplayExpiry = false;   // it is over, or will be within a year
  std::vector<ResourceAmount> Contents;
  std::vector<Ref<Monster>> Cards;
  // Of events: for a medal, or for a place on the leaderboard.
  bool IsEventGift = false;
  ImageMap EventImage;
  int EventMilestone = 0, EventRank = 0;

  bool IsEventMilestone() const { return IsEventGift && EventMilestone > 0; }
  bool IsEventRank() const { return IsEventGift && EventRank > 0; }
  bool HasExpired() const;

  void Refresh(const Server::Gift& record);
  /// What expires soonest comes first, then the oldest.
  int CompareTo(const Gift* other) const;
};
