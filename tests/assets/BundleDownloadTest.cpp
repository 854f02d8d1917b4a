/*
 * Drives the client's bundle download against a local content host and a game server that never
 * answers. Start builds a client and asks for the asset list. Until lets frames pass and answers
 * that request with list, whereupon the ready handler picks the player's tier and starts the
 * download. Offer puts a bundle on the host and into list together, so both agree unless a test
 * breaks one of them. What happens collects as words in events, which must be emptied before
 * UntilComplete can wait for another round.
 */
#include "assets/BundleDownload.h"

#include <arpa/inet.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <mutex>

#include "assets/BundleDownloadProgress.h"
#include "assets/BundleInfos.h"
#include "assets/BundleRegistry.h"
#include "assets/LoadedBundles.h"
#include "core/LoadingScreen.h"
#include "diagnostics/native/StandIns.h"
#include "engine/bundles/BundleCache.h"
#include "engine/content/Assets.h"
#include "engine/objects/Template.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "support/EngineTest.h"
#include "support/HttpPeer.h"
#include "support/Outbox.h"

namespace {

using States = BundleDownload::DownloadStates;
using Login = ServerConnection::Login;

/// Gives the bundles out, and remembers which.
class ContentHost {
 public:
  std::map<std::string, std::string> files;
  // Runs for each file that exists, on the peer's thread and with mutex_ held. TakeAsked blocks
  // until it returns, so a test that makes it wait has to release it before asking what was
  // fetched.
  std::function<void(HttpPeer::Answer&)> spoil = [](HttpPeer::Answer&) {};

  std::string Address() const { return peer_.Address(); }
  // Empties the record as it reads it, so the next call reports later requests alone.
  std::string TakeAsked() {
    std::lock_guard lock(mutex_);
    return std::exchange(asked_, "");
  }

 private:
  HttpPeer::Answer Give(const HttpPeer::Request& request) {
    std::lock_guard lock(mutex_);
    // The text after the last slash counts, so /content/one.bundle and /moved/one.bundle both lead
    // to one.bundle and are noted as "one ". The note comes before the lookup, so a request that
    // ends in 404 is recorded too.
    std::string name = request.target.substr(request.target.rfind('/') + 1);
    asked_ += name.substr(0, name.find('.')) + " ";
    if (!files.contains(name)) return {404};
    HttpPeer::Answer answer{200, files.at(name)};
    spoil(answer);
    return answer;
  }

  std::mutex mutex_;
  std::string asked_;
  // Declared last, so it is built after the members that Give uses and destroyed before them.
  HttpPeer peer_{[this](const HttpPeer::Request& request) { return Give(request); }};
};

/// Takes connections and says nothing, so that what the client sends waits for the test.
class DeafServer {
 public:
  // The port is left at zero, so the system picks a free one and getsockname reads it back for
  // Address. Nothing accepts: the system itself completes the handshake for the waiting queue,
  // which is enough for the client to count as connected.
  DeafServer() {
    auto* address = reinterpret_cast<sockaddr*>(&address_);
    socklen_t size = sizeof address_;
    bind(socket_, address, size);
    listen(socket_, 1);
    getsockname(socket_, address, &size);
  }
  ~DeafServer() { close(socket_); }
  std::string Address() const {
    return "ws://127.0.0.1:" + std::to_string(ntohs(address_.sin_port));
  }

 private:
  int socket_ = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address_{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
};

/// Notes what the player is told.
struct Screen : LoadingScreen {
  bool IsLoaded() const override { return true; }
  void SetError(ConnectionErrors error) override { errors.push_back(error); }
  void SetProgress(float fraction, Strings) override { progress = fraction; }
  // Calls back at once, so that no step of the client waits for a change of page.
  void MoveToPage(Callback<void()> whenLoaded) override { whenLoaded(); }

  std::vector<ConnectionErrors> errors;
  // Below every real fraction, so it shows that no progress has been told yet.
  float progress = -1;
};

/// The client from its start on: the test is the game server, and a content host has the bundles.
class BundleDownloadTest : public EngineTest {
 protected:
  BundleDownloadTest() { Start(); }

