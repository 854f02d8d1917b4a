/*
 * Runs the client against a world in the same process and disturbs the line between them: it is
 * cut or closed, or answers are held back, refused or replaced. Waiting is done by running frames
 * until a condition holds, so a disturbance has to be set up before the step that it should meet.
 * A counter of shutdowns tells a line that was mended within the session from a session that ended
 * and began anew. The later fixture adds a slow host for bundles, so that the line can be lost
 * between login and game.
 */
#include "session/GameSequence.h"

#include "SessionTest.h"
#include "engine/widgets/InputField.h"
#include "enums/ErrorTypes.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/SquadMovementState.h"
#include "model/entities/EntityState.h"
#include "model/gifts/GiftState.h"
#include "protocol/Alliance.h"
#include "protocol/Assets.h"
#include "protocol/Chat.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Equipment.h"
#include "protocol/Player.h"
#include "protocol/Reports.h"
#include "protocol/Resources.h"
#include "session/ConnectToServer.h"
#include "support/HearsAnswers.h"
#include "world/game/Gifts.h"
#include "world/game/Players.h"

namespace {

class GameSequenceTest : public SessionTest {
 protected:
  GameSequenceTest() {
    SessionEvents::_onShutdown += {kNoOwner, [this] { ++ends; }};
  }

  /// Until the player's data is asked for, which the server does not answer before Release.
  void StartLogin() {
    // Held before Start, otherwise the answer could be gone before the test gets to its cut.
    world.game.Hold<Server::RequestInitialData>();
    Start();
    // Remembers a hit, because Take uses up the message it finds and a second look would miss it.
    bool isAsked = false;
    ASSERT_TRUE(
        Until([&] { return isAsked = isAsked || world.game.Take<Server::AssetListRequest>(); }));
    Frames(20, 0.05);
    // Makes sure that a request is still unanswered, so that the caller's cut really falls within
    // the login.
    ASSERT_GT(GameServer4X::Connection()->GetClient().NoofPendingAcks(), 0);
  }

  /// From now on; the client has none of it yet.
  void Offer(Server::AssetList list, const std::string& hash = "of this test") {
    // A list with a path of its own keeps it, which the slow host further down relies on.
    if (list.downloadPath.empty()) {
      list.downloadPath = world.WebUrl() + BundleHost::kFolder;
    }
    list.hash = hash;
    // A client that names the current hash gets an empty list, meaning nothing new. Another Offer
    // under a different hash therefore makes it load again. The list is captured by value as the
    // handler is called long after this method has returned.
    world.game.On<Server::AssetListRequest>([list](auto& client, const auto& request) {
      client.Push(request.hash == list.hash ? Server::AssetList() : list);
    });
  }

