/*
 * A bare socket server on the loopback address for tests that need control over single bytes. The
 * constructor listens, Url tells the port, and Accept takes a client and reads its request;
 * AcceptWebSocket also answers it, after which Send and Read pass raw bytes. Calls block the
 * calling thread, with time limits set on the sockets.
 */
#include "RawPeer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace {

int Require(int result) {
  if (result < 0) throw std::runtime_error("The peer's socket fails");
  return result;
}

void SetPatience(int socket, int direction, std::chrono::milliseconds patience) {
  // Splits milliseconds into seconds and microseconds: 1500 becomes 1 and 500,000.
  timeval time{patience.count() / 1000, patience.count() % 1000 * 1000};
  Require(setsockopt(socket, SOL_SOCKET, direction, &time, sizeof time));
}

}  // namespace

RawPeer::RawPeer(Address address) : address_(address) {
  // The port is left at zero, so the system picks a free one, which Url reads back.
  sockaddr_in6 ipv6{.sin6_family = AF_INET6, .sin6_addr = in6addr_loopback};
  sockaddr_in ipv4{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  bool isIPv6 = address == Address::IPv6;
  listener_ = Require(socket(isIPv6 ? AF_INET6 : AF_INET, SOCK_STREAM, 0));
  // A receive timeout on the listening socket limits accept as well.
  SetPatience(listener_, SO_RCVTIMEO, kPatience);
  Require(isIPv6 ? bind(listener_, reinterpret_cast<sockaddr*>(&ipv6), sizeof ipv6)
                 : bind(listener_, reinterpret_cast<sockaddr*>(&ipv4), sizeof ipv4));
  Require(listen(listener_, 1));
}

RawPeer::~RawPeer() {
  Close();
  close(listener_);
}

std::string RawPeer::Url() const {
  sockaddr_in6 own{};  // the port stands at the same place for both
  socklen_t length = sizeof own;
  Require(getsockname(listener_, reinterpret_cast<sockaddr*>(&own), &length));
  return (address_ == Address::IPv6 ? "ws://[::1]:" : "ws://127.0.0.1:") +
         std::to_string(ntohs(own.sin6_port));
}

std::string RawPeer::Accept() {
  Close();
  client_ = Require(accept(listener_, nullptr, nullptr));
  SetPatience(client_, SO_RCVTIMEO, kPatience);
  int atOnce = 1;
  // Small pieces must leave at once instead of being gathered, since a test may send a message in
  // parts.
  Require(setsockopt(client_, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce));
  std::string request;
  while (!request.ends_with("\r\n\r\n")) {
    // Reading byte by byte stops exactly after the blank line, so whatever the client sends next
    // is left for Read.
    std::string byte = Read(1);
    if (byte.empty()) throw std::runtime_error("The request breaks off: " + request);
    request += byte;
  }
  return request;
}

void RawPeer::AcceptWebSocket() { Send(AnswerTo(Accept())); }

std::string RawPeer::AnswerTo(const std::string& request) {
  const std::string name = "Sec-WebSocket-Key: ";
  // The request must contain this header, spelled just so; the key runs from there to the end of
  // its line.
  std::size_t start = request.find(name) + name.size();
  std::string key = request.substr(start, request.find('\r', start) - start);
  key += "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";

  // The 20 bytes of the digest become 28 characters of Base64 and a final zero, 29 bytes in all.
  unsigned char digest[SHA_DIGEST_LENGTH], accept[32] = {};
  SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
  EVP_EncodeBlock(accept, digest, sizeof digest);
  return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
         "Sec-WebSocket-Protocol: chat\r\nSec-WebSocket-Accept: " +
         std::string(reinterpret_cast<char*>(accept)) + "\r\n\r\n";
}

std::size_t RawPeer::Send(std::string_view bytes, std::chrono::milliseconds patience) {
  SetPatience(client_, SO_SNDTIMEO, patience);
  std::size_t sent = 0;
  while (sent < bytes.size()) {
    // A client that has gone gives an error here and not a signal that would kill the test. The
    // patience holds for each call, and a call that sends nothing ends the loop.
    ssize_t part = send(client_, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
    if (part <= 0) break;
    sent += part;
  }
  return sent;
}

std::string RawPeer::Read(std::size_t count) {
  std::string bytes(count, '\0');
  // Waits for the full count; a closed line or the timeout cuts it short, and an error leaves an
  // empty string.
  ssize_t read = recv(client_, bytes.data(), count, MSG_WAITALL);
  bytes.resize(read > 0 ? read : 0);
  return bytes;
}

// Closes only the sending half, so what the client still sends can be read.
void RawPeer::FinishSending() { shutdown(client_, SHUT_WR); }

void RawPeer::Close() {
  if (client_ >= 0) close(client_);
  // Forgetting the descriptor makes a second Close harmless, as Accept and the destructor both
  // call it; the number may belong to another socket by then.
  client_ = -1;
}
