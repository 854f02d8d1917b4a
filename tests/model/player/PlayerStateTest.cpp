/*
 * Drives the client's store of player records from both ends: records are pushed at it, and the
 * requests it sends are counted, held back, refused or cut off before their answers. Players are
 * shared objects that later records change in place, so several tests keep one reference and read
 * it again after a push. Requests leave with later frames and not at the call, which is why the
 * tests step through frames or wait before they look at what was sent.
 */
#include "model/player/PlayerState.h"

#include "definitions/GameDefinitions.h"
#include "diagnostics/GameFacts.h"
#include "engine/platform/Files.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/FTUETypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/HeroAvatars.h"
#include "enums/Languages.h"
#include "enums/Privacy.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "model/StateTest.h"
#include "model/alliance/Subjugator.h"
#include "model/heroes/CraftingState.h"
#include "model/heroes/HeroInfo.h"
#include "model/notifications/NotificationState.h"
#include "model/player/VipState.h"
#include "protocol/Definitions.h"
#include "protocol/Heroes.h"
#include "protocol/Profile.h"
#include "protocol/Rankings.h"
#include "protocol/Resources.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"

namespace {

using testing::ElementsAre;
using testing::SizeIs;
using Requests = Server::RequestOtherPlayerDataMultiple;

class PlayerStateTest : public StateTest {};

TEST_F(PlayerStateTest, KnowsThePlayerAndWhatHeOwnsAfterTheLogin) {
  EXPECT_EQ(Me().Name(), "Aldis");
  EXPECT_EQ(Me().GetResourceCurrentAmount(Resources::Gold), 500);
  EXPECT_EQ(GameFacts::LocalPlayerId(), "1");
  EXPECT_EQ(GameFacts::LocalPlayersGold(), 500);
  SessionEvents::_onShutdown();
  EXPECT_FALSE(PlayerState::me);
  EXPECT_FALSE(PlayerState::GetPlayer("2", false));
  EXPECT_EQ(GameFacts::LocalPlayerId(), std::nullopt);
}

TEST_F(PlayerStateTest, AsksForOtherPlayersInBatches) {
  // The members are asked for after the login. Waiting until they are there and then emptying the
  // list of requests keeps them out of the batch sizes counted below.
  Until([] { return PlayerState::Players.size() > 1; });  // the alliance's members
  while (world.game.Take<Requests>()) continue;
  EXPECT_FALSE(PlayerState::GetPlayer("", true));
  EXPECT_FALSE(PlayerState::GetPlayer("p0", false));
  const Ref<Player> known = PlayerState::GetPlayer("8", true);
  // Player 8 and p1 to p119 make 120 ids. Asking for 8 again returns the same object and adds no
  // id, so the batches come to 50, 50 and 20.
  for (int i = 1; i < 120; ++i) PlayerState::GetPlayer("p" + std::to_string(i), true);
  EXPECT_EQ(PlayerState::GetPlayer("8", true), known);
  EXPECT_TRUE(known->NetworkBusy);

  std::vector<std::size_t> sizes;
  EXPECT_TRUE(Until([&] {
    while (auto request = world.game.Take<Requests>()) sizes.push_back(request->playerIds.size());
    return sizes.size() == 3 && !known->NetworkBusy;
  }));
  EXPECT_THAT(sizes, ElementsAre(50, 50, 20));
  EXPECT_EQ(known->Name(), "Ingrith");
  // An answer that leaves an id out still ends the wait for it, and asking again starts no new
  // request.
  EXPECT_FALSE(PlayerState::GetPlayer("p1", true)->NetworkBusy) << "nobody knows this one";

  // What the server calls outdated is asked for again, if the client has it.
  server.Push(Server::DirtyPlayers{.playerIds = {"8", "8", "unknown"}});
  EXPECT_TRUE(known->NetworkBusy);
  EXPECT_TRUE(Until([&] { return !known->NetworkBusy; }));
  EXPECT_THAT(server.Next<Requests>().playerIds, ElementsAre("8"));
}

TEST_F(PlayerStateTest, AsksAgainWhenTheConnectionBreaksBeforeTheAnswer) {
  world.game.Hold<Requests>();
  const Ref<Player> player = PlayerState::GetPlayer("8", true);
  // The request has to be on its way before the line is cut, or no answer would be lost; the
  // frames give it time to leave.
  Frames(10, 0.1);
  world.game.Cut();
  world.game.Release();
  EXPECT_TRUE(Until([&] { return !player->NetworkBusy; }));
  EXPECT_EQ(player->Name(), "Ingrith");
  EXPECT_EQ(PlayerState::GetPlayer("8", false), player);
}

TEST_F(PlayerStateTest, AReducedRecordLeavesWhatOnlyMattersToThePlayer) {
  const Server::Player full{
      .name = "Old",
      .playerId = "9",
      .allianceId = "a2",
      .heroInfo = Server::HeroInfo{.heroLevel = 12},
      .lastShameTime = 5000,
      .ftueTypesCompleted = {FTUETypes::OnRails},
      .mapTargetHighlights = {{.x = 3, .y = 4}},
      .hordeLevel = 7,
      .timezoneOffsetMinutes = 90,
      .equipment = {{.equipmentId = "helmet"}},
      .craftingState =
          Server::CraftingState{.currentJob = Server::ResourceAmount{}, .endDate = In(60)},
      .allianceMemberLevel = AllianceMemberLevels::Officer1};
  // The same record twice in one push must not double anything: the equipment stays at one piece.
  server.Push(Server::UpdatePlayerData{.players = {full, full}});
  const Ref<Player> player = PlayerState::GetPlayer("9", false);
  EXPECT_TRUE(player->IsCrafting);
  EXPECT_THAT(player->Equipment(), SizeIs(1));
  EXPECT_EQ(player->CityLocation, Vector2());

  // A record marked as limited replaces what others may see too, even with nothing, as with the
  // alliance it does not name. Private fields that it leaves at their defaults must not overwrite
  // the values of the full record.
  server.Push(
      Server::UpdatePlayerData{.players = {{.name = "New",
                                            .playerId = "9",
                                            .limitedData = true,
                                            .power = 5,
                                            .cityLocation = Server::Coord{.x = 8, .y = 9}}}});
  EXPECT_EQ(player->Name(), "New");
  EXPECT_EQ(player->Power, 5);
  EXPECT_EQ(player->CityLocation, (Vector2{8, 9}));
  EXPECT_EQ(player->AllianceId, "");
  EXPECT_EQ(player->LastShameTime, TimeUtils::FromUnixTime(5000));
  EXPECT_TRUE(player->HasCompletedTutorial(FTUETypes::OnRails));
  EXPECT_THAT(player->MapTargets, ElementsAre(Vector2{3, 4}));
  EXPECT_EQ(player->HordeLevelCompleted, 7);
  EXPECT_EQ(player->TimezoneOffset, TimeSpan::FromMinutes(90));
  EXPECT_THAT(player->Equipment(), SizeIs(1));
  EXPECT_TRUE(player->CraftingState->IsRunning());
  EXPECT_EQ(player->HeroInfo->HeroLevel, 12);

  // This one is not marked as limited, yet its horde level of 6 does not lower the 7 reached
  // before. The override name is shown in place of the name, which stays readable as the original.
  server.Push(Server::UpdatePlayerData{.players = {{.name = "New",
                                                    .playerId = "9",
                                                    .overrideName = "Craven",
                                                    .hordeLevel = 6,
                                                    .language = Languages::French}}});
  EXPECT_EQ(player->Name(), "Craven");
  EXPECT_EQ(player->OriginalName(), "New");
  EXPECT_EQ(player->HordeLevelCompleted, 7);
  EXPECT_EQ(player->LanguageChat, Languages::French);
}

TEST_F(PlayerStateTest, OnlyThePlayersOwnHeroRisesInPublic) {
  auto rise = [&](const std::string& id, int level) {
    const Server::Player record{.playerId = id, .heroInfo = Server::HeroInfo{.heroLevel = level}};
    server.Push(Server::UpdatePlayerData{.players = {record}});
    // The file need not exist yet. Levels such as 7777 are unlikely to turn up in it by chance, so
    // finding the digits means that the rise was reported.
    const std::string told = Files::Read(folder / "outside_services.txt").value_or("");
    return std::pair(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_hero_level_up),
                     told.find(std::to_string(level)) != std::string::npos);
  };
  // Gives player 8 a level to rise from; without it the next record would be his first and no rise
  // at all.
  rise("8", 3);
  EXPECT_EQ(rise("8", 7777), std::pair(false, false));
  EXPECT_EQ(rise("1", 8888), std::pair(true, true));
}