  // Counts shutdowns of the session. Where a test expects 0, the break has to be mended without
  // the session ending.
  int ends = 0;
};

TEST_F(GameSequenceTest, ACutWithinTheLoginIsMended) {
  StartLogin();
  world.game.Cut();
  Frames(20, 0.05);
  // Released only after the cut, so it is the login on the next line that gets the answer.
  world.game.Release();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(ends, 0);
}

// The player goes on in the game while the line is away, also when it breaks once more.
TEST_F(GameSequenceTest, DialogsOpenWhileTheLineIsAway) {
  Start();
  ASSERT_TRUE(EntersGame());
  world.game.Cut();
  ASSERT_TRUE(Until([] { return !DialogSystem::ReadyToShow(); }))
      << "the initial data is asked for";
  // Dialogs not being ready marks the middle of the new login, and the second cut is meant to fall
  // there.
  world.game.Cut();
  ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  // Clears whatever is open, so that the page found below is the one shown here.
  DialogSystem::CloseAllPages(true);
  DialogSystem::ShowPage({Page::s_dialog_quests});
  Frames(10, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::s_dialog_quests);
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(EntersGame());
}

TEST_F(GameSequenceTest, WhatTheServerTellsBeforeThePlayersRecordCounts) {
  // Replaces the whole answer of the server to fix its order: stock, alliance and equipment come
  // before the player's own record, which is sent last.
  world.game.On<Server::RequestInitialData>([this](auto& client, const auto&) {
    client.Push(world.Read<Server::UpdateGameDefinitions>("definitions"));
    // Two stocks in a row show that the later one counts: 100 is replaced by 500, not added to it.
    for (const int gold : {100, 500}) {
      client.Push(Server::UpdatePlayerResources{
          .resources = {{.type = Resources::Gold, .amount = gold}}, .resetMissing = true});
    }
    client.Push(Server::AllianceInfo{
        .alliance = Server::Alliance{.allianceId = "a1", .members = {{.playerId = "1"}}}});
    client.Push(Server::UpdateEquippedState{});
    client.Push(Server::InitialDataRequestResponse());
    client.Push(Server::UpdatePlayerData{.players = {world.Shared<Players>().Me()}});
  });
  // Read inside the event, since a stock that became right a little later would hide the mistake.
  int gold = 0;
  SessionEvents::_onGameEntered +=
      {kNoOwner, [&] { gold = PlayerState::StockOf(Resources::Gold); }};
  Start();
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(gold, 500) << "when the game begins";
  EXPECT_TRUE(AllianceState::me);
}

TEST_F(GameSequenceTest, ARefusalOfThePlayersDataIsToldAndTheNextAttemptFollows) {
  world.game.Refuse<Server::RequestInitialData>(int(ErrorTypes::ALLIANCE_NOT_FOUND));
  Start();
  // Take gives at most one request per look, so the sum stops at exactly 2: the refused attempt
  // and the one after it.
  int asked = 0;
  EXPECT_TRUE(
      Until([&] { return (asked += bool(world.game.Take<Server::RequestInitialData>())) == 2; }));
  EXPECT_GT(ends, 0);
}

// In the game the player reads it first.
TEST_F(GameSequenceTest, AnErrorOfTheServerIsToldAndTheNextAttemptFollows) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Sent without a message at first, which makes the client fall back on a general text.
  Server::SimpleStatus error{.statusCode = Server::StatusCode::InvalidRequest};
  world.game.Push(error);
  ASSERT_TRUE(Shows(Page::s_dialog_general_info));
  EXPECT_THAT(*TextOf("info")->text, testing::HasSubstr("went wrong")) << "it has said no more";
  EXPECT_EQ(ends, 0);
  // Held before the dialog is closed, as closing it starts the new login and that should stay on
  // the loading page.
  world.game.Hold<Server::RequestInitialData>();
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Reaches(Page::s_menu_loading_page));

  const Client& line = GameServer4X::Connection()->GetClient();
  // The next error needs a line to travel on, so the test waits for the new one.
  ASSERT_TRUE(Until([&] { return line.ConnectionState() == WebSocket::State::Connected; }));
  // The count of openings is taken before the error is pushed. If it grows afterwards, the client
  // has tried once more.
  const int before = line.Openings();
  // This time the error has words of its own, and they have to appear on the loading page instead
  // of in a dialog.
  error.message = Server::OptionallyLocalisedString{.content = "The moor has flooded"};
  world.game.Push(error);
  EXPECT_TRUE(Until([&] { return TextOf("problem")->text->find("flooded") != std::string::npos; }));
  EXPECT_TRUE(Until([&] { return line.Openings() > before; }));
  world.game.Release();
  EXPECT_TRUE(EntersGame());
}

TEST_F(GameSequenceTest, MaintenanceIsToldAndWaitedFor) {
  StartLogin();
  // Set before the close, so that the very next login is already turned away. The two codes differ
  // to show that the text follows the latest one.
  world.closesLogins = 4006;
  world.game.Close(4005);
  for (const char* code : {"Onyx", "Stone"}) {
    EXPECT_TRUE(Until([&] { return TextOf("problem")->text->find(code) != std::string::npos; }));
  }
  // Being turned away for maintenance must not cost the player the account's token.
  EXPECT_FALSE(Account().AccessToken.empty());
  world.closesLogins = 0;
  world.game.Release();
  EXPECT_TRUE(EntersGame());
}

