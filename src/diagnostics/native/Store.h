#pragma once

#include <cstdint>
#include <string>

#include "diagnostics/native/SkuDetails.h"

enum class PurchaseFailureCodes : std::int32_t;
enum class PurchasePlatforms : std::int32_t;

namespace VNPlugin {

/// The platform's billing service. What comes of a payment arrives at NativePlugin. A purchase
/// token is the game server's name for a purchase; the service hands it back with the result.
class Store {
 public:
  static void Init();
  static void Start();
  /// Once a frame.
  static void Update();

  /// Asks about the product with the record's ProductId. Its texts change only when the service has
  /// them.
  static void UpdateSkuDetails(SkuDetails& skuDetails);

  static bool StartPurchaseFlow(const std::string& productId, const std::string& purchaseToken);
  /// Settles a purchase that the game server has decided on.
  static void EndPurchaseFlow(const std::string& purchaseToken, const std::string& transactionId);
  static bool IsPurchaseInProgress(const std::string& purchaseToken, const std::string& productId);

  static PurchasePlatforms GetPlatformType();
  static PurchaseFailureCodes TranslateNativeErrorCodes(int nativeErrorCode);
};

}  // namespace VNPlugin
