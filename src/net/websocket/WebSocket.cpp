/*
 * Drives a connection from the frame's thread, while its link works on the socket thread. Connect,
 * Close and Write hand work to the link and return; Update takes the events that have queued up
 * and turns them into state changes and calls of listeners. Since a listener may change
 * everything, Update and RaiseError remember the link and the socket's life and stop once either
 * is gone. Completions wait in unwritten_ in the order of their frames, and move to refused_ when
 * the connection ends.
 */
#include "net/websocket/WebSocket.h"

#include "engine/language/Format.h"
#include "engine/platform/Log.h"
#include "engine/platform/TrustedRoots.h"
#include "engine/values/EnumInfo.h"
#include "net/websocket/SocketEvents.h"
#include "net/websocket/SocketThread.h"
#include "net/websocket/WebSocketLink.h"

using namespace std::chrono_literals;

ENUM_MEMBERS(WebSocket::State, Connecting, Connected, Closing, Closed)

Global<std::chrono::milliseconds> WebSocket::ConnectTimeout(30s);
Global<std::chrono::milliseconds> WebSocket::CloseTimeout(5s);

namespace {

template <class Raise>
void Tell(const Raise& raise) {
  Guarded([] { return std::string("A listener of a WebSocket"); }, raise);
}

}  // namespace

WebSocket::WebSocket(const std::string& url, std::string protocol)
    : url_(WebSocketUrl::Parse(url)), protocol_(std::move(protocol)) {}

WebSocket::~WebSocket() { End(); }

void WebSocket::Connect(AddressType addressType) {
  if (state_ != State::Closed) throw std::logic_error("The WebSocket is connected already");
  link_ = WebSocketLink::Open({.url = url_,
                               .protocol = protocol_,
                               .onlyIPv6 = addressType == AddressType::IPv6,
                               .trustedRoots = TrustedRoots::additional.string(),
                               .connectTimeout = ConnectTimeout,
                               .closeTimeout = CloseTimeout});
  state_ = State::Connecting;
}

void WebSocket::Close(int code, const std::string& reason) {
  // There is no open connection to close politely, so the link is dropped at once and neither
  // OnClose nor OnError follows.
  if (state_ == State::Connecting) return End();
  if (state_ != State::Connected) return;
  link_->Close(code, reason);
  state_ = State::Closing;
}

void WebSocket::Write(Opcode opcode, ByteBuffer payload, Completion done) {
  if (opcode >= Opcode::Close && payload.size() > kLargestControlPayload) {
    throw std::length_error("Too much for a control frame");
  }
  bool isOpen = state_ == State::Connected;
  // The link learns whether a completion waits, because each Written event takes the front of
  // unwritten_: the two must match one for one and in order.
  if (isOpen) link_->Send(opcode, std::move(payload), bool(done));
  if (done) (isOpen ? unwritten_ : refused_).push_back(std::move(done));
}

void WebSocket::Update() {
  SocketThread::LogErrors();
  // A listener may end the connection, begin another or destroy this socket.
  CountedPtr<Life> life = LifeOf();
  std::shared_ptr<WebSocketLink> link = link_;
  std::vector<SocketEvent> events;
  if (link) link->Take(events);
  for (SocketEvent& event : events) {
    if (life->over || link_ != link) break;
    Raise(event);
  }
  if (life->over || refused_.empty()) return;
  // The list is taken out first, so what a completion adds waits for the next Update, and the loop
  // goes on even if one destroys this socket.
  for (const Completion& done : std::exchange(refused_, {})) Tell([&] { done(false); });
}

void WebSocket::Raise(SocketEvent& event) {
  switch (event.kind) {
    case SocketEvent::Open:
      state_ = State::Connected;
      return Tell([&] { OnOpen(); });
    case SocketEvent::Text:
      return Tell([&] { OnTextMessage(event.payload); });
    case SocketEvent::Binary:
      return Tell([&] { OnMessage(event.payload); });
    case SocketEvent::Ping:
      return Tell([&] { OnPing(event.payload); });
    case SocketEvent::Pong:
      return Tell([&] { OnPong(event.payload); });
    case SocketEvent::Part:
      return Tell([&] { OnPart(); });
    case SocketEvent::Written: {
      // Taken off the queue before the call, as the completion may write again, close or destroy
      // the socket.
      Completion done = std::move(unwritten_.front());
      unwritten_.pop_front();
      return Tell([&] { done(true); });
    }
    case SocketEvent::Error: {
      const WebSocketException error{WebSocketException::ErrorType(event.code)};
      const std::string_view cause = event.payload;
      if (!cause.empty()) {
        Log::Warning(Format("The connection to {0} has failed: {1}, {2}", url_.host, error.what(),
                            std::string(cause)));
      }
      return RaiseError(error);
    }
    case SocketEvent::Close:
      // Ends first, so that a listener of OnClose can call Connect, which throws unless the state
      // is Closed.
      End();
      return Tell([&] { OnClose(event.code, std::string(std::string_view(event.payload))); });
  }
}

void WebSocket::RaiseError(const WebSocketException& error) {
  CountedPtr<Life> life = LifeOf();
  std::shared_ptr<WebSocketLink> link = link_;
  // Read before the listeners run, since they may change the state. Only a connection that was
  // open gets OnClose after OnError, with 1006, the code for an end without a close frame.
  bool wasConnected = state_ == State::Connected;
  Tell([&] { OnError(error); });
  if (life->over || link_ != link) return;
  End();
  if (wasConnected) Tell([&] { OnClose(1006, error.what()); });
}

// Completions are moved rather than called, so that they hear of the failure in an Update and not
// in the middle of Close. On a closed socket this changes nothing.
void WebSocket::End() {
  if (link_) link_->Drop();
  link_.reset();
  state_ = State::Closed;
  std::move(unwritten_.begin(), unwritten_.end(), std::back_inserter(refused_));
  unwritten_.clear();
}
