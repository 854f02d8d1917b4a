/*
 * Runs one WebSocket connection on the socket thread. A separate thread looks the host up; then
 * the coroutine Run connects, goes over to TLS if wanted, shakes hands and reads frames until the
 * link is over. Calls from the frame's thread are posted, so the link's state needs no lock, and
 * news goes back through the event queue. Frames to send wait in a queue whose front is being
 * written, one write at a time. Errors, time-outs and finished close handshakes meet in End, which
 * tells one last event and closes the socket.
 */
#include "net/websocket/WebSocketLink.h"

#include <asio/co_spawn.hpp>
#include <asio/connect.hpp>
#include <asio/detached.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/redirect_error.hpp>
#include <asio/ssl.hpp>
#include <asio/steady_timer.hpp>
#include <asio/use_awaitable.hpp>
#include <asio/write.hpp>
#include <deque>
#include <optional>
#include <thread>

#include "net/websocket/FrameReader.h"
#include "net/websocket/Handshake.h"
#include "net/websocket/SecureRandom.h"
#include "net/websocket/SocketThread.h"
#include "net/websocket/Utf8.h"
#include "net/websocket/WebSocketLogger.h"

#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // the compiler misjudges coroutines

namespace {

using asio::use_awaitable;
using asio::ip::tcp;
using ErrorType = WebSocketException::ErrorType;
using Level = WebSocketLogger::LogLevel;
using Addresses = std::vector<tcp::endpoint>;

constexpr auto kNever = asio::steady_timer::time_point::max();
constexpr std::size_t kMostUnsent = 64 << 20;  // bytes; a peer that leaves more is given up

/// The network cannot carry this kind of address, but may carry the other.
bool ConcernsAddressType(std::error_code error) {
  // Try also gives the first of these when the look-up found no address of the wanted kind, so a
  // host with IPv6 addresses alone gets its second attempt.
  return error == asio::error::address_family_not_supported ||
         error == asio::error::network_unreachable || error == asio::error::access_denied;
}

/// Takes as long as the look-up does. No addresses when it fails.
Addresses LookUp(const WebSocketUrl& url) {
  asio::io_context context;
  std::error_code error;
  Addresses addresses;
  for (const auto& found : tcp::resolver(context).resolve(url.HostName(), std::to_string(url.port),
                                                          tcp::resolver::numeric_service, error)) {
    addresses.push_back(found.endpoint());
  }
  return addresses;
}

/// The bytes of one connection, over TCP or over TLS.
class AsyncStream {
 public:
  tcp::socket& Socket() { return socket_; }

  /// Goes on over TLS. The server must have a valid certificate for the host.
  asio::awaitable<void> Secure(const std::string& host, const std::string& trustedRoots) {
    tlsSettings_.emplace(asio::ssl::context::tls_client);
    tlsSettings_->set_default_verify_paths();
    if (!trustedRoots.empty()) tlsSettings_->load_verify_file(trustedRoots);
    tls_.emplace(socket_, *tlsSettings_);
    tls_->set_verify_mode(asio::ssl::verify_peer);
    tls_->set_verify_callback(asio::ssl::host_name_verification(host));
    std::error_code isName;
    asio::ip::make_address(host, isName);
    if (isName) SSL_set_tlsext_host_name(tls_->native_handle(), host.c_str());
    return tls_->async_handshake(asio::ssl::stream_base::client, use_awaitable);
  }

  template <class Token>
  auto Read(std::span<char> room, Token&& token) {
    auto buffer = asio::buffer(room.data(), room.size());
    return tls_ ? tls_->async_read_some(buffer, token) : socket_.async_read_some(buffer, token);
  }

  template <class Token>
  auto Write(std::string_view head, std::string_view body, Token&& token) {
    // Both parts go out as one write. Only pointers to them are kept here, so the bytes must stay
    // in place until the write is done.
    std::array buffers{asio::buffer(head), asio::buffer(body)};
    return tls_ ? asio::async_write(*tls_, buffers, token)
                : asio::async_write(socket_, buffers, token);
  }

  void Close() {
    std::error_code ignored;
    socket_.close(ignored);
  }

 private:
  tcp::socket socket_{SocketThread::Context()};
  std::optional<asio::ssl::context> tlsSettings_;
  // Refers to socket_, and so has to be declared after it and destroyed before it.
  std::optional<asio::ssl::stream<tcp::socket&>> tls_;
};

class Link final : public WebSocketLink, public std::enable_shared_from_this<Link> {
 public:
  explicit Link(const Settings& settings) : settings_(settings) {}

