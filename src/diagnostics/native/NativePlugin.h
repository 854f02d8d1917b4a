#pragma once

#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

enum class PurchaseFailureCodes : std::int32_t;

/// A payment that the platform's billing service has taken. The game server checks it.
struct CompletedPurchase {
  std::string productId;
  int quantity = 0;
  std::string purchaseToken, transactionId;
  std::string receiptData, signature;  // never in a log
  std::string price, currency;
};

struct FailedPurchase {
  std::string purchaseToken, productId;
  PurchaseFailureCodes code{};
  std::string transactionId;
  int nativeCode = 0;
};

/// Hears the device's own plug-in, which calls the operations below by name on the object of the
/// name "NativePlugin", and does for it what has to be done in every frame.
class NativePlugin : public MonoSingleton<NativePlugin> {
 public:
  bool HasReceivedPushToken() const { return receivedPushToken_; }
  const std::string& GetPushToken() const { return pushToken_; }
  bool AppLaunchedFromPushNotification() const { return appLaunchedFromPushNotification_; }
  static std::string GetDeviceModel();

  /// For the store manager.
  static Global<Event<>> StoreInitialised;
  static Global<Event<const std::string& /*productId*/>> StoreProductChanged;
  static Global<Event<const CompletedPurchase&>> PurchaseSuccessful;
  static Global<Event<const FailedPurchase&>> PurchaseFailed;
  /// Whoever holds much lets go of it; of all it can spare when this is the second time in a short
  /// while.
  static Global<Event<bool /*again*/>> MemoryLow;

  void OnGCMRegistration(const std::string& newGCMToken);
  void OnLaunchedFromPushNotification() { appLaunchedFromPushNotification_ = true; }
  void ReceivedMemoryWarning();
  void OnStoreInitialised() { StoreInitialised(); }
  void OnStoreProductStateChanged(const std::string& productCode) {
    StoreProductChanged(productCode);
  }
  void OnStoreRestoreComplete(const std::string& result);
  void OnStoreTransactionFailed(const std::string& result);
  void OnStoreTransactionSuccess(const std::string& result);
  // Nothing is to be done about these.
  void OnApplicationPaused() {}
  void OnApplicationResumed() {}
  void WebViewClosed(const std::string& /*exitCode*/) {}

 protected:
  void OnUpdate() override;

 private:
  bool receivedPushToken_ = false, appLaunchedFromPushNotification_ = false;
  std::string pushToken_;
  double lastMemoryWarning_ = 0;  // in game time; 0: none yet
};
