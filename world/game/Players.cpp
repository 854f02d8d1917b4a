// Who lives in this world, and what the player does with his name and his hero.
#include "world/game/Players.h"

#include <algorithm>

#include "enums/ErrorTypes.h"
#include "enums/HeroAvatars.h"
#include "enums/HeroStates.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "protocol/Account.h"
#include "protocol/Heroes.h"
#include "protocol/Profile.h"
#include "protocol/Store.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

// Holds the records of the people in the world in one vector and answers requests about them. The
// constructor puts the player first, and Me() and CountStronger rely on that place. Find gives
// null for an unknown id, while At throws, so a handler picks the one that suits a list or a
// single id. The first group of handlers serves profiles, power and statistics; the second changes
// avatar, names and hero state, paying from Stock where it costs something, and sends the new
// record.
Players::Players(const LocalWorld& world) : all_{world.Read<Server::Player>("player")} {
  for (const char* file : {"players", "far_players"}) {
    const auto others = world.Read<Server::UpdatePlayerData>(file).players;
    all_.insert(all_.end(), others.begin(), others.end());
  }
  for (Server::Player& player : all_) {
    // Zero stays zero, since adding the clock would make it look like activity right now.
    if (player.lastActiveTime != 0) player.lastActiveTime += LocalWorld::Now();
  }
  // Player 2 gets " 2" after the name, while the first keeps the plain one.
  if (world.Player() > 1) Me().name += " " + std::to_string(world.Player());
}

// The pointer leads into all_, which gets no new elements after the constructor, so it stays valid
// and changes made through it last.
Server::Player* Players::Find(const std::string& id) {
  for (Server::Player& player : all_) {
    if (player.playerId == id) return &player;
  }
  return nullptr;
}

Server::Player& Players::At(const std::string& id) {
  Server::Player* player = Find(id);
  return player ? *player : throw std::runtime_error("nobody has this id");
}

std::vector<std::string> Players::MembersOf(const std::string& allianceId) const {
  std::vector<std::string> members;
  for (const Server::Player& player : all_) {
    if (player.allianceId == allianceId) members.push_back(player.playerId);
  }
  return members;
}

bool Players::IsTaken(const std::string& name) const {
  // Compares letter for letter, with upper and lower case distinct. The player's own name counts
  // as taken, too.
  return std::any_of(all_.begin(), all_.end(), [&](const auto& one) { return one.name == name; });
}

Server::AlliancePower Players::PowerOf(const Server::Alliance& alliance) {
  // Each point of wisdom is worth 90: with 100 of it and members of 5000 and 7000, dominion is
  // 9000, combined 12000 and total 21000.
  const std::int64_t land = alliance.wisdom * 90;
  std::int64_t members = 0;
  for (const Server::AllianceMember& one : alliance.members) members += At(*one.playerId).power;
  return {.total = members + land, .dominion = land, .combined = members};
}

int Players::CountStronger(std::int64_t power) const {
  // Skips the player at the front, and equal power does not count: 500 against 900, 500 and 300
  // gives 1.
  return int(std::count_if(all_.begin() + 1, all_.end(),
                           [&](const auto& one) { return one.power > power; }));
}

