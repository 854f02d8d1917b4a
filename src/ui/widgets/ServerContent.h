#pragma once

#include <optional>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "net/AckHandler.h"

/// What a page asks of the server, with what the player sees until it is there: a spinner, or,
/// where the server refuses or the session is over, a button to try again. After a lost connection
/// it asks again by itself. The template "server_content" shows all that.
///
///   void MembersPage::OnShow(const GuiPageParameters&) {
///     content->Ask({this, [](const AckHandler& answered) {
///                     GameServer4X::Send(Server::RequestAllianceMembers(), answered);
///                   }});
///   }
class ServerContent : public Component {
 public:
  enum class State { Idle, Waiting, Answered, Refused };
  /// Sends it. What the server tells comes before the acknowledgement that `answered` hears, or
  /// soon after it: until then the player does not read that there is nothing.
  using Request = Callback<void(const AckHandler& answered)>;

  Bindable<State> CurrentState;
  Bindable<bool> IsWaiting, IsAnswered, IsRefused;
  /// Set by the list: there is nothing in the answer.
  Bindable<bool> Empty;
  Bindable<bool> HasNothing;  ///< answered, and empty

  /// Answers to what was asked before count for nothing any more.
  void Ask(Request request);
  void AskAgain();

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void OnAnswered(int question, int messageId, int status);
  void ShowState();

  Request request_;
  int question_ = 0;
  std::optional<double> againAt_;    // after a lost connection
  std::optional<double> settledAt_;  // when an acknowledged answer is there, if it is not empty
};
