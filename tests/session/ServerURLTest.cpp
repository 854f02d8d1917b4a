/*
 * Runs ServerURL::LoadServerList against a small web server in the same process and checks which
 * environment it settles on. Start sets the answer, asks for the list and waits for the callback;
 * the results are then read from ServerURL's static fields and the cached file. The steps form one
 * chain: later ones begin with the root and the cache that earlier ones left, so their order
 * matters.
 */
#include "session/ServerURL.h"

#include <mutex>

#include "definitions/GameDefinitions.h"
#include "definitions/SettingDefinition.h"
#include "engine/platform/Files.h"
#include "enums/GlobalSettings.h"
#include "session/pages/ServerURLView.h"
#include "support/EngineTest.h"
#include "support/HttpPeer.h"
#include "support/TestServer.h"

namespace {

/// Each start of the program finds what it asks the web for, or not.
class ServerURLTest : public EngineTest {
 protected:
  ServerURLTest() {
    Files::Write(folder / "settings.json",
                 R"({"authentication_ServerList": ")" + web_.Address() + "/list\"}");
    WriteContent("scenes/service.json",
                 R"({"objects": [{"name": "service", "components": {"CoroutineUtils": {}}}]})");
    Load("service");
  }

  void Start(const HttpAnswer& answer, bool anew = false) {
    {
      // Released before the list is asked for: Answer takes the same mutex, and holding it through
      // the wait would block the reply.
      std::lock_guard lock(mutex_);
      answer_ = answer;
    }
    bool isLoaded = false;
    ServerURL::LoadServerList({kNoOwner, [&] { isLoaded = true; }}, anew);
    EXPECT_TRUE(TestServer::WaitUntil([&] { return isLoaded; }));
  }
  std::string Cached() const { return Files::Read(folder / "AuthServerList").value_or(""); }

 private:
  HttpAnswer Answer() {
    std::lock_guard lock(mutex_);
    return answer_;
  }
  std::mutex mutex_;
  HttpAnswer answer_;
  // Declared last, so it is destroyed before the mutex and the answer that its handler uses.
  HttpPeer web_{[this](const HttpRequest&) { return Answer(); }};
};

TEST_F(ServerURLTest, PlayersStayInTheirEnvironment) {
  auto listOf = [](const std::string& defaultOfA, const std::string& defaultOfB) {
    return R"({"a": {"name": "Ash", "url": "https://ash", "forum": "https://ash/forum")" +
           defaultOfA + R"(}, "b": {"name": "Birch", "url": "https://birch", "forum": "f")" +
           defaultOfB + "}}";
  };
  const std::string first = listOf("", R"(, "default": false)");  // that it is there, counts
  const std::string second = listOf(R"(, "default": true)", "");

  // A 404 with a usable body, an array in place of an object, and an entry without a url: each
  // must leave root and cache empty.
  for (const HttpAnswer& bad : {HttpAnswer{404, first}, HttpAnswer{200, "[]"},
                                HttpAnswer{200, R"({"a": {"name": "Ash"}})"}}) {
    Start(bad);
    EXPECT_FALSE(ServerURL::ServerURLListValid) << bad.body;
    EXPECT_EQ(ServerURL::ServerRoot + Cached(), "") << bad.body;
  }
  Start({200, first});
  EXPECT_TRUE(ServerURL::ServerURLListValid);
  EXPECT_EQ(ServerURL::ServerRoot, "https://birch");
  EXPECT_EQ(Cached(), first);

  Start({200, second});
  // With a list already cached, the callback may come before the new one is stored, so the file is
  // awaited.
  EXPECT_TRUE(TestServer::WaitUntil([&] { return Cached() == second; }));
  EXPECT_EQ(ServerURL::ServerRoot, "https://birch");

  Start({200, second}, /*anew=*/true);
  EXPECT_EQ(ServerURL::ServerRoot, "https://birch") << "it is still there";

  // One that has left the list may still work: only whom it does not let in goes elsewhere.
  const std::string without = R"({"a": {"name": "Ash", "url": "https://ash", "default": true,
    "forum": "https://ash/forum"}})";
  // The first start still finds Birch in the cached list, the second finds a cache without it; the
  // root stays both times.
  for (int starts = 0; starts < 2; ++starts) {
    Start({200, without});
    EXPECT_TRUE(TestServer::WaitUntil([&] { return Cached() == without; }));
    EXPECT_EQ(ServerURL::ServerRoot, "https://birch");
  }
  Start({404, ""}, /*anew=*/true);
  EXPECT_TRUE(ServerURL::ServerURLListValid);
  EXPECT_EQ(ServerURL::ServerRoot, "https://birch");
  // Now a fresh list arrives without Birch, where the 404 above brought none, so the root moves to
  // Ash, the default.
  Start({200, without}, /*anew=*/true);
  EXPECT_EQ(ServerURL::ServerRoot, "https://ash");
  EXPECT_EQ(ServerURL::CurrentEnvironment, "a");

  GameDefinitions::AllGlobalSettingDefinitions.Set(
      GlobalSettings::NewsSiteUrl,
      New<SettingDefinition>(Server::Settings{.value = "https://news"}));
  WriteContent("scenes/view.json",
               R"({"objects": [{"name": "view", "components": {"ServerURLView": {}}}]})");
  ASSERT_EQ(Load("view"), "");
  const auto& view = *Scenes::FindFirst<ServerURLView>();
  // The root with a path added; the forum comes from the list's entry.
  EXPECT_EQ(*view.AuthenticationServerURL, "https://ash/auth/token");
  EXPECT_EQ(*view.ForumsURL, "https://ash/forum");
  EXPECT_EQ(*view.NewsURL, "https://news");
}

}  // namespace