TEST_F(PlayerStateTest, ProfilesComeOnRequest) {
  server.Push(Server::UpdatePlayerData{.players = {{.playerId = "2", .hasBio = true}}});
  const Ref<Player> player = PlayerState::GetPlayer("2", false);
  int updates = 0;
  player->OnUpdated += {kNoOwner, [&] { ++updates; }};
  player->RequestBio();
  EXPECT_TRUE(Until([&] { return player->BioLoaded; }));
  EXPECT_THAT(player->Bio, testing::StartsWith("Keeper"));
  server.Next<Server::RequestBio>();
  player->RequestBio();
  Frames(3);
  EXPECT_FALSE(world.game.Take<Server::RequestBio>());

  updates = 0;
  for (int i = 0; i < 2; ++i) {
    // The sum is 2^32 + 7, of which the power keeps the low 32 bits, 7. The second push changes
    // nothing and so raises no update.
    server.Push(Server::RequestPlayerPowerBreakdownResult{
        .power = Server::PlayerPowerBreakdown{.city = (1LL << 32) + 3, .hero = 4},
        .playerId = "2"});
  }
  EXPECT_EQ(player->Power, 7);
  EXPECT_EQ(updates, 1);
}

TEST_F(PlayerStateTest, AsksForFiguresThatAreStaleAndOnlyOnce) {
  // Figures defined before would be counted in the lists below, which must hold just these four.
  GameDefinitions::PlayerStats.Clear();
  server.Push(Server::UpdateGameDefinitions{
      .stats = {{.type = Stats::Power, .privacy = Privacy::Tharnum},
                {.type = Stats::PlayerBattleVictories, .privacy = Privacy::Tharnum},
                {.type = Stats::ResourcesTraded, .privacy = Privacy::Alliance},
                {.type = Stats::Logins, .privacy = Privacy::Player, .push = true}}});
  server.Push(Server::UpdatePlayerData{.players = {{.playerId = "5", .allianceId = "a2"}}});
  Player& player = *PlayerState::GetPlayer("5", false);
  using Request = Server::RequestPlayerStats;
  // With the answer held back, the second call meets a request that is still open and must not add
  // another.
  world.game.Hold<Request>();
  EXPECT_THAT(player.GetStatList(true), SizeIs(2));  // what everybody may see
  player.GetStatList(true);
  Frames(3);
  world.game.Release();
  EXPECT_THAT(server.Next<Request>().statTypes,
              ElementsAre(Stats::Power, Stats::PlayerBattleVictories));
  EXPECT_TRUE(Until([&] { return player.GetStat(Stats::Power).Value == 7800; }));
  EXPECT_TRUE(Until(HearsAnswers()));
  // Figures stay fresh for ten minutes: after 599 seconds nothing is sent, at 601 both are asked
  // for again.
  Skip(599);
  player.GetStatList(true);
  Frames(3);
  EXPECT_FALSE(world.game.Take<Request>());
  Skip(2);
  player.GetStatList(true);
  EXPECT_THAT(server.Next<Request>().statTypes, SizeIs(2));

  EXPECT_THAT(Me().GetStatList(true), SizeIs(4));
  EXPECT_THAT(server.Next<Request>().statTypes, SizeIs(3));  // the fourth comes by itself
}

