/*
 * Talks to a whole LocalWorld from outside, through its web, game and chat addresses, with a
 * client that shows messages as plain text. Logging in takes two steps: the web side gives a token
 * for the client credential, and the game side accepts it in an AuthRequest. Answers come before
 * the acknowledgement of their request, where "ack 2: 0" means that message 2 went well and "ack
 * 2: 1" that it didn't. Most tests compare exactly this sequence.
 */
#include "world/LocalWorld.h"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>
#include <set>

#include "PlainClient.h"
#include "engine/content/Bundle.h"
#include "enums/GlobalSettings.h"
#include "protocol/Chat.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Player.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "protocol/Squads.h"
#include "protocol/StringTable.h"
#include "protocol/Toasts.h"
#include "support/ContentFolder.h"
#include "support/LateNews.h"

using Json = nlohmann::json;
using namespace std::string_literals;
using testing::HasSubstr;

namespace {

class LocalWorldTest : public testing::Test {
 protected:
  PlainClient Connect(const std::string& url) { return {url, *world.certificate}; }

  // Opens a new connection for each form, so no call depends on what an earlier one left behind.
  HttpAnswer Post(const std::string& page, const std::string& form, const std::string& authorised) {
    return Connect(world.WebUrl())
        .Ask({"POST",
              page,
              form,
              {{"Authorization", authorised},
               {"Content-Type", "application/x-www-form-urlencoded"}}});
  }
  // A token needs both a complete form and the world's own client credential.
  std::string NewToken() {
    HttpAnswer answer = Post("/guest/login", "device_id=d&language=EnglishUS&region=en&platform=x",
                             world.authentication.clientCredential);
    return Json::parse(answer.body).at("access_token");
  }
  PlainClient LogIn() { return LogIn(NewToken()); }
  PlainClient LogIn(const std::string& token) {
    PlainClient client = Connect(world.game.Url());
    client.Upgrade();
    // This takes number 1, so tests number their own messages from 2 after logging in.
    client.Send(
        Server::AuthRequest{.AccessToken = token, .ProtoHash = std::string(Server::ProtoHash)}, 1);
    EXPECT_EQ(client.Next(), "AuthResponse");
    EXPECT_EQ(client.Next(), "ack 1: 0");
    return client;
  }

  // Gives a copy made under the lock, as the world may go on writing while a test reads.
  std::string Log() {
    std::lock_guard lock(mutex);
    return log;
  }

