/*
 * Answers a client's packets over WebSockets. Receive takes each one: it notes an acknowledgement,
 * sets a held request aside, or lets the current player's answer run, whose pushes gather in
 * unsent_ until SendPushes numbers and sends them; the acknowledgement of the request follows.
 * Messages of a session are kept until the client confirms them, and End moves the rest to missed_
 * for the next session. One mutex guards all this. Methods call each other while they hold it, so
 * it has to be recursive.
 */
#include "world/PacketServer.h"

#include <algorithm>
#include <cstring>
#include <iostream>
#include <stdexcept>
#include <utility>

#include "protocol/Session.h"
#include "world/News.h"

namespace {

constexpr std::size_t kHeaderSize = 8;
constexpr std::size_t kRemembered = 100;  // messages of each kind
constexpr int kUnsupportedData = 1003;

// Copied because the bytes in a packet needn't be aligned for an int. Whoever calls makes sure
// that four bytes are there.
std::int32_t IntAt(std::string_view packet, std::size_t at) {
  std::int32_t number = 0;
  std::memcpy(&number, packet.data() + at, sizeof number);
  return number;
}

// Id 0 marks an acknowledgement. The lowest bit of a word asks for one, so it is cleared here: 7
// goes back as 6.
std::string Acknowledgement(std::int32_t word, std::int32_t status) {
  const std::int32_t frame[] = {0, word & ~1, status};
  return {reinterpret_cast<const char*>(frame), sizeof frame};
}

std::unordered_map<std::int32_t, const PacketType*> ById(PacketTypes types) {
  std::unordered_map<std::int32_t, const PacketType*> byId;
  for (const auto type : types) byId[type().id] = &type();
  return byId;
}

}  // namespace

// types_ and server_ are made from settings_, which must therefore be declared before them.
PacketServer::PacketServer(Settings settings)
    : settings_(std::move(settings)),
      types_(ById(settings_.types)),
      server_({.opened = [this](const auto& session) { Open(*session); },
               .received =
                   [this](const auto& session, std::string packet, bool) {
                     Receive({session.get(), std::move(packet)});
                   },
               .closed = [this](const auto& session, int code, auto) { End(*session, code); },
               .certificate = settings_.certificate,
               .port = settings_.port}) {}

void PacketServer::Open(WebSocketSession& session) {
  std::lock_guard lock(mutex_);
  clients_.push_back(std::make_unique<Client>(session));
  settings_.log("somebody connects");
}

void PacketServer::End(const WebSocketSession& session, int code) {
  std::lock_guard lock(mutex_);
  // Must come before the client is erased. Even with nothing unconfirmed missed_ then holds a
  // list, and that is how Tell knows that it should collect. What an earlier session left there is
  // dropped.
  if (Client* client = Find(session); client && client->sessionBegin_) {
    missed_.emplace();
    for (Client::Sent& sent : client->sent_) {
      if (sent.packet) missed_->push_back(std::move(*sent.packet));
    }
  }
  std::erase_if(clients_, [&](const auto& client) { return &client->session_ == &session; });
  // Requests hold a bare pointer to their session, so they must not outlive it.
  std::erase_if(waiting_, [&](const Request& request) { return request.session == &session; });
  settings_.log("a connection ends: " + std::to_string(code));
}

