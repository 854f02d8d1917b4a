/*
 * Adds buttons to the debug menu that drop the session and begin again, as the same player or a
 * new one. They all go through RestartGame, which sets TestMode either way, so an ordinary restart
 * also ends a game that was playing itself.
 */
#include "tutorial/TutorialDebugMenu.h"

#include "diagnostics/debug/DebugMenu.h"
#include "session/AuthenticationManager.h"
#include "session/GameSequence.h"
#include "tutorial/FTUEManager.h"

namespace {

enum class Player { Same, New };

void RestartGame(Player player, bool playsItself) {
  AuthenticationManager& account = *AuthenticationManager::Instance;
  if (player == Player::New) account.RegenerateDeviceIdentifier();
  account.ClearTokens({.resetCredentials = true});
  GameSequence::Instance->ManualDisconnect(/*forceGuestLogin=*/true);
  FTUEManager::TestMode = playsItself;
}

void BeginWithoutTutorials() {
  // Set before the restart, so that it already holds when the new session begins.
  GameSequence::SkipIntroForNewPlayer = true;
  RestartGame(Player::New, false);
}

}  // namespace

void AddTutorialDebugMenu() {
  const auto add = [](const char* text, Player player, bool playsItself) {
    DebugMenu::AddButton("QA", text, {kNoOwner, [=] { RestartGame(player, playsItself); }});
  };
  add("Continue Smoke Test", Player::Same, true);
  add("New Smoke Test", Player::New, true);
  add("New Account With FTUE", Player::New, false);
  DebugMenu::AddButton("QA", "New Account (No Tutorials)", &BeginWithoutTutorials);
}
