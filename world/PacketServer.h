#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "protocol/Packet.h"
#include "protocol/PacketType.h"
#include "world/WebSocketServer.h"

/// A server that talks with clients in packets. It answers what they send and then acknowledges it,
/// as handled unless an answer throws.
///
/// Any thread may use it. The answers are called on the server's own, one at a time.
class PacketServer {
 public:
  /// One client's connection.
  class Client {
   public:
    explicit Client(WebSocketSession& session) : session_(session) {}

    /// Within an answer: goes out when that returns, and not at all when it throws.
    void Push(Packet message) { unsent_.push_back(std::move(message)); }
    void Close(int code) { session_.Close(code, ""); }
    /// What follows is not lost with the connection: see TakeMissed.
    void BeginSession() { sessionBegin_ = sent_.size() + unsent_.size(); }

    // An answer sets them.
    bool isLoggedIn = false;
    int account = 0;  // whose login it was

   private:
    friend PacketServer;
    WebSocketSession& session_;  // which tells the server when it ends
    std::vector<Packet> unsent_;
    struct Sent {
      std::string_view name;
      std::optional<int> status;          // once the client has acknowledged it
      std::optional<Packet> packet = {};  // until then, if it belongs to the session
    };
    std::vector<Sent> sent_;  // by number
    std::optional<std::size_t> sessionBegin_;
  };

  /// An answer throws it to fail with a status that tells why, one of ErrorTypes for example.
  struct Refusal : std::runtime_error {
    explicit Refusal(int status) : runtime_error("refused"), status(status) {}
    int status;
  };

  struct Settings {
    PacketTypes types;
    std::int32_t login;  // the one message that is heard before the login
    std::optional<Certificate> certificate;
    std::uint16_t port = 0;  // 0 takes a free one
    std::function<void(const std::string& line)> log = [](const std::string&) {};
  };

  explicit PacketServer(Settings settings);

  std::string Url() const { return server_.Url(); }

  /// Each player has answers of his own: from now on this one's count. What becomes due for the
  /// others waits for them.
  void TurnTo(int player);

  /// In place of the answer that there may be for the present player. It may be called until the
  /// server ends, so it keeps what it needs itself.
  template <class Message>
  void On(std::function<void(Client&, const Message&)> answer) {
    std::lock_guard lock(mutex_);
    answers_[player_][TypeOf<Message>().id] = [answer = std::move(answer)](Client& client,
                                                                           const void* m) {
      answer(client, *static_cast<const Message*>(m));
    };
  }

  /// To the client that has connected last, as all that follows. Gives the message's number, and
  /// StatusOf what has become of it: 0 when the client has handled it, nothing before it answers.
  int Push(Packet message);
  std::optional<int> StatusOf(int number);
  void Close(int code);
  /// Who is logged in to the same account on another device.
  void CloseOthers(const Client& client, int code);
  /// Ends the connection without a word, or in the middle of this one.
  void Cut();
  void CutWithin(Packet message);

  /// Calls it as if it were an answer, once that time has passed.
  void After(std::chrono::milliseconds wait, std::function<void()> act);
  /// To the client that is there. Where none has logged in, the session that is to go on misses it.
  void Tell(Packet message);
  /// What the last session's client did not acknowledge before its connection ended, and what it
  /// would have been told since.
  std::vector<Packet> TakeMissed();

  /// Answers no message of this kind until Release.
  template <class Message>
  void Hold() {
    std::lock_guard lock(mutex_);
    held_.insert(TypeOf<Message>().id);
  }
  void Release();
  /// Something that clients have sent waits for that.
  bool IsHolding();
  /// Says from now on that messages of this kind have failed.
  template <class Message>
  void Refuse(int status = 1) {
    On<Message>([status](Client&, const Message&) { throw Refusal(status); });
  }

  /// The next message of this kind that clients have sent; null while there is none.
  template <class Message>
  std::shared_ptr<const Message> Take() {
    return std::static_pointer_cast<const Message>(Take(TypeOf<Message>().id));
  }

 private:
  struct Request {
    WebSocketSession* session;
    std::string packet;
  };
  using Message = std::shared_ptr<const void>;

  void Open(WebSocketSession& session);
  void End(const WebSocketSession& session, int code);
  void Receive(const Request& request);
  void Acknowledged(Client& client, std::string_view packet);
  void Answer(Client& client, std::int32_t id, std::string_view body);
  void SendPushes(Client& client);
  Client* Find(const WebSocketSession& session);
  Client& Newest();
  Message Take(std::int32_t id);

  const Settings settings_;
  const std::unordered_map<std::int32_t, const PacketType*> types_;

  std::recursive_mutex mutex_;  // guards all below; answers may use the server
  std::vector<std::unique_ptr<Client>> clients_;
  using Answers = std::unordered_map<std::int32_t, std::function<void(Client&, const void*)>>;
  int player_ = 1;
  std::map<int, Answers> answers_;                         // by player, as the next one
  std::map<int, std::vector<std::function<void()>>> due_;  // while others play
  std::unordered_map<std::int32_t, std::deque<Message>> heard_;
  std::set<std::int32_t> held_;
  std::vector<Request> waiting_;
  std::optional<std::vector<Packet>> missed_;  // by a session whose client is away

  WebSocketServer server_;  // last: its thread uses the others
};
