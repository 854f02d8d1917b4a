#pragma once

#include <string>

#include "ui/pages/actions/ButtonHandler.h"

/// Opens an address in the player's browser, or in a web view over the game.
class OpenURL : public ButtonHandler {
 public:
  std::string url;
  float delay = 0;  ///< seconds of game time

  bool inWebView = false;
  std::string webViewExitCommand;  ///< the address that closes it
  bool webViewAllowsExternalLinks = false;

  void SetURL(const std::string& address) { url = address; }
  void OnClick() override;

 private:
  void Open() const;
};
