/*
 * Forwards the game's store calls to the native billing class and turns its plain numbers and
 * strings into the game's types. Product details take two steps: one call asks for a product and
 * gives its state, then getters without arguments fetch the texts. Starting a purchase returns
 * only a bool; the purchase token passed there identifies it in the later calls that check or
 * settle it. Error numbers from the native side become failure codes in a translation that needs
 * no native call.
 */
#include "diagnostics/native/Store.h"

#include "engine/language/Format.h"
#include "engine/objects/NativeClass.h"
#include "engine/platform/Log.h"
#include "enums/PurchaseFailureCodes.h"
#include "enums/PurchasePlatforms.h"

ENUM_MEMBERS(ProductState, ProductInfoNone, ProductInfoFetching, ProductInfoDone, ProductInfoError,
             ProductInfoErrorNA, ProductInfoDoneRefreshing)

namespace VNPlugin {
namespace {

const NativeClass StoreClass("com.keldra.ashenreach3.store.VNStoreInterface");

// These numbers come from the native side and must keep their values. There is no entry for -1003,
// so it is translated like an unknown number.
enum NativeErrorCode {
  IABHELPER_MISSING_TOKEN = -1007,
  IABHELPER_UNKNOWN_PURCHASE_RESPONSE = -1006,
  IABHELPER_USER_CANCELLED = -1005,
  IABHELPER_SEND_INTENT_FAILED = -1004,
  IABHELPER_BAD_RESPONSE = -1002,
  IABHELPER_REMOTE_EXCEPTION = -1001,
};

}  // namespace

void Store::Init() { StoreClass.Call("Initialise"); }
void Store::Start() { StoreClass.Call("Start"); }
void Store::Update() { StoreClass.Call("Update"); }

void Store::UpdateSkuDetails(SkuDetails& details) {
  // Besides giving the state, this makes ProductId the product that the getters below answer for,
  // so no query for another product may come in between.
  details.ProductState = ProductState(StoreClass.Call<int>("GetProductInfo", details.ProductId));
  // In other states, ProductInfoDoneRefreshing among them, the record keeps its former texts
  // although its state is already the new one.
  if (details.ProductState == ProductState::ProductInfoDone) {
    // These answer for the product that was asked about last.
    details.Title = StoreClass.Call<std::string>("GetProductInfoName");
    details.Description = StoreClass.Call<std::string>("GetProductInfoDesc");
    details.CurrencyCode = StoreClass.Call<std::string>("GetProductInfoCurrencyCode");
    details.PriceString = StoreClass.Call<std::string>("GetProductInfoPrice");
    details.PriceClean = StoreClass.Call<std::string>("GetProductInfoPriceClean");
  }
  Log::Info(Format("UPDATE SKU - {0} - {1}", details.ProductId, details.ProductState));
}

bool Store::StartPurchaseFlow(const std::string& productId, const std::string& purchaseToken) {
  constexpr int kQuantity = 1;
  // The native side goes by position, and product and token are both strings, so the compiler
  // wouldn't notice a swap. The token is third here, but first in the two calls below.
  return StoreClass.Call<bool>("RequestPayment", productId, kQuantity, purchaseToken);
}

void Store::EndPurchaseFlow(const std::string& purchaseToken, const std::string& transactionId) {
  StoreClass.Call("EndPurchaseFlow", purchaseToken, transactionId);
}

bool Store::IsPurchaseInProgress(const std::string& purchaseToken, const std::string& productId) {
  return StoreClass.Call<bool>("IsPurchaseInProgress", purchaseToken, productId);
}

PurchasePlatforms Store::GetPlatformType() { return PurchasePlatforms::Google; }

PurchaseFailureCodes Store::TranslateNativeErrorCodes(int nativeErrorCode) {
  switch (nativeErrorCode) {
    case IABHELPER_MISSING_TOKEN:
      return PurchaseFailureCodes::FailedGoogleMissingToken;
    case IABHELPER_UNKNOWN_PURCHASE_RESPONSE:
      return PurchaseFailureCodes::FailedGoogleUnknownResponse;
    case IABHELPER_USER_CANCELLED:
      // Kept apart from the failures, so that callers can tell a player who changed their mind
      // from a payment that went wrong.
      return PurchaseFailureCodes::Cancelled;
    case IABHELPER_SEND_INTENT_FAILED:
      return PurchaseFailureCodes::FailedGoogleSendIntentFailed;
    case IABHELPER_BAD_RESPONSE:
      return PurchaseFailureCodes::FailedGoogleBadResponse;
    case IABHELPER_REMOTE_EXCEPTION:
      return PurchaseFailureCodes::FailedGoogleRemoteException;
  }
  // Reached by numbers without a case, such as 0 or -1003.
  return PurchaseFailureCodes::FailedUnhandledError;
}

}  // namespace VNPlugin
