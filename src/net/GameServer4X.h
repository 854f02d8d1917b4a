#pragma once

#include "core/MonoSingleton.h"
#include "engine/objects/Bindable.h"
#include "net/ServerConnection.h"
#include "net/ServerEvent.h"
#include "protocol/Messages.h"

class PropertyList;
namespace Server {
enum class AccountType : std::int32_t;
}

/// The game server, as the features see it: what they send goes through here, and each of its
/// messages is an event, `GameServer4X::_onToast += {this, &Toasts::Show}`. The server learns that
/// a message was handled once all listeners have returned, or that it failed when one of them
/// throws.
class GameServer4X : public MonoSingleton<GameServer4X>, public Server::Events<ServerEvent> {
 public:
  using Login = ServerConnection::Login;

  /// The message goes out once the player is logged in, unless it is a part of that.
  static void Send(Packet packet, AckHandler acknowledged = {}, Login login = Login::Needed);

  /// To the world server that the session has chosen, which keeps its name for an empty one. While
  /// the connection to another one stands, nothing changes.
  void Connect(const std::string& url, const std::string& name);
  /// Missing while there is no facade.
  static Handle<ServerConnection> Connection();

  /// Of the world that the player is connected to, as players know it.
  static Global<Bindable<std::string>> ServerName;
  /// Kept from one start to the next.
  static Global<std::string> LastUsedServerURL;

  /// For model objects that the client makes itself: "1", "2", ... as long as the program runs.
  static std::string GetFakeObjectID();

  /// Takes over what the server knows of the player's account, and goes on when that is done. The
  /// session fills it in.
  using Authorised = Callback<void(Server::AccountType)>;
  static Global<Callback<void(const Server::AuthResponse&, Authorised)>> AuthoriseAccount;

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnPause(bool paused) override;

 private:
  static DispatchTable Receivers();
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);

  std::unique_ptr<ServerConnection> connection_;
};
