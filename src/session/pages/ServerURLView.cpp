/*
 * Copies the addresses into bindable fields whenever the view is enabled, so a later change shows
 * only after it is enabled again.
 */
#include "session/pages/ServerURLView.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "session/ServerURL.h"

MEMBERS(ServerURLView, AuthenticationServerURL, ForumsURL, NewsURL, HasNews)

void ServerURLView::OnEnable() {
  AuthenticationServerURL = ServerURL::VN4XAuthenticationServer();
  ForumsURL = ServerURL::ForumServerUrl;
  NewsURL = GameDefinitions::GlobalSettingAsString(GlobalSettings::NewsSiteUrl);
  HasNews = !NewsURL->empty();
}