  // Also serves as a restart in the middle of a test. The folder, host, list, screen and events
  // stay, so cached bundles and noted errors outlast it. The subscriptions are made anew and rely
  // on Restart dropping the old ones; otherwise each word would enter events twice.
  void Start() {
    Restart();
    Folders::persistentData = Folders::temporaryCache = folder;
    Folders::content = folder / "content";
    StandIns::Provide();
    LoadingScreen::Current = screen;
    SceneObject& services = SceneObject::New("services");
    services.Add<GameServer4X>().Connect(gameServer.Address(), "");
    download = &services.Add<BundleDownload>();
    // Stands for the rest of the client, which reacts to the list by naming the tier and starting
    // the download. It reads player when the event comes, so a test can still change it after
    // Start.
    BundleDownload::_onBundlesReadyToDownload += {kNoOwner, [this] {
                                                    events += "ready ";
                                                    download->DetermineBundleTierForPlayer(player);
                                                    download->StartAssetBundleDownload();
                                                  }};
    BundleDownload::_onPriorityDownloadComplete += {kNoOwner, [this] { events += "first "; }};
    BundleDownload::_onDownloadComplete += {kNoOwner, [this] { events += "all "; }};
    CurrentAssetList::LoadAssetListFromFile();
    download->LoadCachedAssetBundles();
    // The request stays in the outbox until Until or the test itself acknowledges it.
    download->RequestAssetList();
  }

  /// Each bundle holds a template of its own name.
  static Bundle::Packed Pack(const std::string& name, const std::string& tag = "") {
    // The name inside is x for each bundle, since lookups go by the file's name. The tag is what
    // changes the bytes and with them the version; an equal name and tag give the same version
    // again.
    return Bundle::Pack(
        {{"templates/" + name + ".json", R"({"name": "x", "tag": ")" + tag + "\"}"}});
  }
  // Offering a name again replaces its bytes on the host and its entry in list.bundles, so the
  // newest version is the one offered. The new entry goes to the end of the list.
  void Offer(Server::BundleInfo info, const std::string& tag = "") {
    std::string name = NameOf(info);
    auto [bytes, version] = Pack(name, tag);
    host.files[name + ".bundle"] = bytes;
    info.bundleHash = version.ToText();
    info.sizeInBytes = int(bytes.size());
    std::erase_if(list.bundles, [&](const auto& other) { return NameOf(other) == name; });
    list.bundles.push_back(info);
    list.assets.push_back({.bundleId = IdOf(info), .assetName = name});
    list.downloadPath = host.Address() + "/content";
    // Makes the hash differ from that of each earlier state of the list.
    list.hash += "+";
  }

  /// Lets frames pass, and answers requests for the asset list, until the condition holds.
  void Until(const std::function<bool()>& condition, double frame = 0.02) {
    // The limit is real time, while the frames carry game time. A pass is 0.02 game seconds and at
    // least a real millisecond, so a pause of one game second takes some 50 passes.
    auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition() && std::chrono::steady_clock::now() < limit) {
      if (Outbox::Size(Login::NotNeeded) > 0) {
        // Status 0 means success. The request is acknowledged before the list arrives, and its
        // time is kept so that tests can measure the pauses between tries.
        EXPECT_EQ(Outbox::Acknowledge(0, Login::NotNeeded), "AssetListRequest");
        requestTimes.push_back(Clock::Time());
        GameServer4X::_onAssetList(list);
      }
      Frames(1, frame);
      // Gives the host's thread real time to answer.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // A failure here leaves Until only; the test that called it goes on.
    ASSERT_TRUE(condition());
  }
  void UntilComplete() {
    // Looks at the end of events, so with an old "all " still there it would return before a
    // single frame.
    Until([this] { return events.ends_with("all "); });
  }
  static bool Loads(const std::string& name) {
    return bool(BundleRegistry::LoadAsset<Template>(CRCUtils::GenerateInt(name)));
  }

