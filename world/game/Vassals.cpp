/*
 * Keeps the bond between the player and those he has subjugated, which is written down on both
 * sides: in his list of vassals and his hero's lists, and in the other's subjugator and hero. Take
 * ties all of these and Release unties them, and each then sends both players in one update, so
 * that clients never see half a bond.
 */
#include "world/game/Vassals.h"

#include <algorithm>

#include "enums/HeroStates.h"
#include "enums/InterstitialTypes.h"
#include "protocol/Conquest.h"

Vassals::Vassals(LocalWorld& world)
    : game_(world.game), players_(world.Shared<Players>()), news_(world.Shared<Interstitials>()) {}

bool Vassals::Has(const std::string& playerId) const {
  return std::ranges::count(players_.Me().vassals, playerId, &Server::Vassal::vassalId) > 0;
}

bool Vassals::Take(const std::string& playerId) {
  // Without this check a second conquest would list the vassal and his hero's subject twice and
  // repeat the news.
  if (Has(playerId)) return false;
  Server::Player &me = players_.Me(), &taken = players_.At(playerId);
  me.vassals.push_back({.vassalId = playerId, .isPlayer = true});
  taken.subjugator = Server::Subjugator{.subjugatorId = me.playerId, .isPlayer = true};
  taken.subjugationSelfProtectionStartTime = LocalWorld::Now();
  if (me.heroInfo) me.heroInfo->subjects.push_back(playerId);
  if (taken.heroInfo) taken.heroInfo->conqueror = me.playerId;
  game_.Tell(Server::UpdatePlayerData{.players = {me, taken}});
  news_.Add({.type = InterstitialTypes::SubjugationSuccess,
             .subjugationSuccessData = Server::SubjugationSuccessInterstitialData{
                 .vassalName = taken.name, .vassalId = playerId, .heroInfo = taken.heroInfo}});
  return true;
}

void Vassals::Release(const std::string& playerId) {
  // Comes before any change, so a refused request leaves both players as they were.
  if (!Has(playerId)) throw std::runtime_error("is no vassal");
  Server::Player &me = players_.Me(), &freed = players_.At(playerId);
  std::erase_if(me.vassals, [&](const auto& one) { return one.vassalId == playerId; });
  freed.subjugator.reset();
  if (freed.heroInfo) freed.heroInfo->conqueror.clear();
  // The erase runs before the freed player's hero is looked at, so the captive leaves the list
  // even if that hero is missing. A hero who was no captive keeps his state.
  if (me.heroInfo && std::erase(me.heroInfo->captives, playerId) > 0 && freed.heroInfo) {
    freed.heroInfo->heroState = HeroStates::Free;
    freed.heroInfo->lastStateChange = LocalWorld::Now();
  }
  if (me.heroInfo) std::erase(me.heroInfo->subjects, playerId);
  game_.Tell(Server::UpdatePlayerData{.players = {me, freed}});
}

namespace {

const LocalWorld::Answers answers([](LocalWorld& world) {
  Vassals& vassals = world.Shared<Vassals>();
  world.game.On<Server::ReleaseVassal>(
      [&vassals](auto&, const auto& request) { vassals.Release(request.vassalId.value_or("")); });
});

}  // namespace
