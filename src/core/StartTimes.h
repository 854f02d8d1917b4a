#pragma once

/// Logs how long players wait for the game, from the moment when the system began to load it.
class StartTimes {
 public:
  enum class Stage {
    ProgramRuns,
    FirstPicture,
    ScenesLoaded,  // those that every page needs
    ServersKnown,
    SignedIn,   // with the authentication server
    Connected,  // to the world
    AssetsReady,
    LoggedIn,
    GameEntered,
    CityShown  // with its buildings; what floats over them follows
  };
  /// Counts once in a process.
  static void Reached(Stage stage);
};
