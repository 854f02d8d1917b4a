/*
 * Follows a crash log from the error to the service. While the program runs, CrashReporter turns
 * errors into files below "crashlogs", and at a later start it uploads them and deletes those that
 * the service accepted. The fixture plays the device, with fixed facts, a fake native class and a
 * settings file that holds the service address. Calling Start again acts as a new run over the
 * same folder, so files outlive a run and memory does not.
 */
#include "diagnostics/CrashReporter.h"

#include <gmock/gmock.h>

#include <chrono>
#include <mutex>
#include <thread>

#include "diagnostics/GameFacts.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/DateTime.h"
#include "engine/objects/NativeClass.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "enums/GuiPageIdentifier.h"
#include "support/EngineTest.h"
#include "support/HttpPeer.h"

namespace {

class CrashReporterTest : public EngineTest {
 protected:
  CrashReporterTest() { Start(); }

  /// A new run of the program, with the files of the last.
  void Start(const std::string& service = {}) {
    Restart();
    Folders::persistentData = folder;
    // Without an address, as in the tests that just look at files, the setting is empty.
    Files::Write(folder / "settings.json", R"({"crashService_BaseURL": ")" + service +
                                               R"(", "crashService_AppID": "app-id"})");
    VNBuildConfiguration::Current = VNBuildConfiguration::Build::Beta;
    NativeBridge::Provide("com.keldra.ashenreach3.crashes.CrashService",
                          [](const std::string& method, const auto&) -> NativeValue {
                            if (method == "start") return {};
                            // Getters other than the version code answer with their own name less
                            // "get", so getSdkName gives "SdkName". The expected texts and the
                            // upload address below are built on this.
                            return method == "getVersionCode" ? "12" : method.substr(3);
                          });
    Application::identifier = "com.example.game";
    Device::facts.model = "Pocket 3";
    Device::facts.operatingSystem = "Android OS 9 / API-28";
  }
  void CreateReporter() { SceneObject::New("crashes").Add<CrashReporter>(); }

  std::vector<std::filesystem::path> Logs() {
    std::vector<std::filesystem::path> logs;
    std::error_code none;
    // With an error code, a folder that does not exist yet gives an empty list instead of an
    // exception.
    for (auto& entry : std::filesystem::directory_iterator(folder / "crashlogs", none)) {
      logs.push_back(entry.path());
    }
    return logs;
  }
  std::string OnlyLog() {
    auto logs = Logs();
    // A wrong count is reported without leaving the function, so the empty list still has to be
    // handled in the return.
    EXPECT_EQ(logs.size(), 1u);
    return logs.empty() ? "" : Files::Read(logs[0]).value_or("");
  }
};

TEST_F(CrashReporterTest, AnErrorBecomesAFileThatTellsWhereAndWhen) {
  CreateReporter();
  DateTime::SetUtcNow(DateTime::Of(2024, 3, 5, 14, 7, 9, DateTime::Kind::Utc));
  GameFacts::LocalPlayerId = {kNoOwner, [] { return std::string("player-7"); }};
  GameFacts::OpenMenuPage = {kNoOwner, [] { return GuiPageIdentifier::s_menu_login_page; }};
  VNOutput::LogError("Socket\nclosed", "ServerError");
  EXPECT_THAT(logged, testing::ElementsAre("ServerError: 0: Socket\nclosed"));
  std::string log = OnlyLog();
  // The text must be found at position 0, so nothing may come before the header. The line break
  // inside the message becomes a blank in the file, which keeps the message on one line, though
  // the log above still has the break.
  EXPECT_EQ(log.find("Package: com.example.game\nVersion Code: 12\nVersion Name: VersionName\n"
                     "Android: 9 \nModel: Pocket 3\nDate: Tue Mar 05 14:07:09 GMT+00:00 2024\n"
                     "userID: player-7\nMenu: s_menu_login_page\nDialog: None\n\n"
                     "ServerError: 0: Socket closed\n  at "),
            0u)
      << log;
  std::size_t stack = log.find("  at ");
  // The first stack line must already be the code that logged the error, with none of the
  // reporter's own calls above it.
  EXPECT_NE(log.substr(stack, log.find('\n', stack) - stack).find("TestBody (CrashReporterTest"),
            std::string::npos)
      << log;
}

TEST_F(CrashReporterTest, ErrorsThatNobodyCaughtAreWrittenToo) {
  struct Broken : Component {
    void OnStart() override { throw std::logic_error("broken"); }
  };
  CreateReporter();
  // This fact fails while the report is being written. The report has to come out all the same.
  GameFacts::OpenMenuPage = {
      kNoOwner, []() -> GuiPageIdentifier { throw std::logic_error("no pages any more"); }};
  SceneObject::New("thing").Add<Broken>();
  // OnStart runs during the frame, and its exception must end up in a log and not in the test.
  Frames(1);
  std::string log = OnlyLog();
  EXPECT_NE(log.find("OnStart: std::logic_error: broken\n  at "), std::string::npos) << log;
}