  std::mutex mutex;  // guards the next one
  std::string log;
  // Stands after the mutex and the log, so it is destroyed before them and can still write while
  // it shuts down.
  LocalWorld world{{.content = ContentFolder(), .log = [this](const std::string& line) {
                      std::lock_guard lock(mutex);
                      log += line + "\n";
                    }}};
};

TEST_F(LocalWorldTest, ListsItselfForThoseWhoLogIn) {
  auto settings = world.ClientSettings();
  // The setting holds a full address; without the world's own part the path remains, which is what
  // a request needs.
  std::string page = settings["authentication_ServerList"].substr(world.WebUrl().size());
  HttpAnswer list =
      Connect(world.WebUrl()).Ask({"GET", page, "", {{"Host", world.WebUrl().substr(8)}}});
  EXPECT_EQ(Json::parse(list.body).at("local").at("url"), world.WebUrl());

  Json worlds =
      Json::parse(Post("/serverlist", "version=1&build_code=7", "Bearer " + NewToken()).body);
  EXPECT_EQ(worlds["servers"][0]["path"], world.game.Url());
  EXPECT_EQ(worlds["servers"][0]["protoHash"], Server::ProtoHash);
}

TEST_F(LocalWorldTest, GivesAPlayerTheWholeFirstState) {
  PlainClient client = LogIn();
  client.Send(Server::SyncClocks{.clientTime = 5}, 2);
  EXPECT_EQ(client.Next(), "SyncClocks");
  auto clocks = ReadBody<Server::SyncClocks>(client.body);
  EXPECT_EQ(client.Next(), "ack 2: 0");
  EXPECT_EQ(clocks.clientTime, 5);
  // The server's time is in milliseconds and std::time in seconds, hence the division. Five
  // seconds are allowed for a slow machine.
  EXPECT_NEAR(clocks.serverTime / 1000, std::time(nullptr), 5);

  Server::RequestInitialData request;
  client.Send(request, 3);
  EXPECT_EQ(client.Next(), "StringTable") << "definitions have some of the texts";
  const auto texts = ReadBody<Server::StringTable>(client.body);
  EXPECT_GT(texts.strings.size(), 100u);
  EXPECT_EQ(client.Next(), "UpdateGameDefinitions");
  const auto definitions = ReadBody<Server::UpdateGameDefinitions>(client.body);
  // The address of the chat has to be the last of the global settings.
  EXPECT_EQ(definitions.globalSettings.back().value, world.chat.Url());
  EXPECT_EQ(client.Next(), "UpdatePlayerData");
  EXPECT_TRUE(ReadBody<Server::UpdatePlayerData>(client.body).players.at(0).isMe);
  std::set<std::string> states;  // of the features
  std::string next;
  // Stops at the acknowledgement too, so that a missing response fails the check below instead of
  // reading on without end.
  while ((next = client.Next()) != "InitialDataRequestResponse" && !next.starts_with("ack")) {
    states.insert(next);
  }
  EXPECT_TRUE(states.contains("UpdateBaseStates"));
  EXPECT_EQ(next, "InitialDataRequestResponse");
  EXPECT_EQ(client.Next(), "InitialChatLoginResponse");
  EXPECT_EQ(client.Next(), "ack 3: 0");

  // With the hash of the texts it has, the client gets no StringTable, and the definitions come
  // first.
  request.stringsHash = texts.hash;
  client.Send(request, 4);
  EXPECT_EQ(client.Next(), "UpdateGameDefinitions") << "the texts are known already";
}

TEST_F(LocalWorldTest, LogsWhatItHearsAndSaysButNoSecrets) {
  const std::string token = NewToken();
  LogIn(token);
  // Puts the token into the address as well as the header, the two places from which it might get
  // into the log. The log gives the page without its query.
  Post("/serverlist?access_token=" + token, "version=1&build_code=7", "Bearer " + token);
  EXPECT_THAT(Log(), HasSubstr("game: heard AuthRequest\ngame: said AuthResponse\n"));
  EXPECT_THAT(Log(), HasSubstr("POST /serverlist: 404\n"));
  EXPECT_THAT(Log(), Not(HasSubstr(token)));
}

TEST_F(LocalWorldTest, TellsWhatNobodyAnswers) {
  PlainClient client = LogIn();
  testing::internal::CaptureStderr();
  // A message without a handler is still acknowledged with 0, and the connection goes on as the
  // SyncClocks after it shows.
  client.Send(Server::Toast(), 2);
  EXPECT_EQ(client.Next(), "ack 2: 0");
  client.Send(Server::SyncClocks(), 3);
  EXPECT_EQ(client.Next(), "SyncClocks");
  // Compared as a whole, so the complaint must come once and SyncClocks must add nothing.
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "nobody answers Toast\n");
  EXPECT_THAT(Log(), HasSubstr("game: nobody answers Toast\n"));
}

TEST_F(LocalWorldTest, HandsOutTheBundlesItLists) {
  PlainClient client = LogIn();
  const auto listFor = [&](const std::string& hash) {
    client.Send(Server::AssetListRequest{.hash = hash}, 2);
    std::string next;  // on a slow machine the world has other news by then, too
    // A limit of 100 messages ends the search if no list comes, rather than letting it go on for
    // ever.
    for (int told = 0; told < 100 && next != "AssetList"; ++told) next = client.Next();
    EXPECT_EQ(next, "AssetList");
    return ReadBody<Server::AssetList>(client.body);
  };
  const Server::AssetList assets = listFor("");
  ASSERT_FALSE(assets.bundles.empty());
  // One connection serves for all the bundles, so the world must keep it open from one request to
  // the next.
  PlainClient web = Connect(world.WebUrl());
  for (const Server::BundleInfo& bundle : assets.bundles) {
    std::string address = assets.downloadPath + "/" + *bundle.bundleName + Bundle::kExtension;
    // The list gives full addresses, of which just the path is asked for.
    HttpAnswer answer = web.Ask({"GET", address.substr(world.WebUrl().size()), "", {}});
    EXPECT_EQ(answer.body.size(), std::size_t(bundle.sizeInBytes));
    EXPECT_TRUE(answer.body.starts_with("bundle " + *bundle.bundleHash + "\n"));
  }

  // With the hash of the present list the answer has an empty downloadPath, which tells the client
  // to keep what it has.
  EXPECT_EQ(listFor(assets.hash).downloadPath, "") << "nothing has changed";
}