  // Stands apart from the constructor because shared_from_this works only once a shared_ptr owns
  // the link. The time limit is posted first and so covers the look-up.
  void Begin() {
    Post([this] { EndAfter(settings_.connectTimeout); });
    // A look-up can take longer than anybody waits, and the program must be able to end meanwhile:
    // it gets a thread of its own that nobody joins.
    std::thread([self = shared_from_this()] {
      // LookUp runs here, while the lambda is made. The lambda owns the link and the addresses
      // that Run refers to, and co_spawn keeps it until the coroutine ends.
      auto connect = [self, addresses = LookUp(self->settings_.url)] {
        return self->Run(addresses);
      };
      asio::co_spawn(SocketThread::Context(), std::move(connect), asio::detached);
    }).detach();
  }

  void Send(Opcode opcode, ByteBuffer payload, bool tellWhenWritten) override {
    Post([this, opcode, payload = std::move(payload), tellWhenWritten]() mutable {
      Write(opcode, std::move(payload), tellWhenWritten);
    });
  }
  void Close(int code, const std::string& reason) override {
    Post([this, code, reason] { BeginClose(code, reason); });
  }
  void Drop() override {
    Post([this] {
      if (!closed_) End({});
    });
  }
  void Take(std::vector<SocketEvent>& taken) override {
    if (events_.Take(taken)) Post([this] { frameHasTaken_.cancel(); });
  }

 private:
  struct Frame {
    FrameHeader header;
    ByteBuffer payload;
    bool tellWhenWritten;
  };

  // The work holds a bare `this`; the shared pointer beside it keeps the link alive until the work
  // has run.
  template <class Work>
  void Post(Work work) {
    asio::post(SocketThread::Context(),
               [self = shared_from_this(), work = std::move(work)]() mutable { work(); });
  }

  asio::awaitable<void> Run(const Addresses& addresses);
  asio::awaitable<void> Connect(const Addresses& addresses);
  asio::awaitable<std::error_code> Try(const Addresses& addresses, bool ipv6);
  asio::awaitable<void> ShakeHands();
  asio::awaitable<void> ReadFrames();
  bool PassOnMessages();
  bool Tell(SocketEvent event);

  void Write(Opcode opcode, ByteBuffer payload, bool tellWhenWritten);
  void WriteNext();
  void Written(std::error_code error);

  void BeginClose(int code, const std::string& reason);
  void HearClose(std::string_view payload);
  void EndAfter(std::chrono::milliseconds time);
  void End(std::optional<SocketEvent> last);
  void Fail(ErrorType type, std::string_view cause = {}) {
    End(SocketEvent{SocketEvent::Error, int(type), ByteBuffer(cause)});
  }

  const Settings settings_;
  SocketEvents events_;  // the only thing here that both threads use

