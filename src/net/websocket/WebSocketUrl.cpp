/*
 * Takes WebSocket addresses apart with libcurl's URL functions, and turns server addresses from
 * lists into ws or wss ones.
 */
#include "net/websocket/WebSocketUrl.h"

#include <curl/curl.h>

#include <memory>
#include <stdexcept>

#include "engine/language/TextCase.h"

namespace {

struct FreeUrl {
  void operator()(CURLU* url) const { curl_url_cleanup(url); }
  void operator()(char* part) const { curl_free(part); }
};

/// Empty when the address has no such part.
std::string Part(CURLU* url, CURLUPart part, unsigned flags = 0) {
  char* text = nullptr;
  if (curl_url_get(url, part, &text, flags) != CURLUE_OK) return {};
  // The text is copied into the result before the temporary pointer frees it.
  return std::unique_ptr<char, FreeUrl>(text).get();
}

}  // namespace

WebSocketUrl WebSocketUrl::Parse(const std::string& text) {
  std::unique_ptr<CURLU, FreeUrl> url(curl_url());
  // Without the first flag, a libcurl that does not speak ws itself would refuse the scheme.
  unsigned flags = CURLU_NON_SUPPORT_SCHEME | CURLU_URLENCODE;
  bool valid = curl_url_set(url.get(), CURLUPART_URL, text.c_str(), flags) == CURLUE_OK;
  std::string scheme = Part(url.get(), CURLUPART_SCHEME);
  if (!valid || (scheme != "ws" && scheme != "wss") || !Part(url.get(), CURLUPART_QUERY).empty()) {
    throw std::invalid_argument("Not the address of a WebSocket: " + text);
  }

  WebSocketUrl result{.isSecure = scheme == "wss",
                      .host = Part(url.get(), CURLUPART_HOST),
                      .port = 0,
                      .path = Part(url.get(), CURLUPART_PATH)};
  std::string port = Part(url.get(), CURLUPART_PORT);
  // curl has already refused ports above 65535, so the cast loses nothing.
  result.port = port.empty() ? (result.isSecure ? 443 : 80) : std::uint16_t(std::stoi(port));
  return result;
}

std::string WebSocketUrl::HostName() const {
  // "[::1]" has 5 characters, and the 3 from index 1 are "::1".
  return host.starts_with('[') ? host.substr(1, host.size() - 2) : host;
}

std::string MakeWebSocketUri(std::string_view address) {
  std::string lower = AsciiLower(address);
  if (lower.starts_with("ws://") || lower.starts_with("wss://")) return lower;
  bool isWebPage = lower.starts_with("http://") || lower.starts_with("https://");
  return isWebPage ? "ws" + lower.substr(4) : "ws://" + lower;
}
