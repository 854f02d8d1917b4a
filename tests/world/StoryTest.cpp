// Whether the files of content/world/ tell of the same people and places.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>
#include <sstream>

#include "engine/platform/Files.h"
#include "enums/Entities.h"
#include "enums/FTUECommandTypes.h"
#include "protocol/Alliance.h"
#include "protocol/Bases.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "protocol/Squads.h"
#include "support/ContentFolder.h"
#include "world/LocalWorld.h"

namespace {

// Checks the content itself, not the game: nothing is played, and LocalWorld serves to read the
// files into messages. The files refer to each other by ids and map coordinates, and the helpers
// follow these references, giving null where one leads nowhere.
class StoryTest : public testing::Test {
 protected:
  StoryTest() {
    players = world.Read<Server::UpdatePlayerData>("players").players;
    // The player himself has a file of his own and goes last; the test of the marches takes him
    // from the back.
    players.push_back(world.Read<Server::Player>("player"));
  }

  // The pointer stays valid because the list doesn't change after the constructor.
  const Server::Player* Find(const std::string& id) const {
    const auto found = std::ranges::find(players, id, &Server::Player::playerId);
    return found == players.end() ? nullptr : &*found;
  }
  const Server::TileData* At(int x, int y) const {
    const auto found = std::ranges::find_if(map.fullTiles, [&](const Server::TileData& tile) {
      return tile.position->x == x && tile.position->y == y;
    });
    return found == map.fullTiles.end() ? nullptr : &*found;
  }
  /// Empty for land that is free.
  std::string OwnerOf(const Server::TileData& tile) const {
    // The index counts from 1, as 0 means nobody: 1 is the first entry of the table. An index
    // beyond the table throws.
    return tile.playerIdIndex == 0 ? "" : map.playerIdTable.at(std::size_t(tile.playerIdIndex) - 1);
  }
  // Null unless the tile exists, is his and has a city as its first base; later bases on the tile
  // aren't looked at.
  const Server::BaseTileData* CityOf(const Server::Player& player) const {
    const Server::TileData* tile = At(player.cityLocation->x, player.cityLocation->y);
    if (!tile || OwnerOf(*tile) != player.playerId || tile->bases.empty()) return nullptr;
    return tile->bases.front().baseType == Entities::City ? &tile->bases.front() : nullptr;
  }

