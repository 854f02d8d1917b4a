#pragma once

#include <string>
#include <vector>

#include "engine/language/DateTime.h"

class AllianceMember;
enum class Resources : std::int32_t;

/// What a member of the player's alliance wants of one resource, and whether the player can send
/// him some.
struct TradeWish {
  std::string PlayerId;
  Resources Type{};
  int Received = 0, Requested = 0;
  int MemberRank = 0;
  DateTime NextDonation;  // until then the player can't send him anything; none: the past
  bool CanDonate = false;
  bool operator==(const TradeWish&) const = default;
  bool IsSameThing(const TradeWish& other) const {
    return PlayerId == other.PlayerId && Type == other.Type;
  }

  static std::vector<TradeWish> Of(const AllianceMember& member);
  /// How often the player can send something today.
  static int TradesRemaining();

  /// Who can be sent something comes first, then who lacks the most.
  static int Compare(const TradeWish& a, const TradeWish& b);
};
