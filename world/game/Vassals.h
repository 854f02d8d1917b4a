#pragma once

#include "world/game/Interstitials.h"
#include "world/game/Players.h"

/// Whom the player has subjugated. Their land stays theirs.
class Vassals {
 public:
  explicit Vassals(LocalWorld& world);

  /// Whose city the player has taken; nobody else rules there any more. False where he was his
  /// vassal before.
  bool Take(const std::string& playerId);
  /// He goes free at once, and so does his hero. Fails for anybody else.
  void Release(const std::string& playerId);

 private:
  bool Has(const std::string& playerId) const;

  PacketServer& game_;
  Players& players_;
  Interstitials& news_;
};