namespace {

using Client = PacketServer::Client;

void Tell(Client& client, const Server::Player& player) {
  client.Push(Server::UpdatePlayerData{.players = {player}});
}

/// Tells whether the name will do, apart from the acknowledgement.
bool Judge(Client& client, const Players& players, const std::string& name) {
  // An empty name is refused with the same error as a taken one.
  const bool isFree = !name.empty() && !players.IsTaken(name);
  client.Push(Server::RequestRenameHeroResult{
      .errorCode = isFree ? ErrorTypes() : ErrorTypes::PLAYER_NAME_ALREADY_TAKEN});
  return isFree;
}

Server::UpdatePlayerData Look(Players& players, const std::vector<std::string>& ids) {
  Server::UpdatePlayerData found;
  for (const std::string& id : ids) {
    // Find instead of At: one unknown id lands among the missing and does not fail the rest.
    if (const Server::Player* player = players.Find(id)) {
      found.players.push_back(*player);
    } else {
      found.missingPlayers.push_back(id);
    }
  }
  return found;
}

/// Where it comes from is known only of what the player has done here himself.
Server::PlayerPowerBreakdown Explain(const Server::Player& player, const Progress& progress) {
  const int built = player.isMe ? progress.PowerBy(Stats::CityUpgradesCompleted) : 0;
  const int researched = player.isMe ? progress.PowerBy(Stats::ResearchCompleted) : 0;
  // What the player's deeds don't explain is split in halves, the odd point going to monsters.
  // Power 1001 with 200 built and 100 researched leaves 701: city 550, monsters 351, research 100,
  // again 1001 together.
  const int others = player.power - built - researched;
  return {.city = others / 2 + built, .monsters = others - others / 2, .research = researched};
}

/// Of others numbers that fit their power, since nobody counts what they do.
Server::UpdatePlayerStats StatsOf(const Server::Player& player, const Progress& progress,
                                  const std::vector<Stats>& types) {
  Server::UpdatePlayerStats stats{.playerId = player.playerId};
  for (Stats type : types) {
    // Between 0 and 149 and fixed for a type; the unsigned cast keeps the remainder from being
    // negative. Type 157 gives 7, so a power of 10000 makes 10000 / 57 = 175.
    const auto rarity = std::int32_t(std::uint32_t(type) % 150);
    const std::int32_t deeds =
        player.isMe ? progress.TimesDone(type) : player.power / (50 + rarity);
    stats.playerStats.push_back(
        {.statType = type, .value = type == Stats::Power ? player.power : deeds});
  }
  return stats;
}

const LocalWorld::Answers profiles([](LocalWorld& world) {
  Players& players = world.Shared<Players>();
  world.game.On<Server::RequestOtherPlayerDataMultiple>(
      [&](auto& client, const auto& request) { client.Push(Look(players, request.playerIds)); });
  world.game.On<Server::RequestBio>([&](auto& client, const auto& request) {
    const Server::Player& player = players.At(request.playerId.value_or(""));
    client.Push(Server::UpdatePlayerBio{.playerId = player.playerId, .bio = player.bio});
  });
  world.game.On<Server::RequestChangeBio>([&](auto&, const auto& request) {
    players.Me().bio = request.bio.value_or("");
    players.Me().hasBio = !players.Me().bio.empty();
  });
  // Nobody has paid for any.
  world.game.On<Server::PurchasedGoldRequest>([&world](auto& client, const auto&) {
    client.Push(
        Server::PurchasedGoldUpdate{.goldFree = world.Shared<Stock>().AmountOf(Resources::Gold)});
  });
  world.game.On<Server::RequestPlayerStats>([&](auto& client, const auto& request) {
    client.Push(StatsOf(players.At(request.playerId.value_or("")), world.Shared<Progress>(),
                        request.statTypes));
  });
  // Sends nothing; it counts a login whenever the initial state is given out.
  world.initialState.push_back([&](auto&) { world.Shared<Progress>().Count(Stats::Logins); });
  world.game.On<Server::RequestPlayerPowerBreakdown>([&](auto& client, const auto& request) {
    const Server::Player& player = players.At(request.playerId.value_or(""));
    client.Push(Server::RequestPlayerPowerBreakdownResult{
        .power = Explain(player, world.Shared<Progress>()), .playerId = player.playerId});
  });
});

const LocalWorld::Answers hero([](LocalWorld& world) {
  Players& players = world.Shared<Players>();
  // The first look is free.
  world.game.On<Server::RequestSelectAvatar>([&](auto& client, const auto& request) {
    HeroAvatars& look = players.Me().heroInfo->heroAvatar;
    // Free while no look has been chosen, and also when the same one is asked for again.
    if (look != HeroAvatars() && look != HeroAvatars::Default && look != request.avatarId) {
      Stock& stock = world.Shared<Stock>();
      // Paid before the look changes, so a failed payment leaves it as it was.
      stock.Pay({stock.PriceOf(StoreItems::ChangeHeroAvatar)});
      stock.Push(client);
    }
    look = request.avatarId;
    Tell(client, players.Me());
  });
  world.game.On<Server::RequestValidatePlayerName>([&](auto& client, const auto& request) {
    Judge(client, players, request.name.value_or(""));
  });
  // The first name is free.
  world.game.On<Server::RequestRenameHero>([&](auto& client, const auto& request) {
    if (!Judge(client, players, request.newName.value_or(""))) return;
    if (players.Me().hasChosenName) {
      world.Shared<Stock>().Pay({{.type = Resources::HeroRenameToken, .amount = 1}});
      world.Shared<Stock>().Push(client);
    }
    // Has a value here, since Judge turns down the empty name that stands for an absent one.
    players.Me().name = *request.newName;
    players.Me().hasChosenName = true;
    Tell(client, players.Me());
    players.renamed(players.Me());
  });
  world.game.On<Server::RequestShameHero>([&](auto& client, const auto& request) {
    Server::Player& player = players.At(request.playerId.value_or(""));
    // The real name stays in its own field; a request without a new name empties the override.
    player.overrideName = request.newName.value_or("");
    player.lastShameTime = LocalWorld::Now();
    Tell(client, player);
  });
  world.game.On<Server::RequestResurrectHero>([&](auto& client, const auto&) {
    Stock& stock = world.Shared<Stock>();
    stock.Pay({stock.PriceOf(StoreItems::ResurrectHero)});
    stock.Push(client);
    players.Me().heroInfo->heroState = HeroStates::Free;
    players.Me().heroInfo->lastStateChange = LocalWorld::Now();
    Tell(client, players.Me());
  });
});

}  // namespace
