/*
 * Decides which figures of a player the local player may see and asks the server for those that
 * have grown old. GetStatList answers at once from the cache in stats_ and does not wait for news.
 * RequestStats notes in requestedStats_ what is under way, and UpdateStats later puts the values
 * into the cache, stamped with the server time.
 */
#include "model/player/PlayerStat.h"

#include <algorithm>

#include "definitions/EffectDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/Privacy.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Profile.h"

bool PlayerStat::IsStale() const {
  const int minutes = GameDefinitions::GlobalSettingAsInt(GlobalSettings::StatCacheDurationMinutes);
  // With a duration of 10 minutes, a value told at 12:00 is still fresh at 12:10 and stale from
  // the next moment on.
  return LastUpdated + TimeSpan::FromMinutes(minutes) < ServerTime::CurrentTime();
}

Ref<StatDefinition> PlayerStat::Definition() const {
  return GameDefinitions::PlayerStats[StatType];
}

Privacy Player::GetPrivacyLevel(const Player& player) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return Privacy::Tharnum;
  if (player.PlayerId == me->PlayerId) return Privacy::Player;
  // Two players without an alliance have equal, empty ids; the check for empty keeps them from
  // counting as allies.
  const bool isAllied = !player.AllianceId.empty() && player.AllianceId == me->AllianceId;
  return isAllied ? Privacy::Alliance : Privacy::Tharnum;
}

PlayerStat Player::GetStat(Stats type) {
  // The empty entry has the earliest moment as LastUpdated and so counts as stale. GetStatList
  // relies on this: its first loop creates the entries that its second loop finds and requests.
  if (!stats_.ContainsKey(type)) stats_.Set(type, {.StatType = type});
  return stats_[type];
}

void Player::UpdateStats(const std::vector<Server::PlayerStat>& stats) {
  for (const Server::PlayerStat& stat : stats) {
    stats_.Set(stat.statType, {stat.statType, stat.value, ServerTime::CurrentTime()});
  }
}

std::vector<PlayerStat> Player::GetStatList(bool requestStats) {
  const Privacy viewer = GetPrivacyLevel(*this);
  std::vector<PlayerStat> visible;
  for (const auto& [type, definition] : GameDefinitions::PlayerStats) {
    if (definition->CanView(viewer)) visible.push_back(GetStat(type));
  }
  if (!requestStats) return visible;

  std::vector<Stats> stale;
  for (const auto& [type, stat] : stats_) {
    const Ref<StatDefinition> definition = stat.Definition();
    if (definition && definition->CanRequestFor(viewer) && stat.IsStale() &&
        std::ranges::count(requestedStats_, type) == 0) {
      stale.push_back(type);
    }
  }
  if (!stale.empty()) RequestStats(std::move(stale));
  return visible;
}

void Player::RequestStats(std::vector<Stats> types) {
  requestedStats_.insert(requestedStats_.end(), types.begin(), types.end());
  const Server::RequestPlayerStats request{.playerId = PlayerId, .statTypes = types};
  GameServer4X::Send(request, {this, [this, types = std::move(types)] {
                                 // The types become free again once the request is answered, so a
                                 // value that is still stale can be asked for anew.
                                 std::erase_if(requestedStats_, [&](Stats type) {
                                   return std::ranges::count(types, type) > 0;
                                 });
                               }});
}
