/*
 * Passes purchases and events on to the second attribution service. Init connects at the start and
 * again at each return from a pause, if the setting is on; until the first connection both log
 * functions drop what they are given.
 */
#include "diagnostics/native/InstallAttributionPlugin.h"

#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/NativeClass.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Log.h"
#include "engine/platform/Settings.h"

MEMBERS(InstallAttributionPlugin)

namespace {

const NativeClass Sdk("com.keldra.ashenreach3.marketing.InstallAttribution");
// Only ever set to true: turning the setting off later stops new connections, but not the reports.
Global<bool> connected;

void Init() {
  if (!Settings::Flag("installAttribution_Active")) return;
  Sdk.Call("connect", Settings::Text("installAttribution_ApiKey"));
  connected = true;
}

}  // namespace

void InstallAttributionPlugin::LogPurchase(const std::string& productId,
                                           const std::string& currency, double revenue,
                                           int quantity) {
  if (!connected) return;
  Sdk.Call("reportTransaction", productId, currency, quantity, ToText(revenue));
  Log::Info("Install attribution: purchase of " + productId);
}

void InstallAttributionPlugin::LogEvent(const std::string& eventName,
                                        const std::string& eventValue) {
  if (!connected) return;
  // Without a value the shorter call is made, so the service is not sent an empty text as one.
  if (eventValue.empty()) {
    Sdk.Call("sendEvent", eventName);
  } else {
    Sdk.Call("sendEvent", eventName, eventValue);
  }
  Log::Info(Format("Install attribution: {0} {1}", eventName, eventValue));
}

void InstallAttributionPlugin::OnStart() {
  Init();
  Scenes::Keep(Object());
}

void InstallAttributionPlugin::OnPause(bool paused) {
  if (!paused) Init();
}