TEST_F(PlayerStateTest, ARefusedAvatarLeavesTheOldOne) {
  PlayerState& state = *PlayerState::Instance;
  std::vector<int> answers;
  int updates = 0;
  PlayerState::_onUpdateMe += {kNoOwner, [&] { ++updates; }};
  const Callback<void(int)> answered{kNoOwner, [&](int status) { answers.push_back(status); }};
  EXPECT_FALSE(PlayerState::HasPlayerSelectedAvatar());
  world.game.Refuse<Server::RequestSelectAvatar>();
  state.RequestSelectAvatar(HeroAvatars::Hero01, answered);
  state.RequestSelectAvatar(HeroAvatars::Hero02, answered);  // one at a time
  EXPECT_TRUE(Me().NetworkBusy);
  EXPECT_TRUE(Until([&] { return answers.size() == 1; }));
  // The accepted call brings two updates; the one turned away while it was open adds neither an
  // update nor an answer.
  EXPECT_EQ(updates, 2);
  EXPECT_TRUE(DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_general_info)) << "to say so";
  EXPECT_FALSE(PlayerState::HasPlayerSelectedAvatar());
  EXPECT_FALSE(Me().NetworkBusy);
  EXPECT_TRUE(state.IsUpToDate());

  // Accepts without pushing a record, so the new avatar below comes from the client's own doing.
  // The callback gets 0 for this success and got 1 for the refusal.
  world.game.On<Server::RequestSelectAvatar>([](auto&, const auto&) {});
  state.RequestSelectAvatar(HeroAvatars::Hero02, answered);
  EXPECT_TRUE(Until([&] { return answers.size() == 2; }));
  EXPECT_THAT(answers, ElementsAre(1, 0));
  EXPECT_EQ(Me().HeroInfo->HeroAvatar, HeroAvatars::Hero02);
}

