// The player's VIP membership: items make it longer, or raise its level, as each day's login does.
#include "protocol/Vip.h"

#include <algorithm>

#include "enums/EffectTypes.h"
#include "enums/InterstitialTypes.h"
#include "protocol/Definitions.h"
#include "world/game/Boosts.h"
#include "world/game/Interstitials.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

// In milliseconds, as the dates of the VIP state are; a day is 86,400,000 of them.
constexpr std::int64_t kSecond = 1000, kDay = 24 * 3600 * kSecond;

// Logins and items end in Gain, which counts points and levels, or in Prolong, which moves the end
// date; Tell then sends the state and sets a timer for the end. Callbacks hold this object's
// address, so it must neither move nor go before them.
class Vip {
 public:
  explicit Vip(LocalWorld& world)
      : game_(world.game),
        player_(world.Shared<Players>().Me()),
        stock_(world.Shared<Stock>()),
        news_(world.Shared<Interstitials>()),
        levels_(world.Read<Server::UpdateGameDefinitions>("definitions").vipLevels) {
    // The first greeting on the day the world starts thus finds one day passed: it gives points
    // and keeps the chain of logins.
    State().lastLoginDate = LocalWorld::Now() - kDay;
    // Worked out anew at each call from the end date, so the effects stop with the membership
    // without waiting for the timer.
    world.Shared<Boosts>().sources.push_back([this] {
      const Server::VipLevelDefinition* level = Level(State().xpLevel);
      const bool isVip = State().endDate > LocalWorld::Now();
      return isVip && level ? level->effects : Boosts::Effects();
    });
  }

  /// The first login of a day gives points, and more with each day in a row.
  void Greet(PacketServer::Client& client) {
    // Counts calendar days since the epoch, not spans of 24 hours: a login just before midnight
    // and one just after are a day apart.
    const std::int64_t now = LocalWorld::Now(), days = now / kDay - State().lastLoginDate / kDay;
    const Server::VipLevelDefinition* level = Level(State().xpLevel);
    if (days < 1 || !level) return;
    State().lastLoginDate = now;
    if (days > 1) State().loginChainLevel = 1;
    // With a chain of 3, a multiplier of 0.25 and 100 daily points, two steps add 0.5 and give
    // 150, if neither maximum is lower. If loginChainMaxDays is 2, one step counts and gives 125.
    const int inARow = std::min(State().loginChainLevel, level->loginChainMaxDays) - 1;
    const float more =
        std::min(level->loginChainMaxMultiplier, level->loginChainMultiplier * float(inARow));
    // Counted after today's points are worked out, but before Gain sends the state. It may run
    // past the maximum, which the minimum above cuts off.
    ++State().loginChainLevel;
    Gain(client, std::int32_t(float(level->dailyXp) * (1 + more)));
  }

  void Extend(PacketServer::Client& client, const Server::RequestVipTimeExtension& request) {
    const std::int64_t seconds = Use(client, request.extension->type, request.extension->amount);
    Prolong(seconds);
    Tell(client);
  }
  void Raise(PacketServer::Client& client, const Server::RequestVipXpIncrease& request) {
    Gain(client, std::int32_t(Use(client, request.increase->type, request.increase->amount)));
  }

  void Collect(PacketServer::Client& client, const Server::RequestVipRewardsCollect& request) {
    if (request.upToLevel > State().xpLevel) throw std::runtime_error("has not got so far");
    // Only notes how far he has collected, and never goes back; the rewards themselves were given
    // in Gain.
    State().rewardLevelCollected = std::max(State().rewardLevelCollected, request.upToLevel);
    Tell(client);
  }

 private:
  Server::VipState& State() { return *player_.vipState; }

