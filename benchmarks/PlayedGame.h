/*
 * Brings the game up and logs it in to a world of its own, so that a benchmark can time single
 * frames. The constructor sets folders, screen and painter before it loads the scenes, with a
 * frame after each, and then runs frames until the login is complete. Frame returns the processor
 * time of the calling thread, so sleeping and the work of other threads don't count.
 */
#pragma once

#include <ctime>
#include <filesystem>
#include <functional>
#include <thread>

#include "NoDriver.h"
#include "diagnostics/native/StandIns.h"
#include "engine/drawing/Painter.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/world/Screen.h"
#include "net/GameServer4X.h"
#include "protocol/ProtoHash.h"
#include "protocol/Session.h"
#include "world/LocalWorld.h"

/// The game as players play it, against the local world, on a screen without a driver.
class PlayedGame {
 public:
  PlayedGame() {
    Folders::content = CONTENT_FOLDER;
    Folders::persistentData = Folders::temporaryCache = folder_;
    std::filesystem::create_directories(folder_);
    Screen::size = Vector2{1280, 720};
    Screen::SetPainter(&painter_);
    StandIns::Provide();
    for (const char* scene : {"services", "states", "s_gui"}) {
      Scenes::Load(scene);
      Frame();
    }
    LogIn();
  }

  /// Of this thread alone, in seconds.
  static double ProcessorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
  }

  static double Frame() {
    const double start = ProcessorTime();
    FrameLoop::Step(1.0 / 60);
    return ProcessorTime() - start;
  }

  // Steps the game while it waits, so that answers can be handled, and returns once the condition
  // holds.
  static void Until(const std::function<bool()>& condition) {
    while (!condition()) {
      Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

 private:
  // Each step sets off the next: the open socket sends the token, the authorisation asks for the
  // initial data, and the reply to that completes the login. Hence both requests are sent as not
  // needing one. The listeners are added before Connect, so that they can't miss an event.
  void LogIn() {
    bool hasState = false;
    GameServer4X::Connection()->_onSocketOpen +=
        {kNoOwner, [this] {
           GameServer4X::Send(
               Server::AuthRequest{.AccessToken = world_.authentication.NewAccessToken(),
                                   .ProtoHash = std::string(Server::ProtoHash)},
               {}, GameServer4X::Login::NotNeeded);
         }};
    GameServer4X::_onAuthorised +=
        {kNoOwner, [](const auto&) {
           GameServer4X::Send(
               Server::RequestInitialData(),
               {kNoOwner, [](int, int) { GameServer4X::Connection()->LoginComplete = true; }},
               GameServer4X::Login::NotNeeded);
         }};
    GameServer4X::_onInitialDataRequestResponse +=
        {kNoOwner, [&](const auto&) { hasState = true; }};
    GameServer4X::Instance->Connect(world_.game.Url(), "Local world");
    Until([&] { return hasState && GameServer4X::Connection()->LoginComplete; });
  }

  const std::filesystem::path folder_ = std::filesystem::temp_directory_path() / "game_benchmark";
  Painter painter_{std::make_unique<NoDriver>()};

 protected:
  LocalWorld world_{{.content = CONTENT_FOLDER, .isSecure = false}};
};