TEST_F(PlayerStateTest, TheRecordOfAConquerorRefreshesWhatNamesHim) {
  auto subjugate = [&](const std::string& by, bool isPlayer) {
    PushMe([&](Server::Player& me) {
      me.subjugator = Server::Subjugator{.subjugatorId = by, .isPlayer = isPlayer};
      me.vassals = {{.vassalId = "7", .isPlayer = true}};
    });
  };
  subjugate("8", true);
  const Ref<Subjugator> subjugator = Me().Subjugator;
  EXPECT_TRUE(Until([&] { return subjugator->Name() == "Ingrith"; }));
  int refreshes = 0;
  // The subjugator reports through this event that it has to be shown anew. Getting the same
  // conqueror again is no change; the new record of player 8 is, which makes one.
  subjugator->NetworkBusy.Changed += {kNoOwner, [&] { ++refreshes; }};
  subjugate("8", true);
  EXPECT_EQ(Me().Subjugator, subjugator);
  server.Push(Server::UpdatePlayerData{.players = {{.name = "Ingrith II", .playerId = "8"}}});
  EXPECT_EQ(refreshes, 1);
  EXPECT_TRUE(subjugator->Equals(*PlayerState::GetPlayer("8", false)));
  EXPECT_EQ(Me().Vassals.at(0)->Name(), "");  // nobody asks for vassals

  // The same object now stands for an alliance, so its name comes from there and a later record of
  // player 8 no longer concerns it.
  subjugate("a2", false);
  EXPECT_TRUE(Until([&] { return subjugator->Name() == "Mirefolk"; }));
  refreshes = 0;
  server.Push(Server::UpdatePlayerData{.players = {{.playerId = "8"}}});
  EXPECT_EQ(refreshes, 0);
  subjugate("", true);
  EXPECT_FALSE(Me().IsSubjugated());
}

}  // namespace