  DeafServer gameServer;
  ContentHost host;
  std::shared_ptr<Screen> screen = std::make_shared<Screen>();
  Server::AssetList list;
  BundleDownload* download = nullptr;
  std::optional<bool> player = false;  // one who is still in the tutorial
  std::string events;
  std::vector<double> requestTimes;
};

TEST_F(BundleDownloadTest, WhatIsNeededFirstComesFirstAndNothingComesTwice) {
  // Offered out of order on purpose. The fetches go by priority 2, 60, 120 and only then 1. The
  // first event comes between 60 and 120, when "first" can be loaded and "later" cannot.
  Offer({.bundleName = "later", .bundlePriority = 120});
  Offer({.bundleName = "boot", .bundlePriority = 1});
  Offer({.bundleName = "first", .bundlePriority = 60});
  Offer({.bundleName = "early", .bundlePriority = 2});
  bool firstWasThere = false;
  BundleDownload::_onPriorityDownloadComplete += {kNoOwner, [&] {
                                                    firstWasThere = Loads("first");
                                                    EXPECT_FALSE(Loads("later"));
                                                  }};
  UntilComplete();
  EXPECT_TRUE(firstWasThere);
  EXPECT_EQ(std::exchange(events, ""), "ready first all ");
  EXPECT_EQ(host.TakeAsked(), "early first later boot ");
  EXPECT_FALSE(Loads("boot")) << "it is for the next start";
  EXPECT_EQ(download->Figures().LowPriorityDownloadProgress(), 100);
  EXPECT_EQ(screen->progress, 1);

  // The first round answers with the full list. The line at the end of the loop empties it, so in
  // the second round the client has to work from the list it kept itself.
  for (const char* server : {"sends the same list", "knows that the client has it"}) {
    SCOPED_TRACE(server);
    Frames(1);  // writes the preferences
    Start();
    UntilComplete();
    EXPECT_EQ(host.TakeAsked(), "");
    EXPECT_TRUE(Loads("early") && Loads("first") && Loads("later"));
    EXPECT_EQ(std::exchange(events, ""), "ready first all ");
    list = {};
  }
}

TEST_F(BundleDownloadTest, ANewListBringsOnlyWhatHasChanged) {
  Offer({.bundleName = "same", .bundlePriority = 60});
  Offer({.bundleName = "changed", .bundlePriority = 60}, "old");
  UntilComplete();
  host.TakeAsked();
  // "old" and "new" are equally long, so the total stays the same only if the replaced version is
  // deleted.
  auto bytes = BundleCache::BytesInUse();

  events = "";
  Offer({.bundleName = "changed", .bundlePriority = 60}, "new");
  download->RequestAssetList();
  UntilComplete();
  EXPECT_EQ(host.TakeAsked(), "changed ");
  EXPECT_EQ(Assets::Find<Template>("changed")->Root().tag, "new");
  EXPECT_EQ(BundleCache::BytesInUse(), bytes) << "the old one has made way";

  events = "";
  // The bundles keep their versions and only the path differs, yet both are fetched again. Offer
  // is not used here, so the hash has to be changed by hand.
  list.downloadPath = host.Address() + "/moved";
  list.hash += "+";
  download->RequestAssetList();
  UntilComplete();
  EXPECT_EQ(host.TakeAsked(), "same changed ") << "what came from elsewhere does not count";
}

TEST_F(BundleDownloadTest, TheApplicationsOwnBundlesNeedNoHost) {
  Offer({.bundleName = "shipped", .bundlePriority = 10});
  Offer({.bundleName = "outdated", .bundlePriority = 10}, "new");
  // Packed like the offered one, so the versions match and no fetch is needed. The second has the
  // right name but another tag, hence another version, and must be fetched.
  Files::Write(BundleCache::ShippedFolder() / "shipped.bundle", Pack("shipped").bytes);
  Files::Write(BundleCache::ShippedFolder() / "outdated.bundle", Pack("outdated", "old").bytes);
  UntilComplete();
  EXPECT_EQ(host.TakeAsked(), "outdated ");
  EXPECT_TRUE(Loads("shipped"));
  EXPECT_EQ(Assets::Find<Template>("outdated")->Root().tag, "new");
}

TEST_F(BundleDownloadTest, BadDownloadsAreToldAndTriedAgain) {
  using Answer = HttpPeer::Answer;
  // One trouble for each try, in this order. They include a missing file, a broken-off answer, a
  // single flipped bit, and an intact bundle whose version is not the one in the list.
  const std::function<void(Answer&)> troubles[] = {
      [](Answer& answer) {
        answer = {404, "not here"};
      },
      [](Answer& answer) { answer.cut = true; },
      [](Answer& answer) { answer.body.back() ^= 1; },
      [](Answer& answer) { answer.body = Pack("one", "of another version").bytes; },
      [](Answer& answer) { answer.body = ""; },
  };
  Offer({.bundleName = "one", .bundlePriority = 60});
  std::atomic<std::size_t> tries = 0;
  host.spoil = [&](Answer& answer) {
    // The counter is atomic because this runs on the host's thread. Tries 0 to 4 meet a trouble;
    // try 5 is slow but good, and must not add a sixth error.
    std::size_t next = tries++;
    if (next < std::size(troubles)) return troubles[next](answer);
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // slow, and fine
  };
  UntilComplete();
  EXPECT_EQ(tries, std::size(troubles) + 1);
  EXPECT_EQ(screen->errors,
            std::vector(std::size(troubles), ConnectionErrors::AssetBundleDownloadFailed));
  EXPECT_TRUE(Loads("one"));
  // Each failure leads to a new list request, so there is one time per try. The size must be right
  // before the loop indexes it.
  ASSERT_EQ(requestTimes.size(), std::size(troubles) + 1);
  for (std::size_t i = 1; i < requestTimes.size(); ++i) {
    // The pauses grow by a second each time: between the third and fourth request about 3 seconds,
    // accepted from 2.1 to 3.9.
    EXPECT_NEAR(requestTimes[i] - requestTimes[i - 1], double(i), 0.9) << "pause " << i;
  }
}

/// As when the phone changes to another network.
TEST_F(BundleDownloadTest, ADownloadThatBringsNothingBeginsAnew) {
  Offer({.bundleName = "one", .bundlePriority = 60});
  std::atomic<bool> isCutOff = true;
  // The exchange makes the first answer alone silent. The client must notice by itself that
  // nothing arrives and ask again, without telling the player of an error.
  host.spoil = [&](HttpPeer::Answer& answer) { answer.silent = isCutOff.exchange(false); };
  UntilComplete();
  EXPECT_TRUE(Loads("one"));
  EXPECT_TRUE(screen->errors.empty());
}

TEST_F(BundleDownloadTest, NobodyIsTakenOutOfTheGameForWhatComesLater) {
  Offer({.bundleName = "first", .bundlePriority = 60});
  Offer({.bundleName = "later", .bundlePriority = 120});
  // The list still names the version of the real bytes, so the damaged ones are refused. The
  // priority download is over by then, which is why the screen hears of no error.
  std::string later = std::exchange(host.files["later.bundle"], "damaged");
  Until([this] { return BundleDownload::downloadState == States::DownloadFailed; });
  EXPECT_EQ(events, "ready first ");
  EXPECT_TRUE(screen->errors.empty());
  host.files["later.bundle"] = later;
  UntilComplete();
  EXPECT_TRUE(Loads("later"));
}

// It began while he chose his hero, when nothing of it was needed yet.
TEST_F(BundleDownloadTest, TheNewPlayerSeesHowFarTheRunningDownloadIs) {
  Offer({.bundleName = "one", .bundlePriority = 60});
  // Without a value the tier is not known yet, but the download starts all the same.
  player = {};
  std::atomic<bool> isAsked = false, goesOn = false;
  host.spoil = [&](HttpPeer::Answer&) {
    isAsked = true;
    while (!goesOn) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  };
  Until([&] { return isAsked.load(); });
  // Called while the host still holds the answer back. The running download must then count in
  // full as needed now, without being started a second time.
  download->DetermineBundleTierForPlayer(false);
  const DownloadFigures& figures = download->Figures();
  EXPECT_EQ(figures.CurrentDownloadSize, figures.OverallDownloadSize);
  goesOn = true;
  UntilComplete();
  EXPECT_EQ(host.TakeAsked(), "one ");
  EXPECT_EQ(screen->progress, 1);
}

TEST_F(BundleDownloadTest, AFullDeviceIsNoCrash) {
  Offer({.bundleName = "one", .bundlePriority = 60});
  Folders::temporaryCache = "/proc/none";  // has no room at all
  Until([this] { return !screen->errors.empty(); });
  EXPECT_EQ(screen->errors[0], ConnectionErrors::DeviceStorageEmpty);
  // The lack of room is noticed before anything is asked of the host.
  EXPECT_EQ(host.TakeAsked(), "");
  Folders::temporaryCache = folder;

  // The room ends while the file is written.
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // Writing past the limit raises SIGXFSZ, which by default ends the process. Ignored, it lets the
  // write fail with an error that the client can handle.
  auto oldHandler = std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit is lowered, to 10 bytes. The hard one stays, so the old value can be set
  // again without special rights.
  rlimit small{10, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  Until([this] { return screen->errors.size() == 2; });
  // The limit goes back before the signal handler; in the other order a late write could still end
  // the process.
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, oldHandler);
  EXPECT_EQ(screen->errors[1], ConnectionErrors::AssetBundleDownloadFailed);
  // The partly written file must not stay in the cache.
  EXPECT_EQ(BundleCache::BytesInUse(), 0);
  UntilComplete();
  EXPECT_TRUE(Loads("one"));
}

TEST_F(BundleDownloadTest, NamesDoNotLeadOutOfTheFolders) {
  Offer({.bundleName = "../../one", .bundlePriority = 60});
  // Offer has stored the bytes under the full name, but the host looks up the part after the last
  // slash. This second entry lets the download succeed, so the test sees where the bundle is put.
  host.files["one.bundle"] = Pack("../../one").bytes;
  Files::Write(BundleCache::ShippedFolder() / "data.bin", "abc");
  Files::Write(folder / "content/secret", "abc");
  // One plain name and three that point elsewhere. The download has to complete in spite of those
  // three.
  list.files = {{.fileName = "data.bin", .fileHash = "1"},
                {.fileName = "../secret", .fileHash = "1"},
                {.fileName = "/etc/hostname", .fileHash = "1"},
                {.fileName = "..", .fileHash = "1"}};
  UntilComplete();
  std::string stored = Files::Read(CurrentAssetList::LocalFolder() / "data.bin").value();
  // The stored file is longer than its source: 27 bytes stand before the three of the content and
  // one after, 31 in all.
  EXPECT_EQ(stored.size(), 3u + 28);
  EXPECT_EQ(stored.substr(27, 3), "abc");
  EXPECT_FALSE(std::filesystem::exists(folder / "secret"));
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    EXPECT_NE(entry.path().extension(), ".bundle") << entry.path();
  }
}

