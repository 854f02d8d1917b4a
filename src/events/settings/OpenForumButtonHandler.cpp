#include <optional>

#include "diagnostics/native/WebView.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"
#include "session/AuthenticationManager.h"
#include "session/ServerURL.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/actions/ButtonHandler.h"

namespace {

constexpr int kSecondsForForum = 30;  // in which it has to log the player in

/// Opens the game's forum over the game, where the player is logged in, or else in his browser.
class OpenForumButtonHandler : public ButtonHandler {
 public:
  bool ExternalLink = false;

  void OnClick() override {
    if (ExternalLink || !VNPlugin::WebView::isThere) {
      return Application::OpenAddress(ServerURL::ForumServerUrl);
    }
    waiting_.emplace();
    AuthenticationManager::Instance->CheckRefreshAccessToken(
        {this, &OpenForumButtonHandler::OnTokenChecked}, kSecondsForForum);
  }

 private:
  void OnTokenChecked(AuthStatus status) {
    waiting_.reset();
    if (!ActiveAndEnabled()) return;  // the player has left the page
    if (status != AuthStatus::Success) {
      DialogSystem::CloseAllPages();
      return GeneralInfoDialog::ShowDialog(
          {Strings::ACCOUNT_TITLE_ERROR, Strings::ACCOUNT_FORUM_REFRESH_FAILED});
    }
    VNPlugin::WebView::PrepareWebViewHeaderField("x-access-token",
                                                 AuthenticationManager::Instance->AccessToken);
    VNPlugin::WebView::OpenWebView(ServerURL::ForumServerUrl + "/api/v1/session", "veshmoor://exit",
                                   false);
  }

  std::optional<BlockingSpinner> waiting_;  // for the token
};
MEMBERS(OpenForumButtonHandler, ExternalLink)

}  // namespace