TEST_F(LocalWorldTest, LetsThePlayerIntoTheChat) {
  using Chat::ConnectionError;
  struct Case {
    std::string token, protoHash;
    ConnectionError error;
  };
  const std::string protoHash(Chat::ProtoHash);
  // The second case fails for its token and the third for its hash although its token is good.
  // Each gets a fresh connection, since the InitRequest opens the talk.
  for (const auto& [token, hash, error] : {Case{NewToken(), protoHash, ConnectionError::NONE},
                                           Case{"", protoHash, ConnectionError::INVALID_AUTH},
                                           Case{NewToken(), "", ConnectionError::BAD_VERSION}}) {
    PlainClient client = Connect(world.chat.Url());
    client.Upgrade();
    client.Send(Chat::InitRequest{.accessToken = token, .protoHash = hash}, 1);
    EXPECT_EQ(client.Next(), "InitResponse");
    auto state = ReadBody<Chat::InitResponse>(client.body);
    EXPECT_EQ(state.error, error);
    // The player is sent along with success and left out with either error.
    EXPECT_EQ(state.player.has_value(), error == ConnectionError::NONE);
  }
}

TEST_F(LocalWorldTest, TurnsAwayWhatItCannotUnderstand) {
  const std::string known = world.authentication.clientCredential;
  // The pages share one form of refusal: status 400 and a code in "error". The second case has all
  // its fields, though empty ones, so it is the credential that is refused; the last has a proper
  // form but an unknown token.
  struct Case {
    std::string page, form, authorised, code;
  } cases[] = {
      {"/guest/login", "device_id=d", known, "invalid_request"},
      {"/guest/login", "device_id=d&language=&region=&platform=", "Basic x", "invalid_client"},
      {"/auth/token", "grant_type=nothing", known, "invalid_request"},
      {"/auth/token", "&&=&%&=x&", known, "invalid_request"},
      {"/account/forgot", "{", known, "invalid_request"},
      {"/serverlist", "version=1&build_code=7", "Bearer x", "invalid_grant"},
  };
  for (const auto& [page, form, authorised, code] : cases) {
    HttpAnswer answer = Post(page, form, authorised);
    EXPECT_EQ(answer.status, 400) << page << " " << form;
    EXPECT_EQ(Json::parse(answer.body)["error"], code) << page << " " << form;
  }
  // A path with ".." in it finds nothing, even where it would lead to a file beside the bundles.
  EXPECT_EQ(Connect(world.WebUrl()).Ask({"GET", "/bundles/../settings.json", "", {}}).status, 404);
  // The suffix s keeps the zero bytes. As a plain literal the first of these would end before it
  // began and be empty.
  for (const std::string& bytes : {"\0\1\2"s, "GET"s, std::string(100'000, 'x')}) {
    // No answer is checked here. That the world still stands shows in the connections made
    // afterwards.
    Connect(world.WebUrl()).Shout(bytes);
    Connect(world.game.Url()).Shout(bytes);
  }

  PlainClient client = Connect(world.game.Url());
  client.Upgrade();
  client.Send(Server::RequestSquads(), 1);
  // Before an AuthRequest a message is refused, but the connection stays open for another one.
  EXPECT_EQ(client.Next(), "ack 1: 1") << "nobody has logged in";
  // Too short for a packet, so there is no message to acknowledge and the connection is closed.
  client.Send("short");
  EXPECT_EQ(client.Next(), "close 1003");

  client = LogIn();
  client.Send("\1\0\0\0\5\0\0\0"s);
  EXPECT_EQ(client.Next(), "ack 2: 1") << "an unknown message";
  // Copied into a string of its own, because the Packet is gone at the end of this statement.
  std::string broken(std::string_view(Packet(Server::SyncClocks()).bytes));
  broken[4] = 7;
  // The kind of message is known this time, but its body ends in a stray byte and can't be read.
  // That costs the message and not the connection.
  client.Send(broken + "\x08");
  EXPECT_EQ(client.Next(), "ack 3: 1") << "a broken message";
  client.Send("\0\0\0\0\xFE\xFF\xFF\xFF\0\0\0\0"s);
  EXPECT_EQ(client.Next(), "close 1003") << "an acknowledgement of nothing";
}

TEST_F(LocalWorldTest, DoesWhatATestWants) {
  PlainClient client = LogIn();
  world.game.Push(Server::Toast());
  EXPECT_EQ(client.Next(), "Toast");
  // Nothing has been sent yet, so Take comes back empty instead of waiting.
  EXPECT_FALSE(world.game.Take<Server::AttackMoveSquad>());
  world.game.Refuse<Server::AttackMoveSquad>();
  client.Send(Server::AttackMoveSquad{.squadId = "s7"}, 2);
  EXPECT_EQ(client.Next(), "ack 2: 1");
  // A refused message is still kept for Take, so a test can look at what the client wanted.
  EXPECT_EQ(world.game.Take<Server::AttackMoveSquad>()->squadId, "s7");

  // Holds back the answer together with its acknowledgement. Message 4 overtakes it meanwhile, and
  // Release then sends both, still in their usual order.
  world.game.Hold<Server::SyncClocks>();
  client.Send(Server::SyncClocks(), 3);
  client.Send(Server::SquadCancelAction(), 4);
  EXPECT_EQ(client.Next(), "ack 4: 1");
  world.game.Release();
  EXPECT_EQ(client.Next(), "SyncClocks");
  EXPECT_EQ(client.Next(), "ack 3: 0");

  world.game.Close(4005);
  EXPECT_EQ(client.Next(), "close 4005");
  client = LogIn();
  // Sends just a part of the message and then breaks off, which the client sees as an end after 5
  // bytes.
  world.game.CutWithin(Server::Toast());
  EXPECT_EQ(client.Next(), "cut after 5");

  world.authentication.Refuse("/guest/login", "account_banned");
  // The refusal comes before any look at form or credential, both of which are empty here.
  EXPECT_EQ(Json::parse(Post("/guest/login", "", "").body)["error"], "account_banned");
}

TEST_F(LocalWorldTest, TellsNewsLaterWhenAskedTo) {
  PlainClient client = LogIn();
  // Collects answers up to and including last, and leaves out other news. If the connection closes
  // first it returns what it has, so the comparison fails instead of hanging.
  const auto hear = [&](const std::string& last) {
    std::string heard;
    for (std::string next; next != last && !next.starts_with("close");) {
      next = client.Next();
      // The world may have other news by then, too.
      const bool isAnswer = next == "Toast" || next == "TileListResponse" || next == "SyncClocks";
      if (isAnswer || next.starts_with("ack")) heard += next + ", ";
    }
    return heard;
  };
  // Pushes a toast, tells a second one to the world, and pushes the tile list last, so that the
  // order of arrival shows what has been put off.
  world.game.On<Server::SquadCancelAction>([this](PacketServer::Client& asking, const auto&) {
    asking.Push(Server::Toast());
    world.game.Tell(Server::Toast());
    asking.Push(Server::TileListResponse());
  });
  // Works for as long as it lives, here to the end of the test.
  const LateNews late;
  client.Send(Server::RequestInitialData(), 2);
  EXPECT_EQ(hear("ack 2: 0"), "ack 2: 0, ") << "with all that comes before it";
  client.Send(Server::SquadCancelAction(), 3);
  client.Send(Server::AttackMoveSquad{.squadId = "none"}, 4);
  client.Send(Server::SyncClocks(), 5);
  // The tile list counts as the answer and comes before its own acknowledgement, although it was
  // pushed last. Both toasts arrive after message 4 has been dealt with, but still before the
  // answer to message 5.
  EXPECT_EQ(hear("ack 5: 0"),
            "TileListResponse, ack 3: 0, ack 4: 1, Toast, Toast, SyncClocks, ack 5: 0, ");
}

/// Its player may register before he logs in anew.
TEST(AuthenticationTest, KnowsTheAccountsOfAnEarlierRun) {
  // Separate objects that share nothing but the secret, as two runs of the world would.
  Authentication earlier("secret");
  Authentication next("secret"), other("another");
  const std::string token = earlier.NewAccessToken();
  const int account = earlier.Accepts(token);
  // The account can be worked out from the token and the secret alone, so no list of accounts has
  // to be carried over.
  EXPECT_EQ(next.Accepts(token), account);
  // Accepting the token has made the account known here, so that a device can be added to it next.
  EXPECT_TRUE(next.Find(account));
  next.Recognise(account, "his phone");
  EXPECT_EQ(next.Find(account)->device, "his phone") << "as a guest he gets it back";
  EXPECT_EQ(next.clientCredential, earlier.clientCredential);
  // Zero means that the token isn't accepted. With another secret it belongs to nobody, and no
  // account is made for it.
  EXPECT_EQ(other.Accepts(token), 0);
  EXPECT_FALSE(other.Find(account));
}

}  // namespace
