// Members of the player's alliance want resources and send them to each other.
#include "protocol/AllianceTrade.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "enums/GlobalSettings.h"
#include "enums/Stats.h"
#include "protocol/Alliance.h"
#include "world/game/GameSettings.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::PlayerTrade;
using Server::ResourceRequest;

// In milliseconds, like LocalWorld::Now(): 24 hours, and the minute before the same member can be
// sent something again.
constexpr std::int64_t kDay = 86'400'000, kPause = 60'000;

// Keeps one record for each player, made when he is first looked up: what he wants, what is queued
// for him and how often he has sent. Sent resources wait in the queue of the receiver until
// Collect moves them into the stock.
class Trade {
 public:
  explicit Trade(LocalWorld& world)
      : game_(world.game),
        players_(world.Shared<Players>()),
        stock_(world.Shared<Stock>()),
        progress_(world.Shared<Progress>()),
        settings_(world.Shared<GameSettings>()),
        alliances_(world.Read<Server::MultipleAllianceResult>("alliances").alliances) {
    const auto trades = world.Read<Server::UpdateAllianceTrade>("trade").trades;
    all_.assign(trades.begin(), trades.end());
  }

  void TellAll(Client& client, const Server::RequestAllianceTrade&) {
    if (players_.Me().allianceId.empty()) throw std::runtime_error("not a member");
    Server::UpdateAllianceTrade update;
    // Of makes an empty record for a member who has none, so the answer covers all members.
    for (const std::string& id : players_.MembersOf(players_.Me().allianceId)) {
      update.trades.push_back(Of(id));
    }
    client.Push(update);
  }

  /// Somebody sends a part of it soon.
  void Want(Client& client, const Server::ChangeResourceRequests& request) {
    PlayerTrade& own = Own();
    std::int64_t all = 0;
    for (const ResourceRequest& wanted : request.requestedResources) {
      // Overwrites the wish for this resource. Resources that the request does not name keep their
      // former wish and do not count in the sum.
      ResourceRequest& known = Find(own, wanted.type);
      known.weight = wanted.weight;
      known.requested = wanted.requested;
      all += wanted.requested;
    }
    if (all > Setting(GlobalSettings::MaxRequest)) throw std::runtime_error("too much");
    client.Push(Server::UpdateAllianceTrade{.trades = {own}});
    // The player himself is among the members, so 1 means that he is alone.
    if (players_.MembersOf(players_.Me().allianceId).size() < 2) return;  // nobody could
    game_.After(std::chrono::seconds(3), [this] {
      // The record is looked up again when the timer fires. The division drops the remainder: of
      // 1000 wanted 250 are queued, of 3 nothing.
      for (ResourceRequest& one : Own().requestedResources) one.queued += one.requested / 4;
      game_.Tell(Server::UpdateAllianceTrade{.trades = {Own()}});
    });
  }

  void Collect(Client& client, const Server::CollectTradeResources&) {
    for (ResourceRequest& wish : Own().requestedResources) {
      // Both queues are emptied as they are read, so collecting again gives nothing until more has
      // been sent.
      const std::int64_t sent =
          std::exchange(wish.queued, 0) + std::exchange(wish.previousQueue, 0);
      stock_.Give({{.type = wish.type, .amount = sent}});
      wish.received += sent;
    }
    stock_.Push(client);
    client.Push(Server::UpdateAllianceTrade{.trades = {Own()}});
  }

