/*
 * Carries numbered messages over one current WebSocket. SendPacket files each handler in pending_
 * under its number; DispatchPump updates the sockets, which brings acknowledgements back to those
 * handlers and other packets to the dispatch table. Connect retires the old socket to left_, so
 * that what it has received is still handled, and tells the waiting handlers that their answers
 * are lost. Pings and pongs add the signs of life from which LongestWaitingAck judges the line.
 * SetServer has to come before the first Connect, as it supplies the address.
 */
#include "net/Client.h"

#include <cstring>
#include <limits>

#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"
#include "protocol/Session.h"

namespace {

constexpr double kPingDelay = 15;
constexpr double kLongestDelay = 300;  // of an acknowledgement, by all that is sent before it
// Thirty bits, so that the number still fits a positive 32-bit word after the shift by one in
// SendPacket: 0x3FFFFFFF becomes 0x7FFFFFFF. The next number after it is 0.
constexpr std::int32_t kMessageIds = 0x3FFFFFFF;
constexpr std::size_t kHeader = 8;

std::int64_t Milliseconds(double seconds) { return std::int64_t(seconds * 1000); }

std::int32_t ReadInt(std::string_view packet, std::size_t at) {
  std::int32_t number = 0;
  if (packet.size() < at + sizeof number) throw std::runtime_error("A packet that ends too early");
  std::memcpy(&number, packet.data() + at, sizeof number);
  return number;
}

/// Tells the server what became of its message, if it wants to know.
void Acknowledge(WebSocket& socket, std::int32_t word, std::int32_t status) {
  // The lowest bit is the request, the rest the number: word 11 is message 5 with the bit set. The
  // reply carries 10, so it does not ask for an acknowledgement itself.
  bool wantsAck = word & 1;
  if (!wantsAck) return;
  const std::int32_t packet[] = {0, word & ~1, status};
  socket.Send(ByteBuffer({reinterpret_cast<const char*>(packet), sizeof packet}));
}

}  // namespace

void Client::SetServer(const std::string& url, const std::string& logFile) {
  // What the last one still had to say is of no use with this one.
  LeaveSocket();
  // Works only after LeaveSocket, which has put the current socket into left_, where it is
  // silenced with the older ones.
  for (const Socket& socket : std::exchange(left_, {})) socket->OnMessage.Clear();
  url_ = url;
  messageId_ = 0;
  log_ = {};
  log_.LogStart(logFile);
}

void Client::Connect() {
  if (IsConnected()) VNOutput::Log("Requested connect while still connecting or connected");
  LeaveSocket();
  // The numbering goes on across connections to the same server, so an acknowledgement that the
  // old socket still brings finds no entry in pending_ and cannot reach a newer message's handler.
  FlushPendingAcks();
  // Holds pings back until Opened sets the first time.
  nextPing_ = std::numeric_limits<double>::infinity();
  lastPong_ = 0;
  latency_ = 0;
  socket_ = std::make_shared<WebSocket>(url_, "chat");
  socket_->OnOpen += {this, &Client::Opened};
  // The handler is given its own socket, because socket_ may be a newer one by then and the reply
  // must go back the way the message came.
  socket_->OnMessage +=
      {this, [this, from = socket_.get()](ByteBuffer& packet) { Receive(*from, packet); }};
  socket_->OnPart += {this, [this] { heardAt_ = Clock::RealTime(); }};
  socket_->OnPong += {this, &Client::ReceivePong};
  socket_->OnError += {this, &Client::Failed};
  socket_->OnClose +=
      {this, [this](int code, const std::string& reason) { OnClose(code, reason); }};
  socket_->Connect(WebSocket::AddressType::IPv4);
}

/// How the old connection ends is of no interest any more.
void Client::LeaveSocket() {
  if (!socket_) return;
  socket_->OnOpen.Clear();
  socket_->OnPong.Clear();
  socket_->OnError.Clear();
  socket_->OnClose.Clear();
  Close();
  left_.push_back(std::move(socket_));
}

void Client::Close() {
  if (socket_) socket_->Close(1000, "Closing");
}

WebSocket::State Client::ConnectionState() const {
  return socket_ ? socket_->ConnectionState() : WebSocket::State::Closed;
}

bool Client::IsConnected() const {
  WebSocket::State state = ConnectionState();
  return state == WebSocket::State::Connecting || state == WebSocket::State::Connected;
}

void Client::Opened() {
  ++openings_;
  nextPing_ = Clock::RealTime() + kPingDelay;
  OnOpen();
}

void Client::Failed(const WebSocketException& error) {
  OnError(error);
  if (ConnectionState() == WebSocket::State::Connected) return;  // its end follows
  // The connection never opened. The socket goes first, so that a listener of OnClose finds the
  // state Closed and may connect anew.
  socket_.reset();
  OnClose(int(Server::CloseReason::UnknownError), "Unable to connect");
}