TEST_F(GameSequenceTest, WhoMakesAPlayerGoesOnWithThatAfterAPause) {
  WritePage("s_menu_initial_player_info");
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
  std::vector<Page> shown;
  // Listens from here on, so the pages shown before the pause do not count. The city map must not
  // even flash up for someone who has no player yet.
  MenuSystem::OnPageChanged += {kNoOwner, [&](Page page) { shown.push_back(page); }};
  BeAwayFor(TimeSpan::FromMinutes(5));
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  Frames(20, 0.05);
  EXPECT_EQ(std::ranges::count(shown, Page::s_menu_city_map), 0);
  GameSequence::Instance->CreatePlayer(HeroAvatars::Hero01, {});
  EXPECT_TRUE(EntersGame());
}

// It has not begun when the line is back, and nothing else would tell him.
TEST_F(GameSequenceTest, LostOrdersAreToldOfTogetherOnceTheLineIsBack) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Keeps the orders unanswered, so that they are open when the line is cut.
  world.game.Hold<Server::RequestEntityUpgrade>();
  // None, one and two orders: the expected number of dialogs is 0, 1 and 1, as two losses share a
  // single dialog.
  for (const int orders : {0, 1, 2}) {
    EntityState& city = *EntityState::Instance;
    for (int i = 0; i < orders; ++i) {
      city.RequestEntityUpgrade(city.EntitiesById[i == 0 ? "c1" : "c6"], false);
    }
    // An empty queue means that the orders have left the client. Those still in it would wait for
    // the next line and not be lost.
    ASSERT_TRUE(Until([] { return GameServer4X::Connection()->SendQueueSize() == 0; }));
    world.game.Cut();
    ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
    EXPECT_TRUE(DialogSystem::Empty());
    ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::PageCount(), std::min(orders, 1)) << "for " << orders << " orders";
    // The next round counts dialogs from zero.
    DialogSystem::CloseAllPages(true);
  }
}

// The client keeps what it has, so the world says again what it may not have heard.
TEST_F(GameSequenceTest, WhatWentWithACutIsGone) {
  Start();
  ASSERT_TRUE(EntersGame());
  GiftState& gifts = *GiftState::Instance;
  const Ref<Gift> gift = gifts.Gifts["g1"];
  // Cuts first and claims afterwards, so the world has carried out the claim but its answer finds
  // no line.
  world.game.On<Server::ClaimGift>([this](auto& client, const auto& request) {
    world.game.Cut();
    world.Shared<Gifts>().Claim(client, request);
  });
  gifts.ClaimGift(gift);
  EXPECT_TRUE(Until([&] { return !gifts.Gifts[gift->Id]; }));
  // The claimed gift has to go by itself. A list that was emptied as a whole would pass the check
  // above as well.
  EXPECT_FALSE(gifts.SortedGifts.empty());
  EXPECT_EQ(ends, 0);
}

// What is still missing then is fetched while the game is played.
TEST_F(GameSequenceTest, TheDownloadGoesOnAfterACut) {
  Server::AssetList list = world.bundles.List();
  // With 200 the game begins without waiting for these bundles, while tests further down use 60
  // and 100 for those that it waits for.
  for (Server::BundleInfo& bundle : list.bundles) bundle.bundlePriority = 200;
  Offer(list);
  // Stops the download at the moment of entry, to leave something for the time after the cut. The
  // assertion below makes sure that it did.
  SessionEvents::_onGameEntered +=
      {kNoOwner, [] { BundleDownload::Instance->StopAssetDownload(); }};
  Start();
  ASSERT_TRUE(EntersGame());
  ASSERT_FALSE(BundleDownload::Instance->HasDownloadedAllBundles());
  world.game.Cut();
  EXPECT_TRUE(Until([] { return BundleDownload::Instance->HasDownloadedAllBundles(); }));
  EXPECT_EQ(ends, 0);
}

