/*
 * Writes JSON snippets to a temporary file, reads them back through ReadMessageFile as protocol
 * messages and compares the fields. The tests all go through the Read helper, which uses one path,
 * message.json in the test folder, so a call overwrites the text of the one before. They cover the
 * kinds of field, the folder named like the file whose lists are appended, and the words that a
 * ContentError must contain.
 */
#include "world/MessageFile.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/content/ContentValue.h"
#include "engine/language/CRCUtils.h"
#include "enums/FTUETypes.h"
#include "enums/ImageTypes.h"
#include "enums/Resources.h"
#include "enums/Terrains.h"
#include "protocol/Definitions.h"
#include "protocol/Player.h"
#include "protocol/Session.h"

namespace {

template <class Message>
Message Read(const std::string& json) {
  const std::string file = testing::TempDir() + "message.json";
  // The stream is a temporary that closes at the end of this statement, so the whole text is on
  // disk before it is read.
  std::ofstream(file) << json;
  return ReadMessageFile<Message>(file);
}

TEST(MessageFile, HasEveryKindOfFieldByItsName) {
  auto wood = Read<Server::ResourceDefinition>(R"({
    "type": "Wood",  // a comment
    "image": [{ "type": "Icon", "crc": "resource_Wood" }],
    "premiumCostMultiplier": 1.5, "tick": true, "maxAmount": -1 })");
  EXPECT_EQ(wood.type, Resources::Wood);
  EXPECT_EQ(wood.image.at(0).type, ImageTypes::Icon);
  // The text is hashed into a number, and the case of its letters makes no difference to it.
  EXPECT_EQ(wood.image.at(0).crc, CRCUtils::GenerateInt("RESOURCE_WOOD"));
  EXPECT_EQ(wood.premiumCostMultiplier, 1.5f);
  EXPECT_TRUE(wood.tick);
  EXPECT_EQ(wood.maxAmount, -1);

  auto player = Read<Server::Player>(R"({ "ftueTypesCompleted": ["OnRails", "CreatePlayer"],
                                          "cityLocation": { "y": 2 }, "lastActiveTime": 1700000000000 })");
  EXPECT_EQ(player.ftueTypesCompleted, (std::vector{FTUETypes::OnRails, FTUETypes::CreatePlayer}));
  EXPECT_EQ(player.cityLocation->y, 2);
  // Too large for 32 bits, so this fails if the number is narrowed on its way.
  EXPECT_EQ(player.lastActiveTime, 1'700'000'000'000);
  EXPECT_EQ(Read<Server::AuthResponse>(R"({ "accountType": "Full" })").accountType,
            Server::AccountType::Full);
}

TEST(MessageFile, FilesOfItsFolderContinueItsLists) {
  const std::filesystem::path folder = testing::TempDir() + "message";
  std::filesystem::create_directories(folder);
  // Written before a.json although its Forest is expected last: the files are taken in order of
  // their names, not of their making.
  std::ofstream(folder / "b.json") << R"({ "terrain": [{ "type": "#Forest" }] })";
  std::ofstream(folder / "a.json") << R"({ "terrain": [{ "type": "Lava" }] })";
  auto all = Read<Server::UpdateGameDefinitions>(R"({ "terrain": [{ "type": "Water" }] })");
  // Goes before the first assertion, as a folder left behind would add its terrain to whatever
  // message.json is read next.
  std::filesystem::remove_all(folder);
  ASSERT_EQ(all.terrain.size(), 3u);
  EXPECT_EQ(all.terrain[0].type, Terrains::Water);
  EXPECT_EQ(all.terrain[1].type, Terrains::Lava);
  // A leading # stands for the hash of the name behind it.
  EXPECT_EQ(all.terrain[2].type, Terrains(CRCUtils::GenerateInt("Forest")));
}

TEST(MessageFile, MistakesAreNamed) {
  struct Case {
    const char *json, *told;
  } cases[] = {
      {"{", "message.json"},
      {"[]", "expected { } for Player"},
      {R"({ "nmae": "x" })", "Player has no field nmae"},
      {R"({ "cityLocation": 5 })", "expected { } for Coord"},
      {R"({ "power": [1] })", "power"},
      {R"({ "power": 99999999999 })", "power"},
      {R"({ "language": "Elvish" })", "language: Languages has no member Elvish"},
  };
  for (const auto& [json, told] : cases) {
    try {
      Read<Server::Player>(json);
      // Reached only if nothing was thrown; an exception of another type isn't caught here and
      // fails the test as well.
      ADD_FAILURE() << json;
    } catch (const ContentError& error) {
      EXPECT_NE(std::string(error.what()).find(told), std::string::npos) << error.what();
    }
  }
}

}  // namespace
