#pragma once

#include <string>

/// Shows a text in a small window of its own and waits until the player closes it. For times when
/// the program has no window that could tell. Does nothing where there is no screen.
void ShowMessageBox(const std::string& title, const std::string& text);