void PacketServer::Receive(const Request& request) {
  std::lock_guard lock(mutex_);
  Client* client = Find(*request.session);
  const std::string_view packet = request.packet;
  if (!client) return;
  if (packet.size() < kHeaderSize) return client->Close(kUnsupportedData);
  const std::int32_t id = IntAt(packet, 0), word = IntAt(packet, 4);
  if (id == 0) return Acknowledged(*client, packet);
  // It gets neither answer nor acknowledgement until Release hands it to this method again.
  if (held_.contains(id)) return waiting_.push_back(request);

  int status = 0;
  try {
    Answer(*client, id, packet.substr(kHeaderSize));
  } catch (const std::exception& error) {
    const auto* refusal = dynamic_cast<const Refusal*>(&error);
    status = refusal ? refusal->status : 1;
    // A request that fails tells nothing of what its answer had pushed so far. Those messages have
    // no numbers yet, so no gap arises, and the connection goes on.
    client->unsent_.clear();
    settings_.log(std::string("that fails: ") + error.what());
  }
  // Before the acknowledgement, so that the client normally knows the news by the time its request
  // counts as done.
  SendPushes(*client);
  if (!(word & 1)) return;
  // By this one clients know that all before it has been told.
  const bool isLate = News::delay > 0 && id == Server::SyncClocks::PacketId;
  if (!isLate) return client->session_.Send(Acknowledgement(word, status));
  server_.After(std::chrono::milliseconds(News::delay), [=, this, session = request.session] {
    std::lock_guard lock(mutex_);
    // The connection may have ended during the delay.
    if (Find(*session)) session->Send(Acknowledgement(word, status));
  });
}

void PacketServer::Acknowledged(Client& client, std::string_view packet) {
  // The reverse of the numbering in SendPushes: both 12 and 13 mean place 6 in sent_. A negative
  // word becomes a huge number and fails the check below.
  const std::size_t number = std::size_t(IntAt(packet, 4) >> 1);
  if (packet.size() != kHeaderSize + 4 || number >= client.sent_.size()) {
    return client.Close(kUnsupportedData);
  }
  auto& [name, status, kept] = client.sent_[number];
  status = IntAt(packet, kHeaderSize);
  // A confirmed message is no longer repeated in a later session, nor sent if it was still waiting
  // to go out late. That holds even when the client reports a failure.
  kept.reset();
  if (status != 0) settings_.log("the client fails to handle " + std::string(name));
}

void PacketServer::Answer(Client& client, std::int32_t id, std::string_view body) {
  auto type = types_.find(id);
  if (type == types_.end()) throw std::runtime_error("unknown type " + std::to_string(id));
  settings_.log("heard " + std::string(type->second->name));
  // Until login one kind of message is accepted. Others fail with status 1, but don't end the
  // connection.
  if (!client.isLoggedIn && id != settings_.login) throw std::runtime_error("not logged in");
  Message message = type->second->read(body);
  std::deque<Message>& heard = heard_[id];
  // Remembered before it is answered, so Take finds it even if the answer throws or there is none.
  heard.push_back(message);
  if (heard.size() > kRemembered) heard.pop_front();
  const Answers& answers = answers_[player_];
  auto answer = answers.find(id);
  if (answer != answers.end()) return answer->second(client, message.get());
  const std::string missing = "nobody answers " + std::string(type->second->name);
  settings_.log(missing);
  std::cerr << missing + "\n";  // whoever runs a test or looks at a page sees it, too
}

void PacketServer::SendPushes(Client& client) {
  for (Packet& message : std::exchange(client.unsent_, {})) {
    // The number is the place that the message is about to get in sent_: place 6 gives 13, whose
    // lowest bit asks the client to confirm it.
    message.SetMessageWord(int(client.sent_.size()) << 1 | 1);
    // What goes out before the session begins belongs to the login and isn't kept for another
    // connection.
    const bool isKept = client.sessionBegin_ && client.sent_.size() >= *client.sessionBegin_;
    const bool isLate = isKept && News::delay > 0 && !News::ComesFirst(message.name);
    if (!isLate) client.session_.Send(std::string(std::string_view(message.bytes)));
    settings_.log((isLate ? "says late " : "said ") + std::string(message.name));
    client.sent_.push_back({message.name});
    // Moved last, since the bytes and the name are used above. A late message is sent from this
    // copy.
    if (isKept) client.sent_.back().packet = std::move(message);
    if (!isLate) continue;
    const std::chrono::milliseconds delay(News::delay);
    News::arrival = std::chrono::steady_clock::now() + delay;
    // Takes the place, not a pointer, because sent_ may move its elements as it grows.
    server_.After(delay, [this, session = &client.session_, number = client.sent_.size() - 1] {
      std::lock_guard lock(mutex_);
      const Client* there = Find(*session);
      if (!there || number >= there->sent_.size()) return;  // another has its place
      const std::optional<Packet>& news = there->sent_[number].packet;
      if (news) session->Send(std::string(std::string_view(news->bytes)));
    });
  }
}