// What was ordered while the line was away waits for it, however often that breaks.
TEST_F(GameSequenceTest, OrdersOutlastASecondCutWithinTheLogin) {
  Start();
  ASSERT_TRUE(EntersGame());
  // The login after the cut stalls here, which leaves time to give an order and to break the line
  // again.
  world.game.Hold<Server::RequestInitialData>();
  world.game.Cut();
  ASSERT_TRUE(Until([] { return !DialogSystem::ReadyToShow(); }));
  std::vector<int> statuses;
  GameServer4X::Send(Server::NotifyPlayerReportsChecked(),
                     {kNoOwner, [&](int, int status) { statuses.push_back(status); }});
  world.game.Cut();
  // Dialogs being ready again shows that the client has noticed the second cut. Releasing earlier
  // could let the first login finish.
  ASSERT_TRUE(Until([] { return DialogSystem::ReadyToShow(); }));
  world.game.Release();
  ASSERT_TRUE(EntersGame());
  EXPECT_TRUE(Until([&] { return !statuses.empty(); }));
  // Exactly one status, and it is 0: the order was answered once and not given up on the way.
  EXPECT_EQ(statuses, std::vector{0});
}

TEST_F(GameSequenceTest, AShortBreakLeavesTheDialogInWhichThePlayerWrites) {
  Start();
  ASSERT_TRUE(EntersGame());
  for (const char* written : {"", "Lamplighters"}) {
    DialogSystem::ShowPage({Page::s_dialog_alliance_create});
    TapOnceThere("found_alliance/field");
    Type(written);
    Hit(Key::Enter);
    world.game.Cut();
    ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
    ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
    Frames(20, 0.05);
    // The dialog should be gone when nothing was written and still be there when something was.
    EXPECT_EQ(DialogSystem::Empty(), *written == 0);
  }
  EXPECT_EQ(*The<InputField>("found_alliance/field").text, "Lamplighters");
}

// What opens by itself would lie over the loading page.
TEST_F(GameSequenceTest, AfterAFullReconnectDialogsWaitUntilTheGameIsBack) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Answers each request for the data with the demand for a full connect, so the client cannot get
  // past the loading page while the test looks.
  world.game.On<Server::RequestInitialData>([](auto& client, const auto&) {  // the data take long
    client.Push(Server::SimpleStatus{.statusCode = Server::StatusCode::FullConnect});
  });
  world.game.Cut();
  ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
  // Queued and not shown at once: it has to stay in the queue for the forty frames that follow.
  DialogSystem::EnqueuePage({Page::s_dialog_quests});
  Frames(40, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::None);
  EXPECT_EQ(*TextOf("percent")->text, "0 %") << "the bar begins anew";
}

// Whoever is cut off while the server gets a bundle that he needs comes back once he has it.
TEST_F(GameSequenceTest, ANewBundleIsWaitedForInTheMiddleOfTheGame) {
  Server::AssetList now = world.bundles.List();
  for (Server::BundleInfo& bundle : now.bundles) bundle.bundlePriority = 100;
  Server::AssetList before = now;
  // The client first learns of all bundles but the last. The second offer has another hash, so the
  // login after the cut finds one missing and must fetch it before the game goes on.
  before.bundles.pop_back();
  Offer(before, "old");
  Start();
  ASSERT_TRUE(EntersGame());
  Offer(now, "new");
  world.game.Cut();
  ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(ends, 0);
}

