/*
 * Writes the request to upgrade and parses the server's answer line by line as it arrives. The
 * constructor draws a random key and works out at once what the server must make of it. Read then
 * expects the status line, collects the headers, and compares them with what was asked when the
 * empty line comes. An incomplete line stays in the caller's string, to which the next bytes must
 * be appended.
 */
#include "net/websocket/Handshake.h"

#include <openssl/evp.h>

#include <algorithm>
#include <vector>

#include "engine/language/TextCase.h"
#include "engine/language/Trim.h"
#include "net/websocket/SecureRandom.h"
#include "net/websocket/WebSocketUrl.h"

namespace {

using ErrorType = WebSocketException::ErrorType;

constexpr std::size_t kLongestAnswer = 16 << 10;

std::string Base64(const void* bytes, std::size_t length) {
  // Every 3 bytes begun become 4 characters: the 16 bytes of a key give 18 / 3 * 4 = 24, the 20 of
  // a SHA-1 digest 22 / 3 * 4 = 28.
  std::string text((length + 2) / 3 * 4 + 1, '\0');  // the encoder ends it with a zero
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                  static_cast<const unsigned char*>(bytes), int(length));
  text.pop_back();
  return text;
}

std::string MakeKey(SecureRandom& random) {
  std::uint32_t key[4];
  std::generate(std::begin(key), std::end(key), [&] { return random.Next(); });
  return Base64(key, sizeof key);
}

/// What a server that understands WebSockets makes of the key.
std::string AnswerTo(const std::string& key) {
  std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  EVP_Digest(text.data(), text.size(), digest, &length, EVP_sha1(), nullptr);
  return Base64(digest, length);
}

}  // namespace

Handshake::Handshake(const WebSocketUrl& url, const std::string& protocol, SecureRandom& random)
    : protocol_(protocol) {
  std::string key = MakeKey(random);
  expectedKey_ = AnswerTo(key);
  request_ = "GET " + url.path + " HTTP/1.1\r\n" +             //
             "Host: " + url.host + "\r\n" +                    //
             "Upgrade: websocket\r\n" +                        //
             "Connection: Upgrade\r\n" +                       //
             "Sec-WebSocket-Key: " + key + "\r\n" +            //
             "Origin: http://" + url.host + "\r\n" +           //
             "Sec-WebSocket-Protocol: " + protocol + "\r\n" +  //
             "Sec-WebSocket-Version: 13\r\n\r\n";
}

bool Handshake::Read(std::string& received) {
  while (true) {
    std::size_t end = received.find("\r\n");
    // Without a line end, `end` is the largest number and the minimum is all that has arrived, so
    // a line that never ends is refused too.
    if (length_ + std::min(end, received.size()) > kLongestAnswer) {
      throw WebSocketException(ErrorOfEnd());
    }
    if (end == std::string::npos) return false;
    std::string line = received.substr(0, end);
    received.erase(0, end + 2);
    length_ += end + 2;
    // An empty line before the status is not the end: ReadStatus gets it and throws.
    if (line.empty() && hasStatus_) {
      CheckHeaders();
      return true;
    }
    hasStatus_ ? ReadHeader(line) : ReadStatus(line);
  }
}

ErrorType Handshake::ErrorOfEnd() const {
  return hasStatus_ ? ErrorType::BadHTTPHeader : ErrorType::BadHTTPStatus;
}

void Handshake::ReadStatus(const std::string& line) {
  constexpr std::string_view kVersion = "HTTP/1.1 ";
  if (!line.starts_with(kVersion)) throw WebSocketException(ErrorType::BadHTTPStatus);
  // The reason after the code is optional here: without a second space the count is huge and
  // substr takes the rest, so "HTTP/1.1 101" passes.
  std::string code =
      line.substr(kVersion.size(), line.find(' ', kVersion.size()) - kVersion.size());
  if (code != "101") throw WebSocketException(ErrorType::NotSupported);
  hasStatus_ = true;
}

void Handshake::ReadHeader(const std::string& line) {
  std::size_t colon = line.find(':');
  if (colon == std::string::npos || colon == 0) throw WebSocketException(ErrorType::BadHTTPHeader);
  std::string value(Trim(std::string_view(line).substr(colon + 1)));
  auto [header, isNew] = headers_.try_emplace(AsciiLower(line.substr(0, colon)), value);
  // Repeated headers become one list. Two lines "Upgrade: websocket" give "websocket, websocket",
  // which CheckHeaders refuses.
  if (!isNew) header->second += ", " + value;
}

void Handshake::CheckHeaders() const {
  auto value = [this](const char* name) {
    auto header = headers_.find(name);
    return header == headers_.end() ? std::string() : header->second;
  };
  // The two upgrade tokens match in any case, but the answer to the key and the protocol must
  // match exactly.
  bool accepted =
      AsciiLower(value("connection")) == "upgrade" && AsciiLower(value("upgrade")) == "websocket" &&
      value("sec-websocket-accept") == expectedKey_ && value("sec-websocket-protocol") == protocol_;
  if (!accepted) throw WebSocketException(ErrorType::BadHTTPHeader);
}
