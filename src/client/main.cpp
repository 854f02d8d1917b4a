#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <thread>

#include "assets/FirstBundles.h"
#include "client/Gallery.h"
#include "client/Options.h"
#include "client/Pages.h"
#include "core/StartTimes.h"
#include "diagnostics/VNBuildConfiguration.h"
#include "diagnostics/native/StandIns.h"
#include "diagnostics/native/WebView.h"
#include "diagnostics/telemetry/MetricsCollector.h"
#include "engine/drawing/Font.h"
#include "engine/drawing/MessageBox.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Window.h"
#include "engine/frame/FrameLoop.h"
#include "engine/input/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Application.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Settings.h"
#include "engine/platform/TrustedRoots.h"
#include "engine/world/Screen.h"
#include "net/SessionEvents.h"
#include "saving/PropertyStore.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

namespace {

void SetFolders(const Options& options) {
  if (!std::filesystem::is_directory(options.content)) {
    throw std::runtime_error("There is no content folder \"" + options.content.string() +
                             "\". --content names another.");
  }
  Folders::program = std::filesystem::canonical("/proc/self/exe").parent_path();
  Folders::content = options.content;
  Folders::persistentData = options.data.empty() ? Folders::OwnData() : options.data;
  const auto page = Folders::content / "scenes" / (options.page + ".json");
  if (!options.page.empty() && (!Pages::IsPage(options.page) || !std::filesystem::exists(page))) {
    throw std::invalid_argument("There is no page \"" + options.page + "\".");
  }
  Folders::temporaryCache = options.data.empty() ? Folders::OwnCache() : options.data / "cache";
}

/// Opens the first scenes, without which there is nothing to show. Unless others are wanted, they
/// lead into the game.
void OpenScenes(std::vector<std::string> names) {
  if (names.empty()) names = {"boot"};
  const bool leadIntoGame = std::ranges::count(names, "boot") > 0;  // which has the states, too
  if (!leadIntoGame) names.insert(names.begin(), "states");
  names.insert(names.begin(), "services");
  for (const std::string& name : names) {
    Ref<const SceneChange> change = Scenes::Load(name);
    while (!change->done) FrameLoop::Step(0);
    if (!change->error.empty()) throw std::runtime_error(change->error);
  }
  StartTimes::Reached(StartTimes::Stage::FirstPicture);
}

/// Servers need real time. Gives up after some seconds, and where there is no server at all.
void WaitForGame() {
  struct : Trackable {
    bool isEntered = Settings::Text("authentication_ServerList").empty();
  } game;
  SessionEvents::_onGameEntered += {&game, [&game] { game.isEntered = true; }};
  for (const double from = Clock::RealTime(); !game.isEntered && Clock::RealTime() - from < 10;) {
    FrameLoop::Step(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

void TakeScreenshot(const Options& options) {
  Picture canvas(options.width, options.height);
  Painter painter(canvas);
  Screen::SetPainter(&painter);
  Screen::size = painter.Size();
  OpenScenes(options.scenes);
  if (options.scenes.empty()) WaitForGame();
  for (double from = Clock::RealTime();
       Clock::RealTime() - from < options.after && !Application::quitting;) {
    FrameLoop::Step(1.0 / Application::targetFrameRate);
  }
  Screen::SetPainter(nullptr);
  if (Application::quitting) return;
  canvas.SavePng(options.screenshot);
}

void TakeGallery(const Options& options) {
  OpenScenes({"s_gui"});
  if (int failed = Gallery(options.gallery).Take(options.shown)) {
    throw std::runtime_error(std::to_string(failed) + " could not be shown");
  }
}

void Run(const Options& options) {
  Window window({.title = "Veshmoor",
                 .width = options.width,
                 .height = options.height,
                 .unseen = options.unseen});
  Painter painter(window);
  const auto look = [&] {
    const bool isMinimised = window.Size().x == 0;
    Screen::SetPainter(isMinimised ? nullptr : &painter);
    Screen::dotsPerInch = window.DotsPerInch();
  };
  look();
  OpenScenes(options.scenes);
  double last = window.Seconds();
  std::optional<Rect> typing;
  while (!Application::quitting) {
    for (const InputEvent& event : window.TakeEvents()) {
      if (event.kind == InputEvent::Kind::Quit) Application::Quit();
      if (event.kind == InputEvent::Kind::FocusLost) Scenes::SetPaused(true);
      if (event.kind == InputEvent::Kind::FocusGained) Scenes::SetPaused(false);
      Input::Take(event);
    }
    look();
    double now = window.Seconds();
    FrameLoop::Step(now - last);
    last = now;
    if (typing != Input::textArea) {
      typing = Input::textArea;
      typing ? window.StartText(*typing) : window.EndText();
    }
    double rest = now + 1.0 / Application::targetFrameRate - window.Seconds();
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
  }
  Screen::SetPainter(nullptr);
  PropertyStore::Save();  // what the player has set on the page that is still open
}

/// What pictures took goes back to the device as soon as they have gone, and the threads that make
/// them keep none of it. Left to itself, the memory of a long game doubles.
void ShareMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 256 * 1024);
  mallopt(M_ARENA_MAX, 2);
#endif
}

/// Also after an error: what runs in scenes has to end before what it leans on.
struct Ending {
  ~Ending() { ResetProcess(); }
};

void Start(const Options& options) {
  const Ending ending;
  StartTimes::Reached(StartTimes::Stage::ProgramRuns);
  SetFolders(options);
  VNBuildConfiguration::ReadSettings();
  TrustedRoots::additional = Settings::Text("trustedRoots");
  StandIns::Provide();
  VNPlugin::WebView::isThere = false;  // its stand-in shows nothing
  MetricsCollector::Boot();
  Font::Default();  // better no start than one without texts
  PropertyStore::Load();
  FirstBundles::Load();
  struct : Trackable {
    bool isDue = false;
    std::string error;
  } page;
  const GuiPageIdentifier wanted = GuiList::SceneNameToIdentifier(options.page);
  if (!options.page.empty()) {
    SessionEvents::_onGameEntered += {&page, [&] { page.isDue = true; }};
    // The game begins with a page of its own, which would take the place of this one.
    MenuSystem::OnPageChanged += {&page, [&](GuiPageIdentifier) {
                                    if (std::exchange(page.isDue, false)) Pages::Open(options.page);
                                  }};
    GuiPageLoader::PageLoadFailed += {&page, [&](GuiPageIdentifier which, const std::string& why) {
                                        if (which != wanted) return;
                                        page.error = why;
                                        Application::Quit();
                                      }};
  }
  if (!options.gallery.empty()) {
    TakeGallery(options);
  } else {
    options.screenshot.empty() ? Run(options) : TakeScreenshot(options);
  }
  if (!page.error.empty()) throw std::runtime_error(page.error);
  const bool showsOther = !options.screenshot.empty() && !GuiPageLoader::IsLoaded(wanted);
  if (!options.page.empty() && showsOther) {
    throw std::runtime_error("The page did not open, as nobody has entered the game.");
  }
}

}  // namespace

int main(int count, char** arguments) {
  ShareMemory();
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);  // also in a file, the log keeps up with errors
  Options options;
  try {
    options = Options::Parse({arguments + 1, arguments + count});
    if (options.help) {
      std::cout << Options::kHelp;
    } else {
      Start(options);
    }
    return EXIT_SUCCESS;
  } catch (const std::invalid_argument& mistake) {
    std::cerr << mistake.what() << "\n";
    return 2;
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    // Who starts the program from the desktop sees no console.
    if (options.screenshot.empty() && options.gallery.empty() && !options.unseen) {
      ShowMessageBox("Veshmoor can't start", error.what());
    }
    return EXIT_FAILURE;
  }
}
