// Times in which the player's city cannot be attacked: by the day, at once, and holiday shields.
#include <algorithm>
#include <cmath>

#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/FTUETypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "protocol/Entrenchment.h"
#include "world/game/GameSettings.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::Entrenchment;
using enum EntrenchmentPhaseTypes;

// Times here are in milliseconds, while the settings and the contents of a shield are in seconds.
constexpr std::int64_t kSecond = 1000, kDay = 24 * 3600 * kSecond;

/// Each protection is planned from its start to its end. It is prepared before that, where it isn't
/// at once, and the city rests after it.
class Protection {
 public:
  explicit Protection(LocalWorld& world)
      : game_(world.game),
        stock_(world.Shared<Stock>()),
        player_(world.Shared<Players>().Me()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        settings_(world.Shared<GameSettings>()) {}

  void Daily(Client&, const Server::RequestScheduledDailyEntrenchment& request) {
    // A start whose preparation would already have begun moves on by whole days. With an hour of
    // preparation, a start in half an hour becomes the same time tomorrow.
    std::int64_t start = request.startTime;
    while (start - PreparationTime() < LocalWorld::Now()) start += kDay;
    const std::int64_t length = Seconds(GlobalSettings::EntrenchmentDurationSeconds) +
                                Seconds(GlobalSettings::EntrenchmentBonusDurationSeconds);
    Plan({.type = EntrenchmentTypes::Daily,
          .startTime = start,
          .endTime = start + length,
          .renew = true});
  }
  /// What runs goes on to its end.
  void StopRenewing(Client&, const Server::RequestRemoveDailyEntrenchmentTime&) {
    Entrenchment& daily = At(EntrenchmentTypes::Daily);
    daily.renew = false;
    // Without a phase not even its preparation has begun, so there is nothing to finish. Otherwise
    // it stays, and GoOn removes it after its rest.
    if (!daily.phase) Remove(EntrenchmentTypes::Daily);
    Tell();
  }
  void AtOnce(Client& client, const Server::RequestEmergencyEntrench& request) {
    // A spent one stays in the list until its cooldown is over, so this refuses during the rest,
    // too, and before anything is paid.
    if (Find(EntrenchmentTypes::Emergency)) throw std::runtime_error("not again so soon");
    if (request.purchaseResources) {
      stock_.Pay({{.type = Resources::Gold, .amount = PriceOf(Resources::InstantFortify)}});
    } else {
      stock_.Pay({{.type = Resources::InstantFortify, .amount = 1}});
    }
    stock_.Push(client);
    const std::int64_t now = LocalWorld::Now();
    const Entrenchment* shield = Find(EntrenchmentTypes::Holiday);
    const std::int64_t reach = now + Seconds(GlobalSettings::EntrenchmentDurationSeconds);
    if (shield && reach >= shield->startTime - PreparationTime()) {
      Remove(EntrenchmentTypes::Holiday);
    }
    Plan({.type = EntrenchmentTypes::Emergency,
          .startTime = now,
          .endTime = now + Seconds(GlobalSettings::EntrenchmentEmergencyDurationSeconds)});
  }
  /// A daily one comes back the next day.
  void Cancel(Client&, const Server::RequestCancelEntrenchment& request) {
    const auto type = request.daily ? EntrenchmentTypes::Daily : EntrenchmentTypes::Emergency;
    // A copy, because Remove erases the entry that At refers to.
    Entrenchment protection = At(type);
    Remove(type);
    if (!protection.renew) return Tell();
    // The moved start also tells the timer of the cancelled day that it is out of date.
    protection.startTime += kDay;
    protection.endTime += kDay;
    Plan(protection);
  }

  void Shield(Client& client, const Server::RequestScheduledHolidayShield& request) {
    if (Find(EntrenchmentTypes::Holiday)) throw std::runtime_error("one at a time");
    // Unlike a daily one, a shield isn't moved to a later day but refused, and the item is still
    // unspent then.
    if (request.startTime - PreparationTime() < LocalWorld::Now())
      throw std::runtime_error("too soon");
    const Stock::Amounts contents = stock_.ContentsOf(request.resourceType, 1);
    if (contents.empty()) throw std::runtime_error("no shield");
    stock_.Pay({{.type = request.resourceType, .amount = 1}});
    stock_.Push(client);
    if (request.completesTutorial) {
      player_.ftueTypesCompleted.push_back(FTUETypes::HolidayShield);
    }
    // The item's first content is its length in seconds: 3600 make 3,600,000 milliseconds.
    const std::int64_t length = contents.front().amount * kSecond;
    Plan({.type = EntrenchmentTypes::Holiday,
          .resourceDuration = length,
          .resourceType = request.resourceType,
          .startTime = request.startTime,
          .endTime = request.startTime + length});
  }
  void DropShield(Client&, const Server::RequestCancelHolidayShield&) {
    // Only for its exception when there is no shield to drop.
    At(EntrenchmentTypes::Holiday);
    Remove(EntrenchmentTypes::Holiday);
    Tell();
  }

 private:
  // The pointer is good only until an entry is added or removed. Null means that there is none of
  // this type.
  Entrenchment* Find(EntrenchmentTypes type) {
    const auto found = std::ranges::find(player_.entrenchments, type, &Entrenchment::type);
    return found == player_.entrenchments.end() ? nullptr : &*found;
  }
  Entrenchment& At(EntrenchmentTypes type) {
    Entrenchment* found = Find(type);
    return found ? *found : throw std::runtime_error("there is none");
  }
  void Remove(EntrenchmentTypes type) {
    std::erase_if(player_.entrenchments, [=](const auto& one) { return one.type == type; });
  }

  std::int64_t Seconds(GlobalSettings setting) const {
    return std::int64_t(settings_[setting]) * kSecond;
  }
  std::int64_t PreparationTime() const {
    return Seconds(GlobalSettings::EntrenchmentPreparationDurationSeconds);
  }
  // Daily protections and holiday shields share one cooldown, an emergency has its own.
  std::int64_t Rest(EntrenchmentTypes type) const {
    return Seconds(type == EntrenchmentTypes::Emergency
                       ? GlobalSettings::EntrenchmentEmergencyCooldownDurationSeconds
                       : GlobalSettings::EntrenchmentCooldownDurationSeconds);
  }
  std::int64_t PriceOf(Resources item) const {
    for (const Server::ResourceDefinition& one : definitions_.resources) {
      if (one.type != item) continue;
      return std::int64_t(std::pow(one.premiumCostMultiplier, one.premiumCostExponent));
    }
    return 0;
  }

  // Replaces what there is of this type, which leaves one at most. The argument must not refer
  // into the player's list, since that changes before the argument is copied.
  void Plan(const Entrenchment& protection) {
    Remove(protection.type);
    player_.entrenchments.push_back(protection);
    GoOn(protection.type);
  }

  /// Into the phase that it is in now, and from there to the next in time.
  void GoOn(EntrenchmentTypes type) {
    Entrenchment& protection = At(type);
    // Everything follows from the times in the entry and the clock, so it doesn't matter which
    // phase came before or how late the timer runs.
    const std::int64_t now = LocalWorld::Now(), rested = protection.endTime + Rest(type);
    // With 1 hour of preparation, a start at 12:00, an end at 20:00 and 4 hours of rest, a daily
    // one prepares from 11:00, is active from 12:00 and recovers from 20:00 to 24:00. An emergency
    // skips the preparation.
    const std::int64_t begun =
        protection.startTime - (type == EntrenchmentTypes::Emergency ? 0 : PreparationTime());
    const auto afterwards = type == EntrenchmentTypes::Holiday ? Cooldown : Recovery;
    // Before its preparation it has no phase, and the timer waits for that to begin.
    std::int64_t next = begun;
    protection.phase.reset();
    if (now >= rested) {
      if (!protection.renew) {
        Remove(type);
        return Tell();
      }
      // A renewing one moves on a day and is looked at again, as often as it takes to reach a day
      // that isn't over yet.
      protection.startTime += kDay;
      protection.endTime += kDay;
      return GoOn(type);
    }
    if (now >= begun) {
      const bool prepares = now < protection.startTime, lasts = now < protection.endTime;
      next = prepares ? protection.startTime : lasts ? protection.endTime : rested;
      protection.phase = Server::EntrenchmentPhase{.type = prepares ? Preparation
                                                           : lasts  ? Active
                                                                    : afterwards,
                                                   .endTime = next};
    }
    Tell();
    // The wait is above zero in each case, since the branches above chose a time that is still
    // ahead.
    game_.After(std::chrono::milliseconds(next - now),
                [this, type, planned = protection.startTime] {
                  const Entrenchment* still = Find(type);
                  // Timers aren't withdrawn when a plan is dropped or replaced. An old one knows
                  // its plan by the start time and does nothing when that differs.
                  if (still && still->startTime == planned) GoOn(type);
                });
  }

  void Tell() { game_.Tell(Server::UpdatePlayerData{.players = {player_}}); }

  PacketServer& game_;
  Stock& stock_;
  Server::Player& player_;
  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
};

const LocalWorld::Answers protection([](LocalWorld& world) {
  // The handlers own it together. Timers hold only a plain pointer to it, so it has to live as
  // long as they may run.
  const auto city = std::make_shared<Protection>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, city); };
  world.game.On<Server::RequestScheduledDailyEntrenchment>(answer(&Protection::Daily));
  world.game.On<Server::RequestRemoveDailyEntrenchmentTime>(answer(&Protection::StopRenewing));
  world.game.On<Server::RequestEmergencyEntrench>(answer(&Protection::AtOnce));
  world.game.On<Server::RequestCancelEntrenchment>(answer(&Protection::Cancel));
  world.game.On<Server::RequestScheduledHolidayShield>(answer(&Protection::Shield));
  world.game.On<Server::RequestCancelHolidayShield>(answer(&Protection::DropShield));
});

}  // namespace
