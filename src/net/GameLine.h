#pragma once

/// The connection to the game server, for those who wait for its answers.
namespace GameLine {

bool IsLoggedIn();

/// Everybody has heard what became of his messages. Of those that were lost with the line he hears
/// after the next login.
bool HasAnsweredAll();

}  // namespace GameLine
