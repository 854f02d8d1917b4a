/*
 * Serves pages and WebSockets on one loopback port, with a single thread that runs the whole
 * io_context. The Listener accepts sockets and starts a coroutine for each Connection, which
 * answers plain HTTP requests until one asks for the upgrade. From then on it reports the session
 * as opened, hands over what it receives and at last reports it closed. Calls on a session may
 * come from other threads: they are posted to the server's thread, where alone the queue of unsent
 * messages and the socket are used, so neither needs a lock.
 */
#include "world/WebSocketServer.h"

#include <fcntl.h>

#include <utility>  // which Boost's coroutines forget

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <thread>

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using asio::ip::tcp;
using Settings = WebSocketServer::Settings;

using Request = http::request<http::string_body>;

// A header that comes twice keeps its last value. Names keep the capitals that the client gave
// them, so a lookup in the map has to match those.
HttpAnswer Answer(const Settings& settings, const Request& asked) {
  if (!settings.answer) return {404};
  HttpRequest request{
      std::string(asked.method_string()), std::string(asked.target()), asked.body(), {}};
  for (const auto& field : asked) {
    request.headers[std::string(field.name_string())] = std::string(field.value());
  }
  try {
    return settings.answer(request);
  } catch (const std::exception& error) {
    return {500, error.what()};
  }
}

/// What a WebSocket would send first of a message that it then breaks off.
std::string FirstHalf(const std::string& message) {
  // Up to 125 bytes, the second byte is the length itself; 126 there announces two bytes of length
  // and 127 eight, highest first. For 300 bytes the header ends in 126, 1, 44, and 150 bytes of
  // the message follow.
  std::size_t size = message.size(), lengthBytes = size < 126 ? 0 : size < 65536 ? 2 : 8;
  std::string frame = "\x82";
  frame += char(lengthBytes == 0 ? size : lengthBytes == 2 ? 126 : 127);
  while (lengthBytes-- > 0) frame += char(size >> lengthBytes * 8);
  return frame + message.substr(0, size / 2);
}

/// Stream is a TCP socket, or TLS over one.
template <class Stream>
class Connection final : public WebSocketSession,
                         public std::enable_shared_from_this<Connection<Stream>> {
 public:
  template <class... Args>
  Connection(const Settings& settings, Args&&... args)
      : settings_(settings), socket_(std::forward<Args>(args)...) {}

  asio::awaitable<void> Run() {
    try {
      beast::get_lowest_layer(socket_).set_option(tcp::no_delay(true));
      if constexpr (!std::is_same_v<Stream, tcp::socket>) {
        co_await socket_.next_layer().async_handshake(asio::ssl::stream_base::server,
                                                      use_awaitable);
      }
      co_await Accept(co_await ServePages());
    } catch (const boost::system::system_error&) {  // the client wanted no more than pages
      // Returns before opened, so that closed is reported for no session that the listeners have
      // not seen.
      co_return;
    }
    if (settings_.opened) settings_.opened(this->shared_from_this());
    try {
      while (true) {
        // A new buffer for each message, or the next one would be appended to the last.
        beast::flat_buffer message;
        co_await socket_.async_read(message, use_awaitable);
        if (settings_.received) {
          settings_.received(this->shared_from_this(), beast::buffers_to_string(message.data()),
                             socket_.got_text());
        }
      }
    } catch (const boost::system::system_error&) {  // the client has gone, or closed
    }
    // Comes from the client's close frame. A connection that broke off without one leaves the code
    // 0 and the reason empty.
    const websocket::close_reason& reason = socket_.reason();
    if (settings_.closed) {
      settings_.closed(this->shared_from_this(), reason.code, reason.reason.c_str());
    }
  }

  void Send(std::string message) override { Write(std::move(message), Kind::Binary); }
  void SendText(std::string message) override { Write(std::move(message), Kind::Text); }
  void Ping(std::string payload) override { Write(std::move(payload), Kind::Ping); }
  void Close(int code, std::string reason) override { Write(std::move(reason), Kind::Close, code); }
  // Does not wait in the queue, so it overtakes what is unsent. The read in Run then fails, which
  // leads to closed.
  void Cut() override {
    Post([this] { beast::get_lowest_layer(socket_).close(); });
  }
  void CutWithin(std::string message) override { Write(FirstHalf(message), Kind::Last); }

 private:
  enum class Kind { Binary, Text, Ping, Close, Last };
  struct Unsent {
    std::string payload;
    Kind kind;
    int code;
  };

  template <class Work>
  void Post(Work work) {
    // The handler holds the connection, so that it is still there when the work gets its turn.
    asio::post(socket_.get_executor(),
               [self = this->shared_from_this(), work = std::move(work)]() mutable { work(); });
  }

  /// Gives the request for a WebSocket that ends it.
  asio::awaitable<Request> ServePages() {
    // Kept across requests, since one read may already take in the beginning of the next.
    beast::flat_buffer buffer;
    while (true) {
      Request request;
      co_await http::async_read(socket_.next_layer(), buffer, request, use_awaitable);
      if (websocket::is_upgrade(request)) co_return request;
      HttpAnswer given = Answer(settings_, request);
      if (given.silent) continue;
      http::response<http::string_body> answer(http::status(given.status), request.version(),
                                               std::move(given.body));
      for (const auto& [name, value] : given.headers) answer.set(name, value);
      answer.keep_alive(request.keep_alive() && !given.cut);
      // Sets Content-Length from the whole body, so it has to come before the cut: of 10 bytes the
      // client is promised 10 and gets 5.
      answer.prepare_payload();
      if (given.cut) answer.body().resize(answer.body().size() / 2);
      co_await http::async_write(socket_.next_layer(), answer, use_awaitable);
      if (!answer.keep_alive()) throw boost::system::system_error(http::error::end_of_stream);
    }
  }

  asio::awaitable<void> Accept(Request request) {
    socket_.set_option(websocket::stream_base::decorator([this](websocket::response_type& answer) {
      answer.set(http::field::sec_websocket_protocol, settings_.protocol);
    }));
    socket_.read_message_max(0);
    socket_.auto_fragment(settings_.frameSize > 0);
    if (settings_.frameSize > 0) socket_.write_buffer_bytes(settings_.frameSize);
    co_await socket_.async_accept(request, use_awaitable);
  }

  void Write(std::string payload, Kind kind, int code = 0) {
    Post([this, unsent = Unsent{std::move(payload), kind, code}]() mutable {
      unsent_.push_back(std::move(unsent));
      // The front of the queue is the message being written. If this one is alone, nothing is
      // under way and it has to start the writing; otherwise the handler of the one before goes on
      // to it.
      if (unsent_.size() == 1) WriteNext();
    });
  }

  void WriteNext() {
    // Stays in the queue until it is written, because the socket merely refers to the payload.
    // Appending to a deque leaves that reference valid.
    Unsent& next = unsent_.front();
    auto done = [self = this->shared_from_this()](beast::error_code error, std::size_t = 0) {
      self->unsent_.pop_front();
      if (error) self->unsent_.clear();
      if (!self->unsent_.empty()) self->WriteNext();
    };
    switch (next.kind) {
      case Kind::Ping:
        return socket_.async_ping(websocket::ping_data(next.payload), done);
      case Kind::Close:
        return socket_.async_close({websocket::close_code(next.code), next.payload}, done);
      case Kind::Last:
        // Goes beneath the WebSocket layer, as the frame has its header already. The entry is not
        // taken off the queue, so nothing behind it is sent.
        asio::async_write(
            socket_.next_layer(), asio::buffer(next.payload),
            [self = this->shared_from_this()](beast::error_code, std::size_t) { self->Cut(); });
        return;
      default:
        socket_.text(next.kind == Kind::Text);
        socket_.async_write(asio::buffer(next.payload), done);
    }
  }

  const Settings& settings_;
  websocket::stream<Stream, false> socket_;
  std::deque<Unsent> unsent_;
};

}  // namespace

