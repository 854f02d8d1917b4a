#include "ui/pages/actions/OpenURL.h"

#include "core/CoroutineUtils.h"
#include "diagnostics/native/WebView.h"
#include "engine/objects/Members.h"
#include "engine/platform/Application.h"

MEMBERS(OpenURL, url, delay, inWebView, webViewExitCommand, webViewAllowsExternalLinks, SetURL)

void OpenURL::OnClick() {
  if (delay <= 0) return Open();
  CoroutineUtils::Delay({this, &OpenURL::Open}, delay);
}

void OpenURL::Open() const {
  if (inWebView) {
    VNPlugin::WebView::OpenWebView(url, webViewExitCommand, webViewAllowsExternalLinks);
  } else {
    Application::OpenAddress(url);
  }
}
