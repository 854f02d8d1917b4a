#include <string>

#include "core/CoroutineUtils.h"
#include "diagnostics/native/WebView.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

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

}  // namespace

MEMBERS(OpenURL, url, delay, inWebView, webViewExitCommand, webViewAllowsExternalLinks, SetURL)

void OpenURL::OnClick() {
  if (delay <= 0) return Open();
  CoroutineUtils::Delay({this, &OpenURL::Open}, delay);
}

void OpenURL::Open() const {
  if (inWebView) {
    VNPlugin::WebView::OpenWebView(url, webViewExitCommand, webViewAllowsExternalLinks);
  } else {
    Application::OpenAddress(url);
  }
}