class WebSocketServer::Listener {
 public:
  explicit Listener(Settings settings)
      : settings_(std::move(settings)),
        acceptor_(context_, {asio::ip::address_v4::loopback(), settings_.port}) {
    fcntl(acceptor_.native_handle(), F_SETFD,
          FD_CLOEXEC);  // or programs that we start keep the port
    if (settings_.certificate) {
      const auto& [certificate, key] = *settings_.certificate;
      tls_.use_certificate_chain(asio::buffer(certificate));
      tls_.use_private_key(asio::buffer(key), asio::ssl::context::pem);
    }
    // Before the thread starts, since run() returns at once when it finds no work.
    asio::co_spawn(context_, Accept(), asio::detached);
    thread_ = std::thread([this] { context_.run(); });
  }

  // After the join no listener is called any more. A listener must not destroy the server itself,
  // as a thread can't join itself.
  ~Listener() {
    context_.stop();
    thread_.join();
  }

  void After(std::chrono::milliseconds wait, std::function<void()> act) {
    const auto timer = std::make_shared<asio::steady_timer>(context_, wait);
    // The handler owns its timer, which would otherwise be cancelled when After returns.
    timer->async_wait([timer, act = std::move(act)](beast::error_code error) {
      if (!error) act();
    });
  }

  std::string Url(const std::string& scheme) const {
    return scheme + (settings_.certificate ? "s" : "") +
           "://localhost:" + std::to_string(acceptor_.local_endpoint().port());
  }

 private:
  asio::awaitable<void> Accept() {
    while (true) {
      tcp::socket socket = co_await acceptor_.async_accept(use_awaitable);
      if (settings_.certificate) {
        Start<beast::ssl_stream<tcp::socket>>(std::move(socket), tls_);
      } else {
        Start<tcp::socket>(std::move(socket));
      }
    }
  }

  template <class Stream, class... Args>
  void Start(Args&&... args) {
    auto session = std::make_shared<Connection<Stream>>(settings_, std::forward<Args>(args)...);
    // The lambda lives as long as the coroutine and keeps the session alive with it.
    asio::co_spawn(
        context_, [session] { return session->Run(); }, asio::detached);
  }

  // The order counts: connections refer to the settings and to the TLS context, and go when the
  // io_context is destroyed, so both must outlast it.
  const Settings settings_;
  asio::ssl::context tls_{asio::ssl::context::tls_server};
  asio::io_context context_{1};
  tcp::acceptor acceptor_;
  std::thread thread_;
};

WebSocketServer::WebSocketServer(Settings settings)
    : listener_(std::make_unique<Listener>(std::move(settings))) {}

// Stands here because the unique_ptr can delete a Listener only where that is complete.
WebSocketServer::~WebSocketServer() = default;

std::string WebSocketServer::Url() const { return listener_->Url("ws"); }
std::string WebSocketServer::HttpUrl() const { return listener_->Url("http"); }

void WebSocketServer::After(std::chrono::milliseconds wait, std::function<void()> act) {
  listener_->After(wait, std::move(act));
}