TEST_F(BundleDownloadTest, TheNextStartLoadsWhatTheListsNameAndTheDeviceHas) {
  for (const char* name : {"late", "soon", "dynamic"}) {
    Offer({.bundleName = name, .bundlePriority = 60, .isDynamic = name[0] == 'd'});
  }
  UntilComplete();
  Frames(1);
  // The four preferences are read side by side, line by line. Mixed line ends, an empty line, a
  // repeated name and a bundle that the device lacks must all be borne.
  Preferences::Set("CachedBundleNames", "late\nsoon\r\ndynamic\r\nmissing\n\nlate\n");
  std::string versions;
  for (const auto& bundle : CurrentAssetList::Get().bundles) versions += *bundle.bundleHash + "\n";
  Preferences::Set("CachedBundleChecksums", versions + std::string(32, 'a') + "\n\n");
  // The limit lies between the first two lines: "late" with 50 is loaded at the start, "soon" with
  // 49 is not.
  Preferences::Set("CachedBundlePriorities", "50\n49\n60\n60\n60\n60\n");
  Preferences::Set("CachedBundleDynamics", "False\nfalse\ntrue\nFalse\nFalse\nFalse\n");
  Frames(1);
  Start();
  // No frame has passed since Start, so whatever loads now comes from the cached lists and not
  // from a download.
  BundleRegistry::GenerateAssetLookup();
  EXPECT_TRUE(Loads("late"));
  EXPECT_FALSE(Loads("soon")) << "the download takes care of it";
  EXPECT_TRUE(Loads("dynamic"));
  EXPECT_TRUE(LoadedBundles::UnloadDynamicBundle("dynamic"));

  // Lists saved under another version do not count, so even "late" stays unloaded.
  Preferences::Set("CachedBundleVersion", "of another build");
  Frames(1);
  Start();
  BundleRegistry::GenerateAssetLookup();
  EXPECT_FALSE(Loads("late"));
}

