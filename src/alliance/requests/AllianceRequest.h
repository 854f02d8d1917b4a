#pragma once

#include <string>
#include <vector>

#include "engine/values/Ref.h"

class AllianceData;

/// Somebody who may come into the player's alliance: a player who asks for it or was invited, or an
/// alliance that wants to merge. Also the player's own alliance, where it wants to merge into
/// another.
struct AllianceRequest {
  enum class Kinds { Merge, OwnMerge, Join, Invitation };

  Kinds Kind{};
  std::string Id;  // of the player, or of the other alliance
  std::string Text;
  std::string InvitedById;
  std::int64_t Time = 0;  // 0 where nobody knows

  bool IsMerge() const { return Kind == Kinds::Merge || Kind == Kinds::OwnMerge; }
  /// Of the player or alliance; empty until the server has told it.
  std::string Name() const;
  /// It has not been answered meanwhile, in whatever way.
  bool IsStillThere() const;

  /// Alliances by their rank first, then players by their names.
  static std::vector<AllianceRequest> AllOf(const AllianceData& alliance);
  bool operator==(const AllianceRequest&) const = default;
};
