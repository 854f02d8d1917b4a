#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "engine/language/DateTime.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "net/AckHandler.h"
#include "protocol/Packet.h"

class Client;
class DispatchTable;
enum class Strings : std::int32_t;
namespace Server {
enum class CloseReason : std::int32_t;
}

/// The managed connection to the game server or the chat server. Messages wait in it until they can
/// go; when the connection is lost it is renewed, after 1, 2, 3 ... seconds until a login succeeds.
/// Only what the server or the owner declares to be the end is one.
class ServerConnection : public Trackable {
 public:
  enum class ConnectionType { Chat, Game };
  enum class Login {
    // The message waits until the player is logged in, and belongs to that session. When the line
    // breaks before the answer, its handler hears so after the next login: by then the server has
    // told what became of it.
    Needed,
    AnyPlayer,  // waits too, but goes out whoever logs in next: what was paid for must arrive
    NotNeeded   // is a part of the login
  };
  enum class WarningTypes { Latency, NetworkReach, Reconnect, FailedAck, None };

  ServerConnection(ConnectionType type, DispatchTable handlers);
  ~ServerConnection();

  /// Begins a session. False, and nothing changes, while the connection to another server stands.
  bool ConnectToServer(const std::string& serverUrl);
  void Send(Packet packet, AckHandler acknowledged = {}, Login login = Login::Needed);
  /// Once a frame: handles what has arrived, sends the next message and keeps the connection.
  void UpdateConnection();

  /// Ends the connection, to renew it or for good.
  void ForceDisconnect(bool allowReconnect);
  /// At once, unless the connection has ended for good.
  void ForceReconnect();
  /// The server has refused the access token: connects again with a new one, once.
  void AttemptReauthorization();
  /// Drops what waits for the login. Its handlers hear so when those of lost messages do: after the
  /// next login, or at once where the session is over.
  void FlushSendQueue();
  /// The application goes to the background, or comes back.
  void OnPause(bool paused);

  /// For whoever looks for a fault: lets the sockets of all connections write a log from now on,
  /// into a file of its own among the cached ones.
  static void SetupLog();

  const ConnectionType Type;
  /// Set by the owner once the server has taken the login on this connection.
  bool LoginComplete = false;
  /// Off while the player is expected to be away for long, in another program.
  bool SuspendTimeoutEnabled = true;

  Event<> _onSocketOpen;
  /// The connection has ended for good.
  Event<Server::CloseReason> _onUnrecoverableDisconnect;
  /// The player is back after a long time, and the connection is being renewed.
  Event<> _onResumeReconnect;

  /// The socket, and figures about the traffic.
  const Client& GetClient() const { return *client_; }
  bool Reconnecting() const { return reconnecting_; }
  /// There is no session on it, and none comes back by itself.
  bool IsOver() const;
  int SendQueueSize() const { return int(loginQueue_.size() + sendQueue_.size()); }

  /// What the player should know of, if anything: the worst, with a level above 0.
  struct Warning {
    WarningTypes type = WarningTypes::None;
    int level = 0;
  };
  Warning HighestWarning() const;
  static Strings WarningMessage(WarningTypes type);

  // What any connection asks of the session, which fills these in.

  /// Gets a new access token. Answers with nothing once there is one, otherwise with the reason for
  /// which the connection ends.
  using Reauthorised = Callback<void(std::optional<Server::CloseReason>)>;
  static Global<Callback<void(Reauthorised)>> RenewAccessToken;
  /// The present one.
  static Global<Callback<std::string()>> AccessToken;
  /// The account was removed or banned, or the game server has refused a new token.
  static Global<Event<Server::CloseReason>> _onAccountRefused;

 private:
  friend class Outbox;  // of the tests

  struct SendQueueEntry {
    Packet packet;
    AckHandler acknowledged;
    Login login;
  };
  using SendQueue = std::deque<SendQueueEntry>;
  struct LostMessage {
    int messageId;
    AckHandler acknowledged;
  };

  void Connect();
  void OnSocketOpen();
  void OnSocketClose(int code, const std::string& reason);
  void ActOnClose(Server::CloseReason reason);
  void AttemptReconnectOrDisconnect();
  void End(Server::CloseReason reason);
  void OnSocketConnectivityChanged(bool reachable);
  void Resume();
  bool IsLoggedIn() const;
  void SendNext();
  void UpdateReconnect();
  AckHandler ToldAfterLogin(AckHandler acknowledged);
  static void Tell(const LostMessage& lost);
  void TellOfLost();

  const std::unique_ptr<Client> client_;
  SendQueue loginQueue_, sendQueue_;
  std::vector<LostMessage> lostMessages_;  // whose handlers wait for the next login

  bool reconnecting_ = false;
  bool mayReconnect_ = false;
  bool lost_ = false;          // what follows from it is left to the next update
  bool awaitsToken_ = false;   // to connect with it
  bool reauthorised_ = false;  // and the new token has not proved itself yet
  double openedAt_ = 0;        // by the frame's real clock
  int reconnectCounter_ = 0;
  float reconnectTime_ = 0;  // seconds until the next attempt; 0 when none is due

  bool pausedWhileConnected_ = false, pausedWhileReconnecting_ = false;
  bool asksForTime_ = false;  // once the frame's clock has moved on
  DateTime pausedAt_;
};