TEST_F(BundleDownloadTest, ARequestThatFailsIsSentAgainWhileTheLineStands) {
  for (bool connected : {true, false}) {
    ASSERT_EQ(Outbox::Size(Login::NotNeeded), 1u);
    if (!connected) GameServer4X::Connection()->ForceDisconnect(false);
    // A status other than 0 means that the request has failed.
    Outbox::Acknowledge(1, Login::NotNeeded);
    EXPECT_EQ(BundleDownload::downloadState, States::DownloadFailed);
    // Four seconds pass without a new request, and the two that follow bring it if the connection
    // stands. The next round's first check sees it; after the disconnect none may come.
    Frames(4, 1);
    EXPECT_EQ(Outbox::Size(Login::NotNeeded), 0u);
    Frames(2, 1);
  }
  EXPECT_EQ(Outbox::Size(Login::NotNeeded), 0u);
}

TEST_F(BundleDownloadTest, PagesWaitForTheBundleOfTheirScene) {
  Offer({.bundleName = "s_menu_one", .bundlePriority = 60});
  Offer({.bundleName = "s_menu_two", .bundlePriority = 120});
  int one = CRCUtils::GenerateInt("s_menu_one"), two = CRCUtils::GenerateInt("s_menu_two");
  // Shows that the handler ran; otherwise its checks would be skipped unnoticed.
  bool asked = false;
  BundleDownload::_onPriorityDownloadComplete +=
      {kNoOwner, [&] {
         asked = true;
         EXPECT_TRUE(BundleDownload::IsSceneBundleReady(one));
         EXPECT_FALSE(BundleDownload::IsSceneBundleReady(two));
         // No bundle has the id 3. It never becomes ready, yet waiting for it ends at once, so a
         // page cannot hang on it.
         EXPECT_FALSE(BundleDownload::IsSceneBundleReady(3));
         EXPECT_FALSE(BundleDownload::WaitForSceneReady(two).condition());
         EXPECT_TRUE(BundleDownload::WaitForSceneReady(3).condition()) << "nobody will bring it";
         download->ValidateAssetPriority(*BundleRegistry::FindAssetInfo(one));
         EXPECT_TRUE(logged.empty());
         // This scene has priority 120 and so is not part of the first download; using it so early
         // is logged.
         download->ValidateAssetPriority(*BundleRegistry::FindAssetInfo(two));
         EXPECT_EQ(logged.size(), 1u);
       }};
  UntilComplete();
  EXPECT_TRUE(asked && BundleDownload::IsSceneBundleReady(two));
}

