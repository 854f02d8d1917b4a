#pragma once

#include <optional>

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "net/NetworkItem.h"

namespace Server {
struct CraftingState;
}

/// What the player's forge works on, or worked on last.
class CraftingState : public NetworkItem {
 public:
  /// Nothing yet.
  CraftingState();
  explicit CraftingState(const Server::CraftingState& record) { Update(record); }

  std::optional<ResourceAmount> CurrentJob;  // the recipe and its level
  DateTime StartDate, EndDate;
  TimeSpan Duration;

  /// A record without a job leaves the last one.
  void Update(const Server::CraftingState& record);
  bool IsRunning() const;
};
