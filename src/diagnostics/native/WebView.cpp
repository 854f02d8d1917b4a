/*
 * Passes requests for web pages to the native web view class. They all go through one helper,
 * which logs a NativeError instead of letting it reach the caller; callers therefore don't learn
 * whether a page was shown. Header fields have to be prepared before the page is opened.
 */
#include "diagnostics/native/WebView.h"

#include "diagnostics/VNOutput.h"
#include "engine/objects/NativeClass.h"

namespace VNPlugin {

Global<bool> WebView::isThere(true);

namespace {

constexpr const char* kCantOpen = "VNWebView - Unable to open webview - ";
constexpr const char* kCantPrepare = "VNWebView - Unable to send webview header fields - ";

template <class... Args>
void Call(const char* complaint, const std::string& method, const Args&... arguments) {
  // Made at the first call, not at program start, and once for each combination of argument types,
  // since each is a function of its own.
  static const NativeClass webView("com.keldra.ashenreach3.webview.VNWebViewInterface");
  try {
    webView.Call(method, arguments...);
  } catch (const NativeError& error) {
    VNOutput::LogError(std::string(complaint) + error.what());
  }
}

}  // namespace

void WebView::PrepareWebViewHeaderField(const std::string& field, const std::string& value) {
  Call(kCantPrepare, "PrepareWebViewHeaderField", field, value);
}
void WebView::OpenWebView(const std::string& url, const std::string& exitCommand,
                          bool allowExternalLinks) {
  Call(kCantOpen, "Open", url, exitCommand, allowExternalLinks);
}
void WebView::OpenWebViewWithHTML(const std::string& html, const std::string& baseURL,
                                  const std::string& exitCommand) {
  Call(kCantOpen, "OpenWithHTML", html, baseURL, exitCommand);
}

}  // namespace VNPlugin