// Which is tried again and again.
TEST_F(GameSequenceTest, ABundleForLaterThatCannotBeHadLeavesThePlayerAlone) {
  Server::AssetList list = world.bundles.List();
  // An invented bundle that the world's host does not have, so its download fails however often it
  // is tried.
  list.bundles.push_back({.bundleName = "later",
                          .bundleHash = std::string(32, 'a'),
                          .bundlePriority = 900,
                          .sizeInBytes = 10});
  Offer(list);
  world.keepsSessions = false;
  Start();
  ASSERT_TRUE(EntersGame());
  DialogSystem::ShowPage({Page::s_dialog_quests});
  ASSERT_TRUE(Shows(Page::s_dialog_quests));
  while (world.game.Take<Server::AssetListRequest>()) continue;
  // Counts from zero after the loop above has used up the earlier requests. More than 2 means at
  // least three new attempts, all with the dialog still open.
  int requests = 0;
  EXPECT_TRUE(
      Until([&] { return (requests += bool(world.game.Take<Server::AssetListRequest>())) > 2; }));
  Frames(20, 0.05);
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), Page::s_dialog_quests);
  EXPECT_EQ(ends, 0);
}

TEST_F(GameSequenceTest, ThePlayerChoosesAmongWorlds) {
  WritePage("s_menu_landing_page");
  world.authentication.AddWorld("Second world", world.game.Url() + "/second");
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_landing_page));
  ASSERT_EQ(WorldServerManager::WorldServers.size(), 3u);
  ConnectToServer& row = SceneObject::New("row").Add<ConnectToServer>();
  for (const WorldServer& listed : WorldServerManager::WorldServers) {  // one is of another schema
    row.SetServer(listed);
    // Connecting to a world that does not fit must do nothing, which the page still being open
    // confirms.
    if (!*row.IsServerCompatible) row.Connect();
  }
  EXPECT_EQ(MenuSystem::CurrentlyOpenPage(), Page::s_menu_landing_page);
  row.SetServer(WorldServerManager::WorldServers.back());
  row.Connect();
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(*GameServer4X::ServerName, "Second world");

  // From then on it is his.
  GameSequence::Instance->ManualDisconnect(true);
  // Waits for the end of the old session first, or EntersGame could be satisfied by the game that
  // is just being left.
  EXPECT_TRUE(Until([this] { return ends > 0; }));
  EXPECT_TRUE(EntersGame());
  EXPECT_EQ(*GameServer4X::ServerName, "Second world");
}

// The next player would read what was said to this one.
TEST_F(GameSequenceTest, TheChatEndsWithTheSession) {
  Start();
  ASSERT_TRUE(EntersGame());
  // Two codes with which the server closes the line, and 0 for the player's own leaving.
  for (const int code : {4004, 4007, 0}) {
    ASSERT_TRUE(EntersChat());
    Hit(Key::Other);  // whoever plays comes back by himself
    // Keeps the message unanswered, so that it is still open when the session ends.
    world.chat.Hold<Chat::SendMessage>();
    std::vector<int> statuses;
    ChatState::Send(Chat::SendMessage{.roomId = "world", .message = "Hello"},
                    {kNoOwner, [&](int, int status) { statuses.push_back(status); }});
    // Both counts are taken before the end is brought about, since they have grown when it is
    // over.
    const int before = ends, logins = ChatState::Connection()->GetClient().Openings();
    code ? world.game.Close(code) : GameSequence::Instance->ManualDisconnect();
    ASSERT_TRUE(Until([&] { return ends > before; }));
    EXPECT_TRUE(ChatState::Instance->JoinedChatRooms.empty());
    EXPECT_TRUE(Until([&] { return !statuses.empty(); }));
    // The message is given up with -1. Sent later, it would go out under the next session.
    EXPECT_EQ(statuses, std::vector{-1});
    ASSERT_TRUE(EntersGame());
    EXPECT_TRUE(Until([&] { return ChatState::Connection()->GetClient().Openings() > logins; }));
  }
}

/// What the player needs first comes from a host of its own, which takes long.
class FirstDownloadTest : public GameSequenceTest {
 protected:
  // The host is a member and thus already running when its address is read here. Priority 60 makes
  // the game wait for all of the bundles.
  FirstDownloadTest() {
    Server::AssetList list = world.bundles.List();
    for (Server::BundleInfo& bundle : list.bundles) bundle.bundlePriority = 60;
    list.downloadPath = host.HttpUrl() + BundleHost::kFolder;
    Offer(list);
  }
  // Slowness ends first, since an answer that still waits in its loop would never return. The
  // client is then taken down while the host it loads from still exists.
  ~FirstDownloadTest() override {
    isSlow = false;
    ResetProcess();  // before the host ends
  }

