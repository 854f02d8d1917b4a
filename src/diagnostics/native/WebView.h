#pragma once

#include <string>

#include "engine/values/Global.h"

namespace VNPlugin {

/// Shows web pages over the game. It closes itself when a page leads to the exit command, an
/// address like "veshmoor://exit". Where it can't be opened, that is logged and the game goes on.
class WebView {
 public:
  /// Whether the device has one. Else offer nothing that only it could show.
  static Global<bool> isThere;

  /// A header for the page that is opened next.
  static void PrepareWebViewHeaderField(const std::string& field, const std::string& value);
  static void OpenWebView(const std::string& url, const std::string& exitCommand,
                          bool allowExternalLinks);
  static void OpenWebViewWithHTML(const std::string& html, const std::string& baseURL,
                                  const std::string& exitCommand);
};

}  // namespace VNPlugin