  /// A part of it is lost on the way.
  void Donate(Client& client, const Server::DonateToPlayer& request) {
    PlayerTrade& own = Own();
    const std::string to = request.playerId.value_or("");
    const std::int64_t now = LocalWorld::Now();
    if (players_.At(to).allianceId != players_.Me().allianceId || to == players_.Me().playerId) {
      throw std::runtime_error("is no other member");
    }
    // Of has already reset the count if a new day has begun, so the limit applies to the present
    // day.
    if (own.donateCount >= Setting(GlobalSettings::DailySendActions) || !MaySendTo(own, to, now)) {
      throw std::runtime_error("not again so soon");
    }
    // The limit holds for each resource and not for their sum. All are checked before the payment,
    // so a refusal here takes nothing from the stock.
    for (const Server::ResourceAmount& one : request.resources) {
      if (one.amount < 1 || one.amount > Setting(GlobalSettings::ResourcePerSend)) {
        throw std::runtime_error("not so much at once");
      }
    }
    stock_.Pay(request.resources);
    PlayerTrade& other = Of(to);
    for (const Server::ResourceAmount& one : request.resources) {
      // The player pays the full amount and the receiver gets the share, rounded up: 101 sent at
      // 0.5 makes 50.5 and queues 51. The statistics count the 101.
      Find(other, one.type).queued += std::int64_t(std::ceil(float(one.amount) * Efficiency()));
      progress_.Count(Stats::ResourcesTraded, int(one.amount));
    }
    ++own.donateCount;
    // The next full multiple of a day: at 100000000 the division gives 1, so the count lasts until
    // 172800000.
    own.refreshTime = (now / kDay + 1) * kDay;
    // Replacing the old entry keeps one for each receiver.
    std::erase_if(own.playerNextDonateTimes, [&](const auto& one) { return one.playerId == to; });
    own.playerNextDonateTimes.push_back({.playerId = to, .time = now + kPause});
    stock_.Push(client);
    client.Push(Server::UpdateAllianceTrade{.trades = {own, other}});
  }

 private:
  PlayerTrade& Of(const std::string& id) {
    const auto known =
        std::ranges::find_if(all_, [&](const auto& one) { return one.playerId == id; });
    PlayerTrade& trade =
        known != all_.end() ? *known : all_.emplace_back(PlayerTrade{.playerId = id});
    // The count is reset when somebody looks and not by a timer. A refresh time of 0 means that
    // there is no day to end yet. Donate moves it ahead, so the new count then stays.
    const bool isNextDay = trade.refreshTime > 0 && trade.refreshTime <= LocalWorld::Now();
    if (isNextDay) trade.donateCount = 0;
    return trade;
  }
  PlayerTrade& Own() { return Of(players_.Me().playerId); }
  // The reference points into a vector and holds only until the next Find on the same record,
  // which may add an element.
  static ResourceRequest& Find(PlayerTrade& trade, Resources type) {
    std::vector<ResourceRequest>& all = trade.requestedResources;
    const auto known = std::ranges::find(all, type, &ResourceRequest::type);
    return known != all.end() ? *known : all.emplace_back(ResourceRequest{.type = type});
  }
  static bool MaySendTo(const PlayerTrade& own, const std::string& id, std::int64_t now) {
    // Sending is possible again at the very moment that was noted, not just after it.
    return std::ranges::none_of(own.playerNextDonateTimes, [&](const auto& one) {
      return one.playerId == id && one.time > now;
    });
  }
  std::int64_t Setting(GlobalSettings setting) const { return std::int64_t(settings_[setting]); }
  float Efficiency() {
    const auto alliance = std::ranges::find_if(
        alliances_, [&](const auto& one) { return one.allianceId == players_.Me().allianceId; });
    // The setting is a percentage, and the bonus closes that part of the gap to 1: 50 percent with
    // a bonus of 0.2 gives 0.5 + 0.5 * 0.2 = 0.6.
    const float own = float(Setting(GlobalSettings::ResourceTradeRateBonus)) / 100;
    const float bonus = alliance == alliances_.end() ? 0 : alliance->tradeEfficiencyBonus;
    return own + (1 - own) * bonus;
  }

  PacketServer& game_;
  Players& players_;
  Stock& stock_;
  Progress& progress_;
  const GameSettings& settings_;
  const std::vector<Server::Alliance> alliances_;
  // A deque, because adding at its end leaves references to the elements valid: Donate holds the
  // player's record while Of may add that of the receiver.
  std::deque<PlayerTrade> all_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto trade = std::make_shared<Trade>(world);
  // Each handler shares ownership of the Trade, so it lives as long as any of them.
  auto answer = [&](auto operation) { return std::bind_front(operation, trade); };
  world.game.On<Server::RequestAllianceTrade>(answer(&Trade::TellAll));
  world.game.On<Server::ChangeResourceRequests>(answer(&Trade::Want));
  world.game.On<Server::CollectTradeResources>(answer(&Trade::Collect));
  world.game.On<Server::DonateToPlayer>(answer(&Trade::Donate));
});

}  // namespace