  void Gain(PacketServer::Client& client, std::int32_t points) {
    State().xp += points;
    const std::int32_t before = State().xpLevel;
    // Points count from the start of the current level, so each step pays that level's cost before
    // moving on. If levels 1 and 2 cost 100 and 200, 350 points at level 1 leave 250 at level 2,
    // then 50 at level 3. Without a level 3, the 250 stay.
    while (const Server::VipLevelDefinition* next = Next()) {
      State().xp -= Level(State().xpLevel)->xp;
      State().xpLevel = next->level;
      State().isNewLevel = true;
      Prolong(next->timeAdded);
      Give(next->rewards);
    }
    stock_.Push(client);
    Tell(client);
    if (State().xpLevel == before) return;
    // One piece of news covers the whole climb, however many levels it took.
    news_.Add({.type = InterstitialTypes::VIPLevelUp,
               .vipLevelUpData = Server::VIPLevelUpInterstitialData{.newLevel = State().xpLevel,
                                                                    .oldLevel = before}});
  }

  /// What the items hold, whatever that is.
  std::int64_t Use(PacketServer::Client& client, Resources item, std::int32_t amount) {
    const Stock::Amounts contents = stock_.ContentsOf(item, amount);
    // Checked before Pay, so that a refused item costs nothing.
    if (amount < 1 || contents.empty()) throw std::runtime_error("no such item");
    stock_.Pay({{.type = item, .amount = amount}});
    stock_.Push(client);
    // The caller gives the number its meaning: seconds for Extend, points for Raise.
    return contents.front().amount;
  }

  void Give(const std::vector<Server::EffectDefinition>& rewards) {
    for (const Server::EffectDefinition& reward : rewards) {
      if (reward.type != EffectTypes::ResourceAmount) continue;
      stock_.Give({{.type = reward.resourceType, .amount = reward.delta}});
    }
  }

  void Prolong(std::int64_t seconds) {
    const std::int64_t now = LocalWorld::Now();
    // A membership that has run out starts afresh now, or the time since would eat up the new
    // seconds. One still running is extended from its end: an hour left and 3600 more make two.
    if (State().endDate < now) State().startDate = State().endDate = now;
    State().endDate += seconds * kSecond;
  }

  const Server::VipLevelDefinition* Level(int level) const {
    for (const Server::VipLevelDefinition& one : levels_) {
      if (one.level == level) return &one;
    }
    return nullptr;
  }
  /// The next level, once there is enough for it.
  const Server::VipLevelDefinition* Next() {
    const Server::VipLevelDefinition* now = Level(State().xpLevel);
    // Null at the highest level too, which ends the loop in Gain.
    return now && State().xp >= now->xp ? Level(now->level + 1) : nullptr;
  }

  void Tell(PacketServer::Client& client) {
    player_.isVip = State().endDate > LocalWorld::Now();
    player_.vipLevel = State().xpLevel;
    client.Push(Server::UpdateVipState{.vipState = State()});
    // Cleared only after the push, so that a new level is announced in one message and not in the
    // next.
    State().isNewLevel = false;
    if (player_.isVip) EndInTime();
  }
  /// Unless it has become longer by then.
  void EndInTime() {
    const std::int64_t end = State().endDate;
    // Each Tell during a membership sets another timer and cancels none. Each remembers the end it
    // was set for, so those from before an extension find a different date and do nothing.
    game_.After(std::chrono::milliseconds(end - LocalWorld::Now()), [this, end] {
      if (State().endDate != end) return;
      player_.isVip = false;
      game_.Tell(Server::UpdatePlayerData{.players = {player_}});
    });
  }

  PacketServer& game_;
  Server::Player& player_;
  Stock& stock_;
  Interstitials& news_;
  const std::vector<Server::VipLevelDefinition> levels_;
};

const LocalWorld::Answers vip([](LocalWorld& world) {
  Vip& membership = world.Shared<Vip>();
  world.initialState.push_back(std::bind_front(&Vip::Greet, &membership));
  world.game.On<Server::RequestVipTimeExtension>(std::bind_front(&Vip::Extend, &membership));
  world.game.On<Server::RequestVipXpIncrease>(std::bind_front(&Vip::Raise, &membership));
  world.game.On<Server::RequestVipRewardsCollect>(std::bind_front(&Vip::Collect, &membership));
});

}  // namespace