  // Members are initialized in the order they stand in, and the ones below read through world, so
  // it has to come first.
  LocalWorld world{{.content = ContentFolder(), .isSecure = false}};
  const Server::MapDataRegion map = world.Read<Server::MapDataRegion>("tiles");
  const std::vector<Server::Alliance> alliances =
      world.Read<Server::MultipleAllianceResult>("alliances").alliances;
  std::vector<Server::Player> players;
};

TEST_F(StoryTest, EverybodyHasHisCityOnTheMap) {
  for (const Server::Player& player : players) {
    const Server::BaseTileData* city = CityOf(player);
    ASSERT_TRUE(city) << player.name << " has no city where he says";
    // The level is written both on the map and in his hero's information, and the two must agree.
    EXPECT_EQ(city->baseLevel, player.heroInfo->castleLevel) << player.name;
    // Only the others need a garrison file, which goes by the player's id.
    if (player.isMe) continue;
    EXPECT_FALSE(world.Read<Server::BattleSquad>("garrisons/" + player.playerId).cards.empty())
        << "nobody defends " << player.name;
  }
  for (const Server::TileData& tile : map.fullTiles) {
    const std::string at =
        std::to_string(tile.position->x) + ", " + std::to_string(tile.position->y);
    for (const Server::BaseTileData& base : tile.bases) {
      // This holds for free land too, where a base may name no owner.
      EXPECT_EQ(base.playerId, OwnerOf(tile)) << "the base and the land at " << at;
    }
    EXPECT_TRUE(OwnerOf(tile).empty() || Find(OwnerOf(tile))) << "who owns " << at << "?";
  }
  // The bases are also listed in a file of their own, which has to agree with the map about who
  // owns the land.
  for (const Server::Base& base : world.Read<Server::UpdateBaseStates>("bases").bases) {
    const Server::TileData* tile = At(base.location->x, base.location->y);
    EXPECT_TRUE(tile && OwnerOf(*tile) == base.playerId) << "the base " << base.baseId;
  }
}

TEST_F(StoryTest, AlliancesAndTheirMembersKnowEachOther) {
  std::size_t members = 0;
  for (const Server::Alliance& alliance : alliances) {
    for (const Server::AllianceMember& member : alliance.members) {
      const Server::Player* player = Find(member.playerId.value_or(""));
      ASSERT_TRUE(player) << *alliance.allianceName << " has an unknown member";
      EXPECT_EQ(player->allianceId, alliance.allianceId) << player->name;
      EXPECT_EQ(player->allianceMemberLevel, member.memberLevel) << player->name;
      ++members;
    }
  }
  // The loop goes from alliances to players; this count catches the other direction. If two
  // members are listed but three players name an alliance, 3 isn't 2, and somebody claims one that
  // doesn't know him.
  EXPECT_EQ(std::ranges::count_if(players, [](const auto& one) { return !one.allianceId.empty(); }),
            std::ptrdiff_t(members));
}

TEST_F(StoryTest, AnEnemyMarchesOnThePlayerFromHisCity) {
  const Server::Player& me = players.back();
  int attacks = 0;
  for (const auto& march : world.Read<Server::SquadMovements>("marches").movements) {
    const Server::Player* player = Find(march.playerId);
    ASSERT_TRUE(player) << march.id.value_or("");
    // A march may start between tiles, so its place is a float, while a city's is whole.
    EXPECT_EQ(march.task->startLocation->x, float(player->cityLocation->x))
        << march.id.value_or("");
    EXPECT_EQ(march.task->startLocation->y, float(player->cityLocation->y))
        << march.id.value_or("");
    // Marches on others only have to start at their owner's city; the rest is about those that
    // threaten the player.
    if (march.defenderId != me.playerId) continue;
    const Server::TileData* target = At(march.task->endLocation->x, march.task->endLocation->y);
    EXPECT_TRUE(target && OwnerOf(*target) == me.playerId) << march.id.value_or("");
    EXPECT_NE(player->allianceId, me.allianceId) << "allies don't attack";
    ++attacks;
  }
  // Without this, a file with no attack on him would pass.
  EXPECT_GE(attacks, 1);
}

/// The interface's elements go by the names that scenes give them.
TEST_F(StoryTest, TutorialsPointAtWhatThereIs) {
  std::set<std::string> names;
  // The delimiter re is needed because the pattern itself contains a quote followed by a bracket.
  // It expects the id directly behind the identifier, with just this spacing.
  const std::regex identifier(R"re("UIElementIdentifier": \{ "id": "([^"]+)")re");
  for (const char* folder : {"scenes", "templates"}) {
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() / folder)) {
      const std::string content = Files::Read(file.path()).value_or("");
      for (std::sregex_iterator at(content.begin(), content.end(), identifier), end; at != end;
           ++at) {
        names.insert((*at)[1]);
      }
    }
  }
  // Shows that the pattern still finds names at all, before missing ones are blamed on the
  // tutorials.
  EXPECT_TRUE(names.contains("menu/city"));
  using enum FTUECommandTypes;
  // The commands whose sceneElementName is checked; other commands are passed over.
  const std::set<FTUECommandTypes> pointing{PressUIButton,        PressUIButtonFake, PressUIToggle,
                                            SimulateButtonPress,  ActivateUIElement, SlideUIArea,
                                            SetMonsterProduction, ScrollToUIElement, OnItemDrop,
                                            WaitForUIElement,     ShowUIElement};
  for (const auto& tutorial :
       world.Read<Server::UpdateGameDefinitions>("definitions").ftueTutorials) {
    for (const auto& phase : tutorial.phases) {
      for (const auto& command : phase.commands) {
        if (!pointing.contains(command.type)) continue;
        // A text such as "a,b" is checked as a and then b. An empty one gives no name, so a
        // command without an element passes.
        std::istringstream elements(command.sceneElementName);  // a drop has two
        for (std::string name; std::getline(elements, name, ',');) {
          EXPECT_TRUE(names.contains(name)) << "a tutorial asks for " << name;
        }
      }
    }
  }
}

}  // namespace
