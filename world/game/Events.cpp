// Events: what the player does while one runs gives points, and enough of them a medal. Its rewards
// come as gifts.
#include <algorithm>

#include "engine/language/CRCUtils.h"
#include "enums/EventStates.h"
#include "enums/InterstitialTypes.h"
#include "enums/Stats.h"
#include "protocol/Events.h"
#include "world/game/Gifts.h"
#include "world/game/Interstitials.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"

namespace {

using enum EventStates;
using Client = PacketServer::Client;
using Server::Event;

constexpr std::int64_t kHour = 3'600'000;
// Finish multiplies the score by this and compares it with the strength of the other players: 50
// points count like a power of 1000.
constexpr std::int64_t kPowerForAPoint = 20;  // what others have done, nobody counts

/// What gives the points: its text is named after the deed, "POINTS_AUCTIONSWON".
Stats DeedOf(const Server::EventPointsScoring& scoring) {
  // Only the length of the prefix matters: seven characters are cut off and the rest is hashed, so
  // "POINTS_AUCTIONSWON" becomes the number of "AUCTIONSWON". A reason without text, or with fewer
  // than seven characters, throws.
  static const std::string prefix = "POINTS_";
  return Stats(CRCUtils::GenerateInt(scoring.reason->content.value().substr(prefix.size())));
}

// A contest goes from Preparing through Running and Finished to Closed, by one step at most in
// each Update, which Progress calls as a watcher.
class Events {
 public:
  // The watcher keeps a bare `this`, so the object has to stay where it is for as long as Progress
  // calls it. The handlers registered below share its ownership.
  explicit Events(LocalWorld& world) : world_(world), progress_(world.Shared<Progress>()) {
    for (Event& event : world.Read<Server::UpdateEvents>("events").events) {
      Contest contest{
          .event = event,
          .details = world.Read<Server::EventDetails>("event_details/" + *event.eventId),
          .end = LocalWorld::Now() + event.timeRemaining};
      // The first three rewards stand for bronze, silver and gold in this order; with fewer, `at`
      // throws.
      const auto& medals = contest.details.progressRewards;
      contest.event.bronzeProgress = medals.at(0).threshold;
      contest.event.silverProgress = medals.at(1).threshold;
      contest.event.goldProgress = medals.at(2).threshold;
      // Set for each contest, since Score and Finish use it without asking whether it is there.
      contest.event.participation = Server::EventParticipation{.eventId = *event.eventId};
      all_.push_back(std::move(contest));
    }
    progress_.watchers.push_back([this] { Update(); });
  }

  void TellAll(Client& client) const {
    Server::UpdateEvents update;
    for (const Contest& contest : all_) update.events.push_back(Record(contest));
    client.Push(update);
  }
  void TellDetails(Client& client, const Server::RequestEventDetails& request) const {
    const auto asked = std::ranges::find(
        all_, request.eventId, [](const Contest& contest) { return contest.event.eventId; });
    // Also for an event that has closed, as Update drops it from the list.
    if (asked == all_.end()) throw std::runtime_error("no such event");
    client.Push(asked->details);
  }

 private:
  struct Contest {
    Event event;
    Server::EventDetails details;
    std::int64_t end;
    std::int64_t before = 0;  // points for what was done before it began
  };

  static Event Record(const Contest& contest) {
    Event record = contest.event;
    // Counted anew from the fixed end, because a stored remainder is out of date a moment later.
    // It is 0 once the event is over.
    record.timeRemaining = std::max<std::int64_t>(contest.end - LocalWorld::Now(), 0);
    return record;
  }
  void Enter(Contest& contest, EventStates state) {
    contest.event.eventState = state;
    world_.game.Tell(Server::UpdateEvents{.events = {Record(contest)}});
  }
  void Begin(Contest& contest) {
    // Deeds done so far are taken off the score: with 40 points now and 55 later it is 15.
    contest.before = Points(contest);
    Enter(contest, Running);
    world_.Shared<Interstitials>().Add(
        {.type = InterstitialTypes::NewEvent,
         .newEventStartedData = Server::NewEventStartedInterstitialData{Record(contest)}});
  }