void Client::SendPacket(Packet packet, AckHandler acknowledged) {
  messageId_ = (messageId_ + 1) & kMessageIds;
  pending_[messageId_] = {std::move(acknowledged), Clock::RealTime()};
  packet.SetMessageWord(messageId_ << 1 | 1);
  // Read before the bytes are moved away; the log and the total need it afterwards.
  std::size_t size = packet.bytes.size();
  socket_->Send(std::move(packet.bytes));
  totalBytesSent_ += int(size);
  log_.LogSend(packet.name, size, messageId_);
}

void Client::DispatchPump() {
  // A handler may connect anew: the socket lives until all that it has brought is handled.
  for (const Socket& socket : std::exchange(left_, {})) socket->Update();
  if (Socket socket = socket_) socket->Update();
  if (ConnectionState() == WebSocket::State::Connected && Clock::RealTime() >= nextPing_) {
    SendPing();
  }
}

void Client::Receive(WebSocket& from, std::string_view packet) {
  heardAt_ = Clock::RealTime();
  std::int32_t packetId = ReadInt(packet, 0), word = ReadInt(packet, 4);
  if (packetId == 0) {
    Acknowledged(word >> 1, ReadInt(packet, kHeader));
  } else {
    Dispatch(from, packetId, word, packet);
  }
}

void Client::Dispatch(WebSocket& from, std::int32_t packetId, std::int32_t word,
                      std::string_view packet) {
  std::string_view name = handlers_.NameOf(packetId);
  // The number of a message means something on its own connection only.
  DispatchComplete complete = [self = Handle(this), from = Handle(&from), word, name,
                               size = int(packet.size())](std::exception_ptr error) {
    if (error) Log::Exception(Format("Handling {0}", name), error);
    // A handler may complete long after Dispatch has returned, so the socket and the client are
    // checked first. A message whose socket is gone gets no acknowledgement.
    if (from) Acknowledge(*from, word, error ? 1 : 0);
    if (self && !error) self->totalBytesReceived_ += size;
  };
  DateTime begin = DateTime::UtcNow();
  try {
    handlers_.Dispatch(packetId, packet.substr(kHeader), complete);
    log_.LogRecv(name, packet.size(), DateTime::UtcNow() - begin);
  } catch (const UnexpectedMessage&) {
    Acknowledge(from, word, 1);
  } catch (...) {
    complete(std::current_exception());
  }
}

void Client::Acknowledged(std::int32_t messageId, std::int32_t status) {
  log_.LogAck(messageId);
  const auto pending = pending_.extract(messageId);
  // The entry is out of the map before its handler runs, so a handler that connects anew is not
  // told a second time by FlushPendingAcks.
  if (!pending) return;
  latency_ = std::min(latency_, Milliseconds(Clock::RealTime() - pending.mapped().sentAt));
  pending.mapped().handler(messageId, status);
}

void Client::FlushPendingAcks() {
  unanswered_.reset();
  for (auto& [messageId, pending] : std::exchange(pending_, {})) {
    Guarded([] { return std::string("An acknowledgement"); },
            [&, id = messageId] { pending.handler(id, -1); });
  }
}

TimeSpan Client::LongestWaitingAck() const {
  double oldest = unanswered_.value_or(Clock::RealTime());
  for (auto& [id, pending] : pending_) oldest = std::min(oldest, pending.sentAt);
  // What was heard since the oldest message moves the start of the wait, by 300 seconds at most.
  // Sent at 100 and last heard at 130, the wait at 150 is 20 seconds; had something come at 500,
  // it would still count from 400. With nothing waiting, the start is now.
  const double since = std::clamp(heardAt_, oldest, oldest + kLongestDelay);
  return TimeSpan::FromSeconds(Clock::RealTime() - since);
}

/// A ping carries its own time, which comes back with the pong.
void Client::SendPing() {
  std::int64_t now = Milliseconds(Clock::RealTime());
  socket_->SendPing({reinterpret_cast<const char*>(&now), sizeof now});
  // Nobody knows of a server that answers none whether it hears.
  if (lastPong_ > 0 && !unanswered_) unanswered_ = Clock::RealTime();
  nextPing_ = Clock::RealTime() + kPingDelay;
}

void Client::ReceivePong(std::string_view payload) {
  std::int64_t sentAt = 0;
  if (payload.size() != sizeof sentAt) return;
  std::memcpy(&sentAt, payload.data(), sizeof sentAt);
  // Pongs that come twice or out of order must not set the newest time back.
  if (sentAt <= lastPong_) return;
  lastPong_ = sentAt;
  unanswered_.reset();
  latency_ = Milliseconds(Clock::RealTime()) - sentAt;
}