// Goes to whoever connected last, and returns the number by which StatusOf finds the message.
int PacketServer::Push(Packet message) {
  std::lock_guard lock(mutex_);
  Newest().Push(std::move(message));
  SendPushes(Newest());
  return int(Newest().sent_.size()) - 1;
}

void PacketServer::TurnTo(int player) {
  std::lock_guard lock(mutex_);
  player_ = player;
  // What fell due while he was away goes through After again without a wait, now under his number.
  for (std::function<void()>& act : std::exchange(due_[player], {})) After({}, std::move(act));
}

void PacketServer::After(std::chrono::milliseconds wait, std::function<void()> act) {
  std::lock_guard lock(mutex_);
  server_.After(wait, [this, act = std::move(act), player = player_] {
    std::lock_guard lock(mutex_);
    // An act belongs to the player for whom it was planned. If another one plays when it is due,
    // it waits in due_ until TurnTo brings the first one back.
    if (player != player_) return due_[player].push_back(act);
    // An exception would otherwise leave through the server's own callback.
    try {
      act();
    } catch (const std::exception& error) {
      settings_.log(std::string("what was due fails: ") + error.what());
    }
  });
}

void PacketServer::Tell(Packet message) {
  std::lock_guard lock(mutex_);
  if (!clients_.empty() && Newest().isLoggedIn) {
    Push(std::move(message));
  } else if (missed_) {
    missed_->push_back(std::move(message));
  }
}

std::vector<Packet> PacketServer::TakeMissed() {
  std::lock_guard lock(mutex_);
  return std::exchange(missed_, {}).value_or(std::vector<Packet>());
}

// Empty as long as the client hasn't confirmed the message; a number that was not given out
// throws.
std::optional<int> PacketServer::StatusOf(int number) {
  std::lock_guard lock(mutex_);
  return Newest().sent_.at(std::size_t(number)).status;
}

void PacketServer::Close(int code) {
  std::lock_guard lock(mutex_);
  Newest().Close(code);
}

void PacketServer::CloseOthers(const Client& client, int code) {
  std::lock_guard lock(mutex_);
  for (const std::unique_ptr<Client>& other : clients_) {
    if (other.get() != &client && other->account == client.account) other->Close(code);
  }
}

void PacketServer::Cut() {
  std::lock_guard lock(mutex_);
  Newest().session_.Cut();
}

void PacketServer::CutWithin(Packet message) {
  std::lock_guard lock(mutex_);
  Newest().session_.CutWithin(std::string(std::string_view(message.bytes)));
}

void PacketServer::Release() {
  std::lock_guard lock(mutex_);
  // Cleared first, or Receive would put the same requests back into waiting_. They are then
  // answered in the order in which they came.
  held_.clear();
  for (const Request& request : std::exchange(waiting_, {})) Receive(request);
}

bool PacketServer::IsHolding() {
  std::lock_guard lock(mutex_);
  return !waiting_.empty();
}

PacketServer::Client* PacketServer::Find(const WebSocketSession& session) {
  auto found = std::find_if(clients_.begin(), clients_.end(),
                            [&](const auto& client) { return &client->session_ == &session; });
  return found == clients_.end() ? nullptr : found->get();
}

PacketServer::Client& PacketServer::Newest() {
  if (clients_.empty()) throw std::logic_error("Nobody is connected");
  return *clients_.back();
}

// Gives the oldest one and forgets it, so repeated calls go through the messages in order; null
// when none is left. Messages of all clients share one queue for each kind.
PacketServer::Message PacketServer::Take(std::int32_t id) {
  std::lock_guard lock(mutex_);
  std::deque<Message>& heard = heard_[id];
  if (heard.empty()) return nullptr;
  Message first = std::move(heard.front());
  heard.pop_front();
  return first;
}