  /// Those that are prepared begin in their last two hours.
  void Update() {
    const std::int64_t now = LocalWorld::Now();
    for (Contest& contest : all_) {
      const EventStates state = contest.event.eventState;
      if (state == Preparing && contest.end - now < 2 * kHour) {
        Begin(contest);
      } else if (state == Running) {
        // Comes before the end is looked at, so that deeds since the last update still count for
        // the rank.
        Score(contest);
        if (now >= contest.end) Finish(contest);
      } else if (state == Finished && now - contest.end > kHour) {
        Enter(contest, Closed);
      }
    }
    std::erase_if(all_, [](const Contest& one) { return one.event.eventState == Closed; });
  }

  std::int64_t Points(const Contest& contest) const {
    std::int64_t points = 0;
    for (const Server::EventPointsScoring& scoring : contest.details.pointsScoring) {
      points += std::int64_t(progress_.TimesDone(DeedOf(scoring))) * scoring.points;
    }
    return points;
  }

  void Score(Contest& contest) {
    Server::EventParticipation& own = *contest.event.participation;
    const std::int64_t before = own.score, score = Points(contest) - contest.before;
    if (score == before) return;
    own.score = score;
    // In an alliance each point counts three times for the group: 15 become 45.
    own.scoreGroup = world_.Shared<Players>().Me().allianceId.empty() ? score : score * 3;
    world_.game.Tell(Server::UpdateEventParticipation{.participations = {own}});
    const auto& medals = contest.details.progressRewards;
    for (std::size_t i = 0; i < medals.size(); ++i) {
      // A medal is won when the score steps over its threshold: going from 90 to 210 wins those at
      // 100 and 200, and going on to 250 wins neither again. Reaching a threshold exactly is
      // enough.
      if (medals[i].threshold <= before || medals[i].threshold > score) continue;
      Reward(contest, medals[i].rewards, {.eventMilestone = int(i) + 1});
      const Server::UpdateEventMilestone news{
          .participation = own, .progressReward = true, .rewardThreshold = medals[i].threshold};
      world_.game.Tell(news);
      TellPlayer(InterstitialTypes::EventMilestone, news);
    }
  }
  void TellPlayer(InterstitialTypes type, const Server::UpdateEventMilestone& news) {
    world_.Shared<Interstitials>().Add(
        {.type = type, .eventMilestoneData = Server::EventMilestoneInterstitialData{news}});
  }

  void Finish(Contest& contest) {
    // Comes first, so that a contest without points finishes too; it just brings no rank and no
    // gift.
    Enter(contest, Finished);
    const std::int64_t score = contest.event.participation->score;
    if (score == 0) return;
    const int rank = 1 + world_.Shared<Players>().CountStronger(score * kPowerForAPoint);
    TellPlayer(InterstitialTypes::EventEnd,
               {.participation = contest.event.participation, .rank = rank});
    for (const Server::EventLeaderboardReward& reward : contest.details.leaderboardRewards) {
      // The high position is the smaller number, and both ends belong to the range: rank 3 gets
      // what is set for 2 to 5.
      if (rank >= reward.highPosition && rank <= reward.lowPosition) {
        Reward(contest, reward.rewards, {.eventRank = rank});
      }
    }
  }

  // The caller has set the milestone or the rank; the rest is the same for both. Gifts adds the id
  // and the time and tells the client.
  void Reward(const Contest& contest, const std::vector<Server::ResourceAmount>& rewards,
              Server::Gift gift) {
    gift.description =
        Server::OptionallyLocalisedString{.content = "GIFT_EVENT", .inStringTable = true};
    gift.contents = rewards;
    gift.event = 1;
    gift.eventImages = contest.event.image;
    world_.Shared<Gifts>().Add(std::move(gift));
  }

  LocalWorld& world_;
  Progress& progress_;
  std::vector<Contest> all_;
};

const LocalWorld::Answers events([](LocalWorld& world) {
  const auto events = std::make_shared<Events>(world);
  world.initialState.push_back(std::bind_front(&Events::TellAll, events));
  world.game.On<Server::RequestEventDetails>(std::bind_front(&Events::TellDetails, events));
});

}  // namespace
