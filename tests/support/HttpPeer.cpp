/*
 * Answers HTTP requests on a loopback port, with Boost.Asio on a thread of its own. Accept() gives
 * each connection a Session and then waits for the next one. A Session reads a request, asks the
 * answer function, writes the response and reads again. The answer function therefore runs on the
 * server's thread, and what it shares with the test needs synchronisation.
 */
#include "support/HttpPeer.h"

#include <utility>

#include <boost/asio.hpp>
#include <boost/beast.hpp>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;

struct HttpPeer::Impl {
  asio::io_context context;
  // Port 0 lets the system pick a free one. The context is declared first because the acceptor is
  // built on it.
  asio::ip::tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  std::function<Answer(const Request&)> answer;
};

namespace {

struct Session : std::enable_shared_from_this<Session> {
  Session(asio::ip::tcp::socket socket, std::function<HttpPeer::Answer(const HttpPeer::Request&)> a)
      : stream(std::move(socket)), answer(std::move(a)) {}

  void Read() {
    // Without this, fields of the previous request could remain in the next one.
    request = {};
    // The captured pointer keeps the session alive while it waits. After an error nothing holds it
    // any more, and the connection closes.
    http::async_read(stream, buffer, request, [self = shared_from_this()](auto error, std::size_t) {
      if (!error) self->Respond();
    });
  }
  void Respond() {
    HttpPeer::Request read{
        std::string(request.method_string()), std::string(request.target()), request.body(), {}};
    for (const auto& field : request) {
      read.headers[std::string(field.name_string())] = std::string(field.value());
    }
    HttpPeer::Answer given = answer(read);
    // The client gets no response, but the connection stays open.
    if (given.silent) return buffer.clear(), Read();
    response = {http::status(given.status), request.version(), given.body};
    for (const auto& [name, value] : given.headers) response.set(name, value);
    response.keep_alive(request.keep_alive());
    // This comes after the body is set, since it derives the Content-Length from it: 5 for
    // "hello".
    response.prepare_payload();
    http::async_write(stream, response, [self = shared_from_this()](auto error, std::size_t) {
      if (!error) self->Read();
    });
  }

  beast::tcp_stream stream;
  std::function<HttpPeer::Answer(const HttpPeer::Request&)> answer;
  beast::flat_buffer buffer;
  http::request<http::string_body> request;
  http::response<http::string_body> response;
};

template <class Impl>
void Accept(Impl& impl) {
  impl.acceptor.async_accept([&impl](auto error, asio::ip::tcp::socket socket) {
    if (error) return;
    std::make_shared<Session>(std::move(socket), impl.answer)->Read();
    Accept(impl);
  });
}

}  // namespace

HttpPeer::HttpPeer(std::function<Answer(const Request&)> answer) : impl_(std::make_shared<Impl>()) {
  impl_->answer = std::move(answer);
  port_ = impl_->acceptor.local_endpoint().port();
  Accept(*impl_);
  thread_ = std::thread([impl = impl_] { impl->context.run(); });
}

HttpPeer::~HttpPeer() {
  // Makes run() return even with connections open; otherwise join() would wait for them.
  impl_->context.stop();
  thread_.join();
}
