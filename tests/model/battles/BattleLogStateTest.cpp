/*
 * Runs the client's store of battle logs against a game server inside the test. Logs arrive pushed
 * or as answers to requests, are held in memory and, where the id allows it, copied to files. A
 * request is answered from a matching copy if there is one, else by the server, with the log in
 * memory as a last resort. The later tests look at what a log is turned into: squads, entries for
 * a replay and the report dialog.
 */
#include "model/battles/BattleLogState.h"

#include <chrono>
#include <fstream>

#include "engine/platform/Files.h"
#include "enums/BattleLogColourTypes.h"
#include "enums/BattleLogInfoTypes.h"
#include "enums/BattleTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/Stats.h"
#include "model/MapPageTest.h"
#include "model/StateTest.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "model/squads/SquadState.h"
#include "protocol/Snapshots.h"
#include "texts/Language.h"

namespace {

using testing::ElementsAre;
namespace fs = std::filesystem;

class BattleLogStateTest : public StateTest {
 protected:
  static BattleLogState& State() { return *BattleLogState::Instance; }

  void Push(const std::string& id, const std::string& hash = "hash") {
    server.Push(Server::BattleLog{.id = id, .logHash = hash});
  }
  /// What the requester hears: the log's id, or "none". It takes a while where the server is asked.
  std::string Request(const std::string& id, bool fullLog = false) {
    // Stays empty until the callback runs, which tells an answer without a log ("none") from no
    // answer at all ("nothing").
    std::optional<std::string> heard;
    State().RequestBattleLog(id, fullLog, {kNoOwner, [&](const Ref<BattleLog>& log) {
                                             heard = log ? log->Id : "none";
                                           }});
    EXPECT_TRUE(Until([&] { return heard.has_value(); }));
    return heard.value_or("nothing");
  }
  // Waits for the answer, then empties the server's queue of log requests. Requests left over from
  // earlier steps count too, so a test that has made some must drain them first.
  bool AsksServer(const std::string& id, bool fullLog = false) {
    Request(id, fullLog);
    bool asked = false;
    while (world.game.Take<Server::RequestBattleLog>()) asked = true;
    return asked;
  }
  fs::path Copies() const { return folder / "battleLogs"; }
  // With an error code, the iterator of a missing folder equals the end iterator instead of
  // throwing, so no folder counts as no copies.
  int CopyCount() const {
    std::error_code missing;
    return int(std::distance(fs::directory_iterator(Copies(), missing), fs::directory_iterator()));
  }
};

// Thirteen ids with room for ten lose 1, 2 and 3. Had the second push of 1 moved it to the back,
// 2, 3 and 4 would have gone instead.
TEST_F(BattleLogStateTest, TheLastTenStay) {
  for (int i = 1; i <= 10; ++i) Push(std::to_string(i));
  Push("1");  // another copy, in the same place
  for (int i = 11; i <= 13; ++i) Push(std::to_string(i));
  std::vector<int> held;
  for (int i = 1; i <= 13; ++i) {
    if (State().GetBattleLog(std::to_string(i))) held.push_back(i);
  }
  EXPECT_THAT(held, ElementsAre(4, 5, 6, 7, 8, 9, 10, 11, 12, 13));
}

TEST_F(BattleLogStateTest, WhatTheDeviceHasIsNotAskedForAgain) {
  EXPECT_TRUE(AsksServer("forest"));
  EXPECT_FALSE(AsksServer("forest"));
  EXPECT_TRUE(AsksServer("forest", true)) << "a report has not all that happened";
  EXPECT_TRUE(State().GetBattleLog("forest")->Log);
  // Ending the session empties the memory but leaves the files, so the full request below is
  // answered from the copy.
  SessionEvents::_onShutdown();
  EXPECT_FALSE(State().GetBattleLog("forest"));
  EXPECT_FALSE(AsksServer("forest", true)) << "another session";
  EXPECT_TRUE(State().GetBattleLog("forest")->Log);

  Language::SetLanguage(LanguagePurpose::UI, Languages::German);
  ASSERT_TRUE(Until([&] { return !State().GetBattleLog("forest"); }));
  EXPECT_TRUE(AsksServer("forest")) << "in another language";
}

TEST_F(BattleLogStateTest, ALogIsKeptInTheLanguageInWhichItWasAskedFor) {
  world.game.Hold<Server::RequestBattleLog>();
  State().RequestBattleLog("forest", false);
  // The request has to be on its way before the language changes, or it would be made in German
  // and prove nothing.
  Frames(3, 0.1);
  Language::SetLanguage(LanguagePurpose::UI, Languages::German);
  world.game.Release();
  ASSERT_TRUE(Until([&] { return State().Status() == StateStatus::Idle; }));
  // Drains the requests made so far, which would make the next AsksServer true whatever the store
  // did.
  while (world.game.Take<Server::RequestBattleLog>()) {
  }
  EXPECT_TRUE(AsksServer("forest")) << "the copy is English";
  EXPECT_FALSE(AsksServer("forest"));
}

TEST_F(BattleLogStateTest, WhoeverAsksIsAnsweredThoughAListenerFails) {
  AsksServer("forest");
  bool fails = true;
  // The flag is cleared as it is read, so only the first call throws. The ask that meets the
  // failure is expected to reach the server despite the copy left by the earlier one, and still to
  // be answered. The ask after it is served from the copy again.
  BattleLogState::_onUpdateBattleLogState += {kNoOwner, [&] {
                                                if (std::exchange(fails, false)) {
                                                  throw std::runtime_error("a page's fault");
                                                }
                                              }};
  EXPECT_TRUE(AsksServer("forest"));
  EXPECT_FALSE(AsksServer("forest"));
}

TEST_F(BattleLogStateTest, ADamagedCopyIsAskedForAgain) {
  AsksServer("forest", true);
  const fs::path file = fs::directory_iterator(Copies())->path();
  const std::string whole = Files::Read(file).value();
  ByteBuffer old;
  WriteBody(Server::BattleLog{.id = "forest"}, old);  // of a version without hashes
  // An empty file, two stray bytes, a file cut in half and a well-formed body without a hash. Each
  // time the server must be asked, and its answer must restore the file byte for byte.
  for (const std::string& damaged : {std::string(), std::string("\xff\xff"),
                                     whole.substr(0, whole.size() / 2), std::string(old)}) {
    Files::Write(file, damaged);
    EXPECT_TRUE(AsksServer("forest", true)) << damaged.size();
    EXPECT_EQ(Files::Read(file), whole) << damaged.size();
  }
}

TEST_F(BattleLogStateTest, AnIdLeadsNowhereElse) {
  Push("log");
  ASSERT_EQ(CopyCount(), 1);
  const std::string secret = "secret";
  Files::Write(folder / "secret", secret);
  // Joined to the folder of copies, the first id would lead to battleLogs/x/../../secret, which is
  // the secret file, and an absolute id would replace the folder altogether. The third needs its
  // length, since it would otherwise end at the null character. Such logs are held in memory but
  // not written, so asking for them goes to the server.
  for (const std::string& id : {std::string("x/../../secret"), std::string("a\\b"),
                                std::string("a\0b", 3), std::string("/etc/x")}) {
    Push(id);
    EXPECT_TRUE(State().GetBattleLog(id)) << id;
    EXPECT_TRUE(AsksServer(id)) << id;
  }
  EXPECT_EQ(CopyCount(), 1);
  EXPECT_EQ(Files::Read(folder / "secret"), secret);
}

TEST_F(BattleLogStateTest, CopiesThatNobodyReadsAreDeletedAfterAWeek) {
  const auto write = [&](const char* name, int hours) {
    Files::Write(Copies() / name, "log");
    fs::last_write_time(Copies() / name,
                        fs::file_time_type::clock::now() - std::chrono::hours(hours));
  };
  // A week is 168 hours, so these two lie an hour on either side of the limit.
  write("old", 169);
  write("recent", 167);
  // Storing a new log is what clears out old copies, which leaves "recent" and "log".
  Push("log");
  EXPECT_FALSE(fs::exists(Copies() / "old"));
  EXPECT_TRUE(fs::exists(Copies() / "recent"));
  EXPECT_EQ(CopyCount(), 2);
}

// With nothing held and nothing found the answer is "none", a log in memory is used where the
// request brings nothing, and a lost connection leads to a new request instead of an empty answer.
TEST_F(BattleLogStateTest, ARequestThatFailsIsAnsweredWithWhatThereIs) {
  EXPECT_EQ(Request("unknown"), "none");
  Push("held", "");  // without a hash its copy does not count
  EXPECT_EQ(Request("held"), "held");

  world.game.Hold<Server::RequestBattleLog>();
  std::string heard;
  State().RequestBattleLog("forest", false, {kNoOwner, [&](const Ref<BattleLog>& log) {
                                               heard = log ? log->Id : "none";
                                             }});
  Frames(3, 0.1);
  EXPECT_EQ(State().Status(), StateStatus::Requesting);
  LoseLine();
  EXPECT_TRUE(Until([&] { return heard == "forest"; })) << "it is asked for again";
  EXPECT_EQ(State().Status(), StateStatus::Idle);
}

TEST_F(BattleLogStateTest, ALogHasWhatTheReplayNeeds) {
  Request("forest", true);
  const Ref<BattleLog> log = State().GetBattleLog("forest");
  EXPECT_EQ(log->TharnumId, "Local world");
  EXPECT_EQ(log->AttackerSquad->MapLocation, (Vector2{43, 27}));
  EXPECT_EQ(log->Stats[Stats::InitialSiege], 1000);
  ASSERT_TRUE(log->Log);

  // Troops go on from where the last strike left them, and only those hit who are there.
  std::map<std::pair<bool, SquadGridTypes>, float> troops;
  int strikes = 0;
  // Visits an entry's own casts before its children, so that each strike can be compared with the
  // previous one at the same place. It is a std::function because the lambda has to call itself.
  const std::function<void(const BattleLogEntry&)> follow = [&](const BattleLogEntry& entry) {
    for (const auto& cast : entry.skillCasts) {
      for (const auto& outcome : cast.outcomes) {
        if (!outcome.stat || outcome.stat->type != Stats::TroopCount) continue;
        const auto& target = *outcome.target;
        // A default attacker place means that the target stands on the defender's side. The side
        // is part of the key because both squads use the same grid places.
        const bool attacker = target.attackerSquadGridType != SquadGridTypes();
        const SquadGridTypes place =
            attacker ? target.attackerSquadGridType : target.defenderSquadGridType;
        const Ref<Squad>& squad = attacker ? log->AttackerSquad : log->DefenderSquad;
        EXPECT_TRUE(squad->SquadCards.ContainsKey(place));
        // Inserts only at the first strike on a place, which then compares equal to itself. Later
        // ones must start where the last ended: after a strike from 100 to 80, the next needs 80
        // as its figure before.
        const auto [at, isFirst] = troops.try_emplace({attacker, place}, outcome.stat->before);
        EXPECT_EQ(at->second, outcome.stat->before) << ++strikes;
        at->second = outcome.stat->after;
      }
    }
    for (const BattleLogEntry& child : entry.children) follow(child);
  };
  follow(*log->Log);
  EXPECT_GT(troops.size(), 2u);
}

TEST_F(BattleLogStateTest, StepsOfABattleAreWrittenAsWhatTheyAre) {
  using enum BattleLogInfoTypes;
  using Role = BattleLogColourTypes;
  struct Case {
    BattleLogInfoTypes type;
    BattleLogColourTypes role;
    Colour colour;
    TextAlignment alignment;
  };
  const Colour white;
  // The colour follows the role and the alignment follows the type. Error, Friend and Standard all
  // come out in the default colour.
  for (const Case& c :
       {Case{Round, Role::Heading, {1, 1, 0}, TextAlignment::UpperCentre},
        Case{RunStartupSkills, Role::Highlight, {0, 1, 0}, TextAlignment::UpperCentre},
        Case{RunBaseDefenses, Role::Error, white, TextAlignment::UpperCentre},
        Case{Damage, Role::Enemy, {1, 0, 0}, TextAlignment::UpperLeft},
        Case{Death, Role::Friend, white, TextAlignment::UpperLeft},
        Case{BattleLogInfoTypes(), Role::Standard, white, TextAlignment::UpperLeft}}) {
    const BattleLogEntry root(
        Server::BattleLogEntry{.children = {{.type = c.type,
                                             .colour = c.role,
                                             .output = {{.content = "written"}},
                                             .outputAnim = {{.content = "shown"}}}}});
    const BattleLogEntry& entry = root.children.at(0);
    EXPECT_EQ(entry.colour, c.colour) << int(c.role);
    EXPECT_EQ(entry.alignment, c.alignment) << int(c.type);
    EXPECT_EQ(entry.logMessage.ToString(), "written");
    EXPECT_EQ(entry.animationMessage.ToString(), "shown");
  }
}

TEST_F(BattleLogStateTest, SquadsFoughtWhereTheReportSays) {
  constexpr auto nest = Entities(77);
  // Both calls use the same id. The first log is kept by its Ref and must stay as it was when the
  // second arrives, or onMap would show the city too.
  const auto push = [&](Entities building) {
    server.Push(Server::BattleLog{
        .id = "log",
        .report = {{.battleLogReport = {{.mapLocation = {{.x = 7, .y = 9}},
                                         .cityEntity = building,
                                         .battleType = BattleTypes::MonsterNest}}}},
        .tharnumId = "Elsewhere"});
    return State().GetBattleLog("log");
  };
  const Ref<BattleLog> onMap = push({}), inCity = push(nest);
  EXPECT_EQ(onMap->TharnumId, "Elsewhere");
  // Checks both squads through pointers to members. On the map they have (7, 9) and no building,
  // in the city the building and a default location.
  for (const auto squad : {&BattleLog::AttackerSquad, &BattleLog::DefenderSquad}) {
    const Ref<Squad>& outside = (*onMap).*squad;
    const Ref<Squad>& inside = (*inCity).*squad;
    EXPECT_EQ(std::pair(outside->MapLocation, outside->CityEntity),
              std::pair(Vector2(7, 9), Entities()));
    EXPECT_EQ(std::pair(inside->MapLocation, inside->CityEntity), std::pair(Vector2(), nest));
  }
}

TEST_F(BattleLogStateTest, TheSquadsOfALogGoWithIt) {
  const std::size_t before = SquadState::Instance->Squads.size();
  server.Push(Server::BattleLog{.id = "empty"});  // not even its squads are told
  const std::string attacker = State().GetBattleLog("empty")->AttackerSquad->SquadId;
  EXPECT_TRUE(SquadState::Instance->Squads[attacker]);
  // Thirty more logs push the empty one out. Ten remain with two squads each, hence the 20 below.
  for (int i = 0; i < 30; ++i) Push(std::to_string(i));
  EXPECT_FALSE(SquadState::Instance->Squads[attacker]);
  EXPECT_EQ(SquadState::Instance->Squads.size(), before + 20);
}

class SharedBattleLogTest : public MapPageTest {};

TEST_F(SharedBattleLogTest, IsShownWithItsReport) {
  WritePage("s_dialog_battle_report", "Dialog");
  // Goes straight to the server, not through the store. The answer alone has to fill the store and
  // open the dialog.
  GameServer4X::Send(Server::RequestBattleLogSnapshot{.snapshotHash = "forest"});
  const auto* shown =
      Shown<BattleLogDisplayDialogParameters>(GuiPageIdentifier::s_dialog_battle_report);
  ASSERT_TRUE(shown);
  EXPECT_THAT(shown->logData->logIds, ElementsAre("forest"));
  EXPECT_TRUE(BattleLogState::Instance->GetBattleLog("forest"));
}

}  // namespace
