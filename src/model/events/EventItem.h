#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"
#include "net/AckHandler.h"
#include "net/NetworkItem.h"
#include "protocol/Events.h"
#include "texts/OptionallyLocalisedString.h"

/// What an event gives for enough points, or for a place on its leaderboard.
struct EventReward {
  enum class MedalType { None, Bronze, Silver, Gold };

  explicit EventReward(const Server::EventLeaderboardReward& record);
  EventReward(const Server::EventProgressReward& record, int index);

  bool IsLeaderboardReward;
  int HighPosition = 0, LowPosition = 0;  // the places, from the best to the last
  int PointsThreshold = 0;
  int Index = 0;  // of the medal, from 0
  MedalType RewardMedalType = MedalType::None;
  std::vector<ResourceAmount> Rewards;
};

/// What gives so many points.
struct EventPoints {
  explicit EventPoints(const Server::EventPointsScoring& record);

  int Points;
  OptionallyLocalisedString Reason;
};

/// A contest in which players gather points for a while, as the server told of it last. Its rewards
/// and how it is scored are fetched when somebody wants to see them.
class EventItem : public NetworkItem {
 public:
  explicit EventItem(const Server::Event& record);

  const std::string EventId;
  Server::Event EventData;
  Server::EventParticipation EventParticipationData;  // the player's points
  LabelMap Labels;
  ImageMap Images;
  DateTime EndDate;  // by the server's clock

  bool HasDetails = false;  // what follows is known
  std::vector<Ref<EventPoints>> Points;
  std::vector<Ref<EventReward>> LeaderboardRewards;
  std::vector<Ref<EventReward>> ProgressRewards;  // gold first

  /// With the event's id.
  static Global<Event<const std::string&>> _onEventDetailsRefreshed;

  bool IsPromoted() const { return EventData.isPromoted; }
  bool IsRunning() const;

  /// Some have prizes for ranks only.
  bool HasMedals() const { return EventData.goldProgress > 0; }
  /// The best that so many points have won.
  EventReward::MedalType MedalFor(std::int64_t score) const;
  /// For that medal. None without one, and before the details are known.
  Ref<EventReward> GetHighestReward(std::int64_t score) const;
  /// None for a place without one.
  Ref<EventReward> GetLeaderboardRewardForRank(int rank) const;

  void Refresh(const Server::Event& record);
  void RefreshDetails(const Server::EventDetails& details);
  /// Unless they are known.
  void RequestDetails(const AckHandler& answered = {}) const;
};
