/*
 * Opens one TLS connection to localhost with Boost and speaks HTTP or WebSocket over it, blocking
 * at each step. The constructor connects and shakes hands for TLS. Ask and Shout then work on the
 * TLS stream beneath the WebSocket, while Send and Next need Upgrade first. Ask and Next share one
 * buffer, and Next leaves the payload of a packet in body.
 */
#include "PlainClient.h"

#include <utility>  // which Boost's coroutines forget

#include <boost/asio/connect.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <cstring>

#include "protocol/Messages.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

// Takes four bytes in the machine's own byte order; memcpy allows an offset that isn't aligned for
// an integer.
std::int32_t IntAt(const std::string& packet, std::size_t at) {
  std::int32_t number = 0;
  std::memcpy(&number, packet.substr(at, 4).data(), 4);
  return number;
}

std::string NameOf(std::int32_t id) {
  for (PacketTypes types : {Server::packets, Chat::packets}) {
    for (auto type : types) {
      if (type().id == id) return std::string(type().name);
    }
  }
  // An id in neither table is told as its number, so a test still sees what came.
  return std::to_string(id);
}

}  // namespace

// The socket refers to context and tls, so it stands after them and is destroyed first. Living
// behind a pointer, they keep their addresses when a PlainClient is moved.
struct PlainClient::Connection {
  asio::io_context context;
  asio::ssl::context tls{asio::ssl::context::tls_client};
  std::unique_ptr<beast::websocket::stream<beast::ssl_stream<tcp::socket>>> socket;
  beast::flat_buffer buffer;
};

PlainClient::PlainClient(const std::string& url, const Certificate& certificate)
    : connection_(std::make_unique<Connection>()) {
  auto& [context, tls, socket, buffer] = *connection_;
  tls.add_certificate_authority(asio::buffer(certificate.certificate));
  tls.set_verify_mode(asio::ssl::verify_peer);
  tls.set_verify_callback(asio::ssl::host_name_verification("localhost"));
  socket = std::make_unique<beast::websocket::stream<beast::ssl_stream<tcp::socket>>>(context, tls);
  // Everything after the last colon, so the url has to end with its port; its host is ignored.
  const std::string port = url.substr(url.rfind(':') + 1);
  asio::connect(beast::get_lowest_layer(*socket),
                tcp::resolver(context).resolve(tcp::v4(), "localhost", port));
  socket->next_layer().handshake(asio::ssl::stream_base::client);
}

// These are defaulted here because unique_ptr needs the complete Connection to delete it.
PlainClient::PlainClient(PlainClient&&) = default;
PlainClient& PlainClient::operator=(PlainClient&&) = default;
PlainClient::~PlainClient() = default;

HttpAnswer PlainClient::Ask(const HttpRequest& request) {
  http::request<http::string_body> asked(http::string_to_verb(request.method), request.target, 11,
                                         request.body);
  asked.set(http::field::host, "localhost");
  for (const auto& [name, value] : request.headers) asked.set(name, value);
  // Sets the length from the body, so it comes after the body is in place.
  asked.prepare_payload();
  http::write(connection_->socket->next_layer(), asked);
  http::response<http::string_body> answer;
  // Bytes read beyond this answer stay in the buffer for the next one.
  http::read(connection_->socket->next_layer(), connection_->buffer, answer);
  return {int(answer.result_int()), answer.body()};
}

std::size_t PlainClient::Shout(const std::string& bytes) {
  auto& stream = connection_->socket->next_layer();
  boost::system::error_code ended;
  asio::write(stream, asio::buffer(bytes), ended);
  // Closes only the sending half: the server sees the end of the input, and its answer can still
  // be read.
  beast::get_lowest_layer(stream).shutdown(tcp::socket::shutdown_send, ended);
  std::string answer;
  return asio::read(stream, asio::dynamic_buffer(answer), ended);
}

void PlainClient::Upgrade() {
  connection_->socket->binary(true);
  connection_->socket->handshake("localhost", "/");
}

void PlainClient::Send(const std::string& message) {
  connection_->socket->write(asio::buffer(message));
}

void PlainClient::Send(Packet packet, int messageId) {
  // The id sits above a lowest bit that is set: 5 becomes 11, and Next shifts an acknowledgement's
  // word back to 5.
  packet.SetMessageWord(messageId << 1 | 1);
  Send(std::string(std::string_view(packet.bytes)));
}

std::string PlainClient::Next() {
  beast::error_code ended;
  // Without this the new message would be appended to the last one.
  connection_->buffer.clear();
  connection_->socket->read(connection_->buffer, ended);
  const int code = connection_->socket->reason().code;
  // Asked before the error, as a close by the server ends the read with an error too.
  if (code != 0) return "close " + std::to_string(code);
  if (ended) return "cut after " + std::to_string(connection_->buffer.size());
  const std::string packet = beast::buffers_to_string(connection_->buffer.data());
  const std::int32_t id = IntAt(packet, 0), word = IntAt(packet, 4);
  if (id == 0) return "ack " + std::to_string(word >> 1) + ": " + std::to_string(IntAt(packet, 8));
  // The packet's id and message word take the first eight bytes.
  body = packet.substr(8);
  return NameOf(id);
}
