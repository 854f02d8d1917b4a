#pragma once

#include <cstdint>
#include <optional>

#include "engine/values/Ref.h"

class EventItem;

/// The tabs of s_dialog_event_details.
enum class EventDetailTab { Rules, Rewards };

/// For s_dialog_event_details.
struct EventDetailsDialogParameters {
  Ref<EventItem> Event;
  EventDetailTab StartingTab = EventDetailTab::Rules;
  bool operator==(const EventDetailsDialogParameters&) const = default;
};

/// For s_dialog_event_interstitial: what the player has reached, or how an event ended.
struct EventProgressDialogParameters {
  Ref<EventItem> Event;
  int LeaderboardRank = 0;            // below 1: none
  std::optional<std::int64_t> Score;  ///< that won the medal, else the present one
  bool operator==(const EventProgressDialogParameters&) const = default;
};
