/*
 * Asks the authentication server to reset a password and takes the player from the loading page to
 * the login page with the result. AttemptPasswordReset raises SendingRequest and opens the loading
 * page, Send posts the request once that page is shown, and Finish runs when the response is done.
 * Finish lowers the flag, which opens the way for the next attempt.
 */
#include "session/PasswordResetServer.h"

#include "core/CoroutineUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/JsonValue.h"
#include "engine/platform/WebRequest.h"
#include "enums/GuiPageIdentifier.h"
#include "session/AuthenticationManager.h"
#include "session/LoadingPage.h"
#include "session/ServerURL.h"
#include "ui/pages/MenuSystem.h"

Global<std::string> PasswordResetServer::Email;
Global<bool> PasswordResetServer::SendingRequest;

namespace {

/// NONE where the mail is on its way.
Strings ProblemOf(const WebResponse& response) {
  // Tested first, so a timeout keeps its own message even if the response carries an error text as
  // well.
  if (response.timedOut) return Strings::CONNECTION_TIMEOUT;
  if (!response.error.empty()) {
    VNOutput::LogError("HTTP Request error : " + response.error);
    return Strings::CONNECTION_FAILURE;
  }
  if (response.status == 200) return Strings::NONE;
  const std::optional<std::string> error = JsonValue::ParseOrNull(response.body).TextOf("error");
  // Only a 400 that names its error gets a closer look. A 500 with the same body ends as the
  // general failure.
  if (response.status != 400 || !error) return Strings::PASSWORD_RESET_FAILURE;
  if (error == "unknown_email") return Strings::PASSWORD_RESET_UNKNOWN_EMAIL;
  if (error == "invalid_request") return Strings::PASSWORD_RESET_INVALID_REQUEST;
  return Strings::PASSWORD_RESET_FAILURE;
}

void Finish(const WebResponse& response, const std::string& email) {
  PasswordResetServer::SendingRequest = false;
  const Strings problem = ProblemOf(response);
  LoginPageParameters told{Strings::PASSWORD_RESET_ERROR, problem};
  if (problem == Strings::NONE) {
    AuthenticationManager::Instance->AddEmailAccount(email);
    told = {Strings::PASSWORD_RESET_SUCCESS, Strings::PASSWORD_RESET_SUCCEEDED};
  }
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_login_page, told}, {.replaceCurrent = true});
}

void Send() {
  LoadingPage::BumpProgress(0.25f, Strings::PASSWORD_RESET_RESETTING);
  // A copy, because Email may change while the request runs, and Finish has to add the account for
  // the address that was sent.
  const std::string email = PasswordResetServer::Email;
  auto response =
      Web::Send({.address = ServerURL::VN4XForgotPasswordServer(),
                 .method = "POST",
                 .headers = {AuthServer::Credential(), {"Content-Type", "application/json"}},
                 .body = JsonValue(JsonValue::Texts{{"email", email}}).Write(),
                 .timeout = AuthServer::kTimeout});
  CoroutineUtils::OnPredicateActive({kNoOwner, [=] { Finish(*response, email); }},
                                    {kNoOwner, [=] { return response->done; }});
}

}  // namespace

void PasswordResetServer::AttemptPasswordReset() {
  // The exchange raises the flag and yields its former value, so only a call that found it lowered
  // goes on.
  if (std::exchange(static_cast<bool&>(SendingRequest), true)) return;
  LoadingPage::MoveToPage(&Send);
}