  void LoseLine() {
    world.game.Cut();
    ASSERT_TRUE(Until([this] { return !IsLoggedIn(); }));
  }
  // The player's record is there and yet the loading page is open, so it is the download that the
  // game still waits for.
  void ReachDownload() {
    ASSERT_TRUE(Until([this] { return IsLoggedIn() && PlayerState::me; }));
    ASSERT_TRUE(Reaches(Page::s_menu_loading_page));
  }
  // Lets the waiting answers go and then checks what the game gets at its start: the city map as
  // home page and the one attack on its way, despite the lines lost before.
  void GetsAllOfTheGame() {
    isSlow = false;
    ASSERT_TRUE(EntersGame());
    EXPECT_EQ(MenuSystem::home, Page::s_menu_city_map) << "the way back";
    EXPECT_TRUE(Until([] { return SquadMovementState::Instance->IncomingAttacks.size() == 1; }))
        << "nobody tells him of the attack";
  }

  // Declared before the host and so destroyed after it, because its answers use both. They are
  // atomic as the answers run on another thread than the test, which changes isSlow meanwhile.
  std::atomic<bool> isSlow = true;
  std::atomic<int> requests = 0;
  WebSocketServer host{{.answer =
                            [this](const HttpRequest& request) {
                              // Counted before the wait, so the number tells of downloads begun,
                              // not of those finished.
                              ++requests;
                              while (isSlow)
                                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                              return world.bundles.Answer(request).value_or(HttpAnswer{404});
                            },
                        .certificate = world.certificate}};
};

// Nobody is in the game before it is over: the server begins anew with him.
TEST_F(FirstDownloadTest, ACutWithinItCostsNothingOfTheGame) {
  // The first round makes a player during the login, the second comes back with the one that was
  // made.
  world.isNewToPlayers = true;
  for (const char* player : {"who makes one", "who has one"}) {
    SCOPED_TRACE(player);
    Start();
    if (world.isNewToPlayers) {
      ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
      ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
      GameSequence::Instance->CreatePlayer(HeroAvatars::Hero01, {});
    }
    ReachDownload();
    LoseLine();
    GetsAllOfTheGame();
    // Has to be slow again before the next Start, or the download could be over before the line is
    // lost.
    isSlow = true;
    world.isNewToPlayers = false;
    Restart();
    std::filesystem::remove_all(folder);  // what was downloaded, too
    std::filesystem::create_directories(folder);
    // The folder has just been emptied, so it must be prepared anew before the client starts in
    // it.
    Prepare();
  }
}

// A login goes before what he has asked for.
TEST_F(FirstDownloadTest, WhoChoosesHisHeroWithoutALineMayLoseTheNextOne) {
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  ASSERT_TRUE(Until([this] { return IsLoggedIn(); }));
  LoseLine();
  // Chosen while the line is away, so the wish has to wait until the next login is through. That
  // line is then lost as well, during the download.
  GameSequence::Instance->CreatePlayer(HeroAvatars::Hero01, {});
  ReachDownload();
  LoseLine();
  GetsAllOfTheGame();
}

// Else a slow line would never end it.
TEST_F(FirstDownloadTest, GoesOnWithTheNextLine) {
  Start();
  for (int line = 0; line < 2; ++line) {
    // Still 1 in the second round: the request to the slow host outlives the lost line and is not
    // sent again.
    ASSERT_TRUE(Until([this] { return IsLoggedIn() && requests == 1; }));
    Frames(20, 0.05);
    LoseLine();
  }
  GetsAllOfTheGame();
  // As many requests as bundles, so neither of the two losses made the client load something
  // twice.
  EXPECT_EQ(requests, int(world.bundles.List().bundles.size())) << "each is fetched once";
}

}  // namespace