TEST_F(BundleDownloadTest, ViewsCountTheBundlesOfTheirTier) {
  Offer({.bundleName = "boot", .bundlePriority = 1});
  Offer({.bundleName = "one", .bundlePriority = 2});
  Offer({.bundleName = "two", .bundlePriority = 60});
  Offer({.bundleName = "three", .bundlePriority = 120});
  auto& view = SceneObject::New("view").Add<BundleDownloadProgress>();
  bool mainCameFirst = false;
  // The change to true is the one that matters: at that moment the rest must still be outstanding.
  view.MainBundlesLoaded.Changed += {kNoOwner, [&] {
                                       if (*view.MainBundlesLoaded) {
                                         mainCameFirst = !*view.AllBundlesLoaded;
                                       }
                                     }};
  UntilComplete();
  Frames(1);
  EXPECT_EQ(*view.TotalPriorityBundles, 1);
  // The loaded count is not bounded by the total: here it is 3 against 1.
  EXPECT_EQ(*view.LoadedPriorityBundles, 3);
  EXPECT_TRUE(mainCameFirst && *view.AllBundlesLoaded);
}

TEST_F(BundleDownloadTest, ATierIsCompleteThoughNothingFollowsIt) {
  // No bundle of a later tier exists whose start could mark the end of this one.
  Offer({.bundleName = "one", .bundlePriority = 2});
  auto& view = SceneObject::New("view").Add<BundleDownloadProgress>();
  UntilComplete();
  Frames(1);
  EXPECT_TRUE(*view.MainBundlesLoaded);
}

}  // namespace
