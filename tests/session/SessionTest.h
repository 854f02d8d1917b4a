#pragma once

#include <gmock/gmock.h>

#include <mutex>

#include "assets/BundleDownload.h"
#include "diagnostics/native/StandIns.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/TrustedRoots.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Text.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/HeroAvatars.h"
#include "model/chat/ChatState.h"
#include "model/player/PlayerState.h"
#include "net/Client.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Session.h"
#include "saving/PropertyStore.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "session/LoadingPage.h"
#include "session/ServerURL.h"
#include "support/ContentFolder.h"
#include "support/TestServer.h"
#include "support/WidgetTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/MenuSystem.h"
#include "world/LocalWorld.h"
#include "world/News.h"

/// The program's own way into the game, with the whole local world over secure connections.
class SessionTest : public WidgetTest {
 protected:
  using Page = GuiPageIdentifier;

  /// The world's content may be another than the client's.
  explicit SessionTest(const std::filesystem::path& worldContent = ContentFolder())
      : world{{.content = worldContent, .log = [this](const std::string& line) { Note(line); }}} {
    Prepare();
  }
  ~SessionTest() override { ResetProcess(); }  // before the world ends

  void Prepare() {
    Screen::size = Vector2{1280, 720};
    Folders::content = ContentFolder();
    StandIns::Provide();
    Files::Write(folder / "trusted.pem", world.certificate->certificate);
    TrustedRoots::additional = folder / "trusted.pem";
    std::string settings;
    for (auto& [name, value] : world.ClientSettings()) {
      settings += (settings.empty() ? "{" : ",") + ("\"" + name + "\": \"" + value + "\"");
    }
    Files::Write(folder / "settings.json", settings + "}");
  }

  /// An empty page in place of the game's own.
  void WritePage(const std::string& name) {
    for (const auto& entry : std::filesystem::directory_iterator(ContentFolder())) {
      const auto link = folder / entry.path().filename();
      if (!std::filesystem::exists(link)) std::filesystem::create_symlink(entry.path(), link);
    }
    WriteContent("scenes/" + name + ".json", R"({"objects": [{"name": "page", "rect": {},
      "components": {"Canvas": {}, "CanvasGroup": {}, "GuiPage": {}}}]})");
  }

  void Start() {
    PropertyStore::Load();
    for (const char* scene : {"services", "boot"}) EXPECT_EQ(Load(scene), "");
    EXPECT_TRUE(Until([] { return bool(AuthenticationManager::Instance); }));
  }
  /// The next run of the program on the same device.
  void StartAnew() {
    Restart();
    Prepare();
    Start();
  }

  /// Time passes in steps, so that pauses are short, and stands still while the server is slow.
  bool Until(const std::function<bool()>& condition) {
    return TestServer::WaitUntil([&] {
      if (condition()) return true;
      Frames(1, IsServerSlow() ? 0 : News::AreOnTheirWay() ? 0.005 : 0.05);
      return condition();
    });
  }
  bool Reaches(Page page) {
    return Until([=] { return MenuSystem::CurrentlyOpenPage() == page; });
  }
  /// The dialog; None once all are closed.
  bool Shows(Page dialog) {
    return Until([=] { return DialogSystem::CurrentlyOpenPage() == dialog; });
  }
  bool IsLoggedIn() const {
    Handle<ServerConnection> connection = GameServer4X::Connection();
    return connection && connection->LoginComplete &&
           connection->GetClient().ConnectionState() == WebSocket::State::Connected;
  }
  bool EntersGame() {
    return Until([this] {
      return IsLoggedIn() && MenuSystem::CurrentlyOpenPage() == Page::s_menu_city_map;
    });
  }
  /// Which the chat's server answers at its own pace: no time passes meanwhile.
  bool EntersChat() {
    const auto isOnItsWay = [] {
      const Handle<ServerConnection> chat = ChatState::Connection();
      return chat && chat->GetClient().IsConnected();
    };
    return Until(isOnItsWay) &&
           TestServer::WaitUntil([] { return ChatState::Instance->LoginCompleted; });
  }
  /// The one that the player sees and can use, of several with that name or path.
  static Handle<SceneObject> UsableWidget(const std::string& path) {
    const std::size_t slash = std::min(path.find('/'), path.size());
    Handle<SceneObject> usable;
    Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
      if (object.name != path.substr(0, slash)) return false;
      Handle<SceneObject> named = &object;
      if (slash < path.size()) named = object.Find(path.substr(slash + 1));
      const Handle<Selectable> widget = named ? named->Get<Selectable>() : nullptr;
      const bool isGoing = widget && &CanvasGroup::TouchedAt(*widget) != named.get();
      if (widget && widget->CanBeUsed() && !isGoing) usable = named;
      return bool(usable);
    });
    return usable;
  }
  /// Once it rests: pages grow into their place, what they showed last goes again, and answers move
  /// what stands below them.
  void TapOnceThere(const std::string& name) {
    constexpr double kRestsFor = 0.5;
    Handle<SceneObject> widget;
    double since = 0;
    const auto rests = [&] {
      const Handle<SceneObject> now = GlobalSpinner::BlocksTouches() ? nullptr : UsableWidget(name);
      if (std::exchange(widget, now) != now) since = Clock::Time();
      return widget && Clock::Time() - since >= kRestsFor && !IsAnswering();
    };
    ASSERT_TRUE(Until(rests)) << name;
    Tap(*widget);
  }
  Handle<Text> TextOf(std::string_view name) {
    Handle<SceneObject> found;
    Scenes::VisitAll(SceneObject::Inactive::Skipped,
                     [&](SceneObject& root) { return bool(found = root.Find(name)); });
    return found ? found->Get<Text>() : Handle<Text>();
  }
  AuthenticationManager& Account() { return *AuthenticationManager::Instance; }
  /// As on a phone, where the program stands still meanwhile.
  void BeAwayFor(TimeSpan time) {
    Scenes::SetPaused(true);
    DateTime::SetUtcNow(DateTime::UtcNow() + time);
    Scenes::SetPaused(false);
  }

  /// What the web servers were asked, in order.
  std::vector<std::string> TakeRequests() {
    std::lock_guard lock(mutex_);
    return std::exchange(requests_, {});
  }
  /// Requests that the world does not know, and what the client could make nothing of.
  std::vector<std::string> TakeComplaints() {
    std::lock_guard lock(mutex_);
    return std::exchange(complaints_, {});
  }

 private:
  /// On a busy machine: the client would lose patience with it.
  bool IsServerSlow() {
    constexpr TimeSpan kPatience{5 * TimeSpan::kSecond};
    const Handle<ServerConnection> game = GameServer4X::Connection();
    if (!game) return false;
    const Client& client = game->GetClient();
    if (client.ConnectionState() == WebSocket::State::Connecting) return true;
    return game->LoginComplete ? client.LongestWaitingAck() > kPatience : IsAnswering();
  }
  /// And not by the test's wish.
  bool IsAnswering() {
    const Handle<ServerConnection> game = GameServer4X::Connection();
    return game && game->GetClient().NoofPendingAcks() > 0 && !world.game.IsHolding();
  }
  void Note(const std::string& line) {
    std::lock_guard lock(mutex_);
    if (line.starts_with("GET") || line.starts_with("POST")) requests_.push_back(line);
    for (const char* complaint : {"nobody answers", "fails to handle"}) {
      if (line.find(complaint) != std::string::npos) complaints_.push_back(line);
    }
  }
  std::mutex mutex_;
  std::vector<std::string> requests_, complaints_;

 protected:
  LocalWorld world;
};