TEST_F(CrashReporterTest, AThreadThatFailsLeavesItsLastWords) {
  // In this style the death test starts the program anew for the child process, which does not
  // rely on forking while threads run.
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  EXPECT_DEATH(
      {
        CreateReporter();
        std::thread([] { throw std::runtime_error("lost"); }).join();
      },
      "");
  // The child wrote the file, and the parent reads it here after the child has died.
  EXPECT_NE(OnlyLog().find("\n\nstd::runtime_error: lost\n  at "), std::string::npos);
}

TEST_F(CrashReporterTest, AnErrorInEveryFrameDoesNotFillTheDevice) {
  CreateReporter();
  for (int i = 0; i < 600; ++i) {
    // Each error gets a second of its own, so no two of them share a time.
    DateTime::SetUtcNow(DateTime{std::int64_t(i) * TimeSpan::kSecond, DateTime::Kind::Utc});
    Log::Write({LogLine::Exception, "again", ""});
  }
  // After 500 files the further errors leave no new ones, which bounds the space used on the
  // device.
  EXPECT_EQ(Logs().size(), 500u);
}

/// Takes crash logs as the service does.
class CrashService {
 public:
  std::vector<HttpPeer::Request> Taken() {
    // A copy is made under the lock, because requests can arrive while the test looks at the list.
    std::lock_guard lock(mutex_);
    return taken_;
  }
  std::string Address() const { return peer_.Address() + "/"; }
  int status = 202;

 private:
  std::mutex mutex_;
  std::vector<HttpPeer::Request> taken_;
  // Declared last, so the lock and the list exist before the first request can come and outlive
  // the peer when the object is destroyed.
  HttpPeer peer_{[this](const HttpPeer::Request& request) {
    std::lock_guard lock(mutex_);
    taken_.push_back(request);
    return HttpPeer::Answer{.status = status};
  }};
};

TEST_F(CrashReporterTest, ALaterStartSendsWhatTheServiceDoesNotHaveYet) {
  CreateReporter();
  GameFacts::LocalPlayerId = {kNoOwner, [] { return std::string("player-7"); }};
  VNOutput::LogError("small");
  std::string small = OnlyLog();
  // The header with its closing line break, up to the blank line before the message.
  std::string head = small.substr(0, small.find("\n\n") + 1);
  // Long enough to be shortened on upload. What arrives is the header, a mark for the gap and the
  // last 199,800 characters.
  std::string large = small + std::string(199'800, 'x');
  Files::Write(folder / "crashlogs/LogFile_large.log", large);
  // This file is not sent, because its ending is in capitals. It is deleted nevertheless: three
  // files lie here now, and two are left after the first run.
  Files::Write(folder / "crashlogs/LogFile.LOG", "no log");

  CrashService service;
  // Starts the program again and waits until the service has the expected number of requests,
  // counted over all runs. The extra 100 frames let the answers be handled and would show any
  // request too many.
  auto run = [&](int status, std::size_t sent) {
    service.status = status;
    Start(service.Address());
    CreateReporter();
    for (int i = 0; i < 5000 && service.Taken().size() < sent; ++i) {
      Frames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    for (int i = 0; i < 100; ++i) {
      Frames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(service.Taken().size(), sent);
  };
  run(500, 2);
  // The service refused both logs, so both files stay for the next start.
  EXPECT_EQ(Logs().size(), 2u);
  run(202, 4);
  EXPECT_EQ(Logs().size(), 0u);
  // Nothing is left to send, so the total must stay at 4.
  run(202, 4);

  for (const HttpPeer::Request& request : service.Taken()) {
    EXPECT_EQ(request.method, "POST");
    EXPECT_EQ(request.target,
              "/api/2/apps/app-id/crashes/upload?sdk=SdkName&sdk_version=SdkVersion");
    EXPECT_EQ(request.headers.at("Content-Type").find("multipart/form-data; boundary=-"), 0u);
    // The four requests are two tries of each log. The gap mark tells which one this is, and the
    // small log must arrive unchanged.
    bool cut = request.body.find("[...]") != std::string::npos;
    std::string text = cut ? head + "\n[...]" + std::string(199'800, 'x') : small;
    EXPECT_NE(request.body.find("\r\n\r\n" + text + "\r\n"), std::string::npos);
    EXPECT_NE(request.body.find("name=\"userID\"\r\n\r\nplayer-7\r\n"), std::string::npos);
  }
}

}  // namespace
