/*
 * Turns what the device's plug-in sends as text into typed events. A store transaction arrives as
 * one text with a field on each line; ReadRecord checks it, then the handler fills a struct by
 * line number and raises PurchaseSuccessful or PurchaseFailed. A damaged record is logged and
 * raises neither. The push token is just stored, and OnUpdate moves telemetry and the store along
 * in each frame.
 */
#include "diagnostics/native/NativePlugin.h"

#include "core/ResourceUtils.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/native/Store.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"

// The plug-in calls these by name, so a renamed method would no longer be reached.
MEMBERS(NativePlugin, OnGCMRegistration, OnLaunchedFromPushNotification, ReceivedMemoryWarning,
        OnApplicationPaused, OnApplicationResumed, WebViewClosed, OnStoreInitialised,
        OnStoreProductStateChanged, OnStoreRestoreComplete, OnStoreTransactionFailed,
        OnStoreTransactionSuccess)

Global<Event<>> NativePlugin::StoreInitialised;
Global<Event<const std::string&>> NativePlugin::StoreProductChanged;
Global<Event<const CompletedPurchase&>> NativePlugin::PurchaseSuccessful;
Global<Event<const FailedPurchase&>> NativePlugin::PurchaseFailed;
Global<Event<bool>> NativePlugin::MemoryLow;

namespace {

constexpr double kShortWhile = 15;

std::vector<std::string> Lines(const std::string& text) {
  std::vector<std::string> lines;
  // Going on while from equals the size keeps an empty last line: a text of "a" and a line break
  // gives "a" and "". With no line break left, find returns npos, and substr cuts the oversized
  // count at the end of the text.
  for (std::size_t from = 0; from <= text.size(); from += lines.back().size() + 1) {
    lines.push_back(text.substr(from, text.find('\n', from) - from));
  }
  return lines;
}

/// The lines of a transaction's record, if it has enough of them and a number where one must be.
std::optional<std::vector<std::string>> ReadRecord(const std::string& text, std::size_t size) {
  constexpr std::size_t kNumber = 1;
  std::vector<std::string> lines = Lines(text);
  if (lines.size() >= size && Parse<int>(lines[kNumber])) return lines;
  VNOutput::LogError("The store plug-in sent a damaged transaction record");
  return {};
}

}  // namespace

std::string NativePlugin::GetDeviceModel() { return Device::facts.model; }

void NativePlugin::OnUpdate() {
  VNPlugin::Analytics::PushTelemetryEvents();
  VNPlugin::Store::Update();
}

void NativePlugin::OnGCMRegistration(const std::string& newGCMToken) {
  pushToken_ = newGCMToken;
  receivedPushToken_ = true;
}

void NativePlugin::ReceivedMemoryWarning() {
  double now = Clock::Time();
  // Warnings at 100, 110 and 130 seconds give false, true and false, as each is measured from the
  // one before.
  MemoryLow(lastMemoryWarning_ > 0 && now - lastMemoryWarning_ < kShortWhile);
  lastMemoryWarning_ = now;
  ResourceUtils::FreeUpMemory();
}

void NativePlugin::OnStoreRestoreComplete(const std::string& result) {
  Log::Info("OnStoreRestoreComplete - " + result);
}

void NativePlugin::OnStoreTransactionFailed(const std::string& result) {
  auto lines = ReadRecord(result, 4);
  if (!lines) return;
  // The initialisers follow the struct's order of members, as C++ demands, not the order of the
  // lines.
  FailedPurchase purchase{.purchaseToken = (*lines)[2],
                          .productId = (*lines)[0],
                          .transactionId = (*lines)[3],
                          .nativeCode = *Parse<int>((*lines)[1])};
  purchase.code = VNPlugin::Store::TranslateNativeErrorCodes(purchase.nativeCode);
  Log::Info(Format("OnStoreTransactionFailed - {0} {1} {2}", purchase.productId,
                   purchase.nativeCode, purchase.transactionId));
  PurchaseFailed(purchase);
}

void NativePlugin::OnStoreTransactionSuccess(const std::string& result) {
  auto lines = ReadRecord(result, 10);
  if (!lines) return;
  CompletedPurchase purchase{.productId = (*lines)[0],
                             .quantity = *Parse<int>((*lines)[1]),
                             .purchaseToken = (*lines)[3],
                             .transactionId = (*lines)[4],
                             .receiptData = (*lines)[5],
                             .signature = (*lines)[9],
                             .price = (*lines)[6],
                             .currency = (*lines)[7]};
  Log::Info(Format("OnStoreTransactionSuccess - {0} {1} {2}", purchase.productId, purchase.quantity,
                   purchase.transactionId));
  PurchaseSuccessful(purchase);
}