  AsyncStream stream_;
  asio::steady_timer timer_{SocketThread::Context()}, frameHasTaken_{SocketThread::Context()};
  SecureRandom random_;
  FrameReader reader_;
  std::deque<Frame> unsent_;
  std::size_t unsentBytes_ = 0;
  ErrorType step_ = ErrorType::InitialConnect;  // what it means when something fails now
  std::optional<SocketEvent> closed_;           // a close handshake runs; this is told at its end
  bool peerHasClosed_ = false;
  bool over_ = false;
};

// Steps report failure by throwing, and step_ says which error it becomes. When End has closed the
// socket, the pending step throws too, but Fail then tells nothing more.
asio::awaitable<void> Link::Run(const Addresses& addresses) {
  try {
    co_await Connect(addresses);
    if (settings_.url.isSecure) {
      step_ = ErrorType::SllHandshake;
      co_await stream_.Secure(settings_.url.HostName(), settings_.trustedRoots);
    }
    co_await ShakeHands();
    co_await ReadFrames();
  } catch (const WebSocketException& error) {
    Fail(error.type);
  } catch (const std::exception& error) {
    WebSocketLogger::Log(Level::Error, "Failed: {0} ({1})", step_, error.what());
    Fail(step_, error.what());
  }
}

asio::awaitable<void> Link::Connect(const Addresses& addresses) {
  std::error_code error = co_await Try(addresses, settings_.onlyIPv6);
  if (!settings_.onlyIPv6 && ConcernsAddressType(error)) {
    WebSocketLogger::Log(Level::Info, "Attempting IPv6 Connection...");
    error = co_await Try(addresses, true);
  }
  if (error) throw std::system_error(error);
  stream_.Socket().set_option(tcp::no_delay(true));
}

asio::awaitable<std::error_code> Link::Try(const Addresses& addresses, bool ipv6) {
  WebSocketLogger::Log(Level::Debug, "BeginConnect to {0}:{1} using {2}", settings_.url.host,
                       settings_.url.port, ipv6 ? "IPv6" : "IPv4");
  Addresses usable;
  std::copy_if(addresses.begin(), addresses.end(), std::back_inserter(usable),
               [&](const tcp::endpoint& address) { return address.address().is_v6() == ipv6; });
  // The link may have ended during the look-up, and async_connect would open the closed socket
  // again.
  if (over_) co_return asio::error::operation_aborted;
  if (usable.empty()) co_return asio::error::address_family_not_supported;
  std::error_code error;
  co_await asio::async_connect(stream_.Socket(), usable,
                               asio::redirect_error(use_awaitable, error));
  co_return error;
}

asio::awaitable<void> Link::ShakeHands() {
  Handshake handshake(settings_.url, settings_.protocol, random_);
  step_ = ErrorType::HandshakeWrite;
  co_await stream_.Write(handshake.Request(), {}, use_awaitable);

  std::string received;
  std::array<char, 1024> part;
  do {
    step_ = handshake.ErrorOfEnd();
    received.append(part.data(), co_await stream_.Read(part, use_awaitable));
  } while (!handshake.Read(received));

  received.copy(reader_.Room().data(), received.size());  // the first frames may have come along
  reader_.Received(received.size());
  step_ = ErrorType::BadFrame;
  // Lifts the connect limit: the waiting handler is woken, finds the expiry far ahead and returns.
  timer_.expires_at(kNever);
  Tell({SocketEvent::Open});
}

asio::awaitable<void> Link::ReadFrames() {
  while (true) {
    // Comes before the first read because the handshake may already have brought frames.
    bool mayReadOn = PassOnMessages();
    if (over_ || peerHasClosed_) co_return;
    std::error_code error;
    auto result = asio::redirect_error(use_awaitable, error);
    if (!mayReadOn) {
      // Take wakes this wait by cancelling it. The cancelling is posted to this same thread, so it
      // cannot slip in between PassOnMessages and the wait and be lost.
      frameHasTaken_.expires_at(kNever);
      co_await frameHasTaken_.async_wait(result);
      continue;
    }
    if (!reader_.IsBetweenMessages()) Tell({SocketEvent::Part});
    std::size_t count = co_await stream_.Read(reader_.Room(), result);
    // A TLS peer may cut the line without a closing notice, which gives stream_truncated; that
    // counts as an end as well. An end inside a message is thrown below and becomes BadFrame.
    bool isEnd = error == asio::error::eof || error == asio::ssl::error::stream_truncated;
    if (isEnd && reader_.IsBetweenMessages()) {
      // While a close handshake of ours is under way, its timer tells the event instead.
      if (!closed_) End(SocketEvent{SocketEvent::Close, 1006, ByteBuffer("Closed")});
      co_return;
    }
    if (error) throw std::system_error(error);
    reader_.Received(count);
  }
}

/// False when the frame must take what waits for it before more is read.
bool Link::PassOnMessages() {
  while (std::optional<FrameReader::Message> message = reader_.Next()) {
    WebSocketLogger::Log(Level::Debug, "Received {0} packet (length {1})", message->opcode,
                         message->payload.size());
    if (message->opcode == Opcode::Close) {
      HearClose(message->payload);
      // HearClose has set over_ or peerHasClosed_, so ReadFrames stops after this.
      return true;
    }
    if (message->opcode == Opcode::Ping) {
      // Copied, because the ping itself goes on as an event below and takes the payload along.
      Write(Opcode::Pong, ByteBuffer(std::string_view(message->payload)), false);
    }
    if (!Tell({SocketEvent::Kind(message->opcode), 0, std::move(message->payload)})) return false;
  }
  return true;
}

// True means that reading may go on; once the link is over, events are dropped here.
bool Link::Tell(SocketEvent event) { return over_ || events_.Push(std::move(event)); }

void Link::Write(Opcode opcode, ByteBuffer payload, bool tellWhenWritten) {
  if (over_ || closed_) return;
  WebSocketLogger::Log(Level::Debug, "Sending {0} packet (length {1})", opcode, payload.size());
  std::uint32_t maskKey = random_.Next();
  ApplyMask(payload.data(), payload.size(), maskKey);
  unsentBytes_ += sizeof(Frame) + payload.size();
  // Braces evaluate from left to right, so the header gets the size before the payload is moved
  // away.
  unsent_.push_back(
      {FrameHeader(opcode, payload.size(), maskKey), std::move(payload), tellWhenWritten});
  // A frame alone in the queue starts the writing; otherwise Written gets to it later. A single
  // large frame therefore passes, and only a backlog of more than 67,108,864 bytes fails.
  if (unsent_.size() == 1) return WriteNext();
  if (unsentBytes_ > kMostUnsent) Fail(ErrorType::CantWrite);
}

void Link::WriteNext() {
  // The write refers to this frame until Written runs; push_back on a deque leaves it in place.
  const Frame& frame = unsent_.front();
  stream_.Write(
      frame.header, frame.payload,
      [self = shared_from_this()](std::error_code error, std::size_t) { self->Written(error); });
}

void Link::Written(std::error_code error) {
  if (over_) return;
  // Once the peer has closed, a failed write no longer matters, and the close is told instead of
  // an error.
  if (error) return peerHasClosed_ ? End(std::move(closed_)) : Fail(ErrorType::CantWrite);
  if (unsent_.front().tellWhenWritten) Tell({SocketEvent::Written});
  // Must take off exactly what Write added.
  unsentBytes_ -= sizeof(Frame) + unsent_.front().payload.size();
  unsent_.pop_front();
  if (!unsent_.empty()) return WriteNext();
  if (peerHasClosed_) End(std::move(closed_));
}

void Link::BeginClose(int code, const std::string& reason) {
  if (over_ || closed_) return;
  char codeBytes[2];
  // Big-endian, as the protocol has it: 1000 becomes the bytes 03 E8.
  WriteBigEndian(codeBytes, std::uint16_t(code));
  ByteBuffer payload({codeBytes, sizeof codeBytes});
  payload.Append(reason);
  Write(Opcode::Close, std::move(payload), false);
  // Set only after Write, which sends nothing once closed_ holds a value.
  closed_ = SocketEvent{SocketEvent::Close, code, ByteBuffer(reason)};
  EndAfter(settings_.closeTimeout);
}

/// The peer answers our close frame, or begins and gets the same back.
void Link::HearClose(std::string_view payload) {
  SocketEvent event{SocketEvent::Close, 1000, {}};
  if (!payload.empty()) {
    event.code = ReadBigEndian<std::uint16_t>(payload.data());
    event.payload.Append(WellFormedStart(payload.substr(2)));
  }
  // We began, so this is the answer and the handshake is complete; the peer's code and reason are
  // told, not ours.
  if (closed_) return End(std::move(event));
  Write(Opcode::Close, ByteBuffer(payload), false);
  closed_ = std::move(event);
  peerHasClosed_ = true;
  EndAfter(settings_.closeTimeout);
}

void Link::EndAfter(std::chrono::milliseconds time) {
  timer_.expires_after(time);
  timer_.async_wait([self = shared_from_this()](std::error_code) {
    // Setting the timer anew also wakes the earlier wait. If it is set for 10 seconds, and after 3
    // of them for 5 more, the first handler runs at 3, sees 5 seconds left and returns.
    if (self->timer_.expiry() > std::chrono::steady_clock::now()) return;  // put off meanwhile
    self->closed_ ? self->End(std::move(self->closed_))
                  : self->Fail(self->step_, "it has taken too long");
  });
}

void Link::End(std::optional<SocketEvent> last) {
  if (over_) return;
  // Must come before over_ is set, as Tell drops events after that.
  if (last) Tell(std::move(*last));
  over_ = true;
  // Pending reads and writes now finish with an error. unsent_ stays as it is, since an aborted
  // write may still refer to its front frame.
  stream_.Close();
  timer_.cancel();
  frameHasTaken_.cancel();
}

}  // namespace

std::shared_ptr<WebSocketLink> WebSocketLink::Open(const Settings& settings) {
  auto link = std::make_shared<Link>(settings);
  link->Begin();
  return link;
}
