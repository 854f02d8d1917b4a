/*
 * Carries a purchase from the order to the checked receipt. PurchaseSku asks the server for a
 * record, and the record's arrival in OnPurchaseRecordUpdated starts the payment with the billing
 * service. PurchaseSuccessful or PurchaseFailed then puts the outcome into results_, from where
 * OnUpdate sends it, and later states of the record close the payment. A record whose product
 * isn't known yet waits in withoutBundle_ until the bundles change. The service state, which
 * blocks further purchases meanwhile, comes from the server, apart from the changes made on
 * ordering and on a refusal.
 */
#include "model/store/StoreManager.h"

#include <algorithm>

#include "diagnostics/VNOutput.h"
#include "diagnostics/native/EventTrackerPlugin.h"
#include "diagnostics/native/NativePlugin.h"
#include "diagnostics/native/Store.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "enums/PurchaseFailureCodes.h"
#include "enums/PurchaseServiceStates.h"
#include "enums/PurchaseStates.h"
#include "model/store/StoreBundleState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/SessionEvents.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

using VNPlugin::Store;

MEMBERS(StoreManager)

Global<Event<const SkuDetails&>> StoreManager::onSkuDetailsUpdated;
Global<Event<PurchaseServiceStates>> StoreManager::onServiceStateUpdated;

namespace {

// Empty for an unknown bundle, or while there is no StoreBundleState.
std::string ProductOf(StoreBundles id) {
  const Ref<StoreBundleDefinition> bundle =
      StoreBundleState::Instance ? StoreBundleState::Instance->StoreBundles[id] : nullptr;
  return bundle ? bundle->productId : "";
}

// CanPurchase and PurchaseSku must use the same order, so that the first sees the request sent by
// the second.
PlayerOrder Opening() { return PlayerOrder::Of<Server::CreatePurchaseRecord>(); }

void TellOfFailure(PurchaseFailureCodes code) {
  switch (code) {
    case PurchaseFailureCodes::None:
      return;
    case PurchaseFailureCodes::Cancelled:
      return GeneralInfoDialog::ShowAtOnce(
          {Strings::STORE_PURCHASE_CANCELLED, Strings::ERROR_PURCHASE_CANCELLED});
    case PurchaseFailureCodes::FailedVerificationInternalError:
    case PurchaseFailureCodes::FailedVerificationCheck:
      return GeneralInfoDialog::ShowAtOnce(
          {Strings::MENU_ERROR, Strings::ERROR_PURCHASE_FAILED_VERIFICATION});
    default:
      return GeneralInfoDialog::ShowAtOnce(
          {Strings::MENU_ERROR, Strings::ERROR_PURCHASE_FAILED_GENERIC});
  }
}

}  // namespace

// Nothing can be bought until the server has sent the state of its purchase service.
StoreManager::StoreManager() : serviceState_(PurchaseServiceStates::ServiceUnavailable) {}

void StoreManager::OnStart() {
  Listen(NativePlugin::StoreInitialised, &StoreManager::OnInitialised);
  Listen(NativePlugin::StoreProductChanged, &StoreManager::UpdateProduct);
  Listen(NativePlugin::PurchaseSuccessful, &StoreManager::PurchaseSuccessful);
  Listen(NativePlugin::PurchaseFailed, &StoreManager::PurchaseFailed);
  Listen(GameServer4X::_onPurchaseRecordUpdated, &StoreManager::OnPurchaseRecordUpdated);
  Listen(GameServer4X::_onPurchaseServiceUpdate, &StoreManager::OnPurchaseServiceUpdate);
  Listen(StoreBundleState::_onUpdateStoreBundles, &StoreManager::OnBundlesUpdated);
  // Results of payments are not cleared here: they must still reach the server after the session.
  SessionEvents::_onShutdown += {this, [this] { withoutBundle_.clear(); }};
  // The listeners are in place before the billing service starts, so its first events are not
  // missed.
  Store::Init();
  Store::Start();
}

// Products.

const SkuDetails* StoreManager::GetSkuDetails(const std::string& productId) const {
  return storeProducts_[productId].get();
}

void StoreManager::AddSku(const std::string& productId) {
  if (storeProducts_.ContainsKey(productId)) return;
  const auto details = New<SkuDetails>(productId);
  // The product is registered before its details are requested, because UpdateProduct rejects
  // products it can't find.
  storeProducts_.Set(productId, details);
  Store::UpdateSkuDetails(*details);
}

void StoreManager::OnInitialised() {
  // Products may have been added before the billing service was ready, so their details are
  // fetched again.
  for (const auto& [id, details] : storeProducts_) Store::UpdateSkuDetails(*details);
}

void StoreManager::UpdateProduct(const std::string& productId) {
  const Ref<SkuDetails> details = storeProducts_[productId];
  if (!details) return VNOutput::LogError("Unexpected product ID " + productId);
  Store::UpdateSkuDetails(*details);
  onSkuDetailsUpdated(*details);
}

// Purchases.

bool StoreManager::CanPurchase(const std::string& productId) const {
  const SkuDetails* details = GetSkuDetails(productId);
  return serviceState_ == PurchaseServiceStates::Available && details &&
         details->ProductState == ProductState::ProductInfoDone && !Opening().IsOpen();
}

bool StoreManager::PurchaseSku(StoreBundles bundle) {
  const std::string product = ProductOf(bundle);
  if (!CanPurchase(product)) return false;
  GameServer4X::Send(Server::CreatePurchaseRecord{.storeBundleId = bundle},
                     Opening().UntilAnswered({this, &StoreManager::OnPurchaseAnswered}));
  awaitsRecord_ = true;
  ordered_ = bundle;
  // The name is kept because the offer may be removed before its record arrives, and StartPayment
  // would then have no product to charge for.
  orderedProducts_.Set(bundle, product);
  // The order closes with its answer while the payment still runs. From then on it is this state
  // that keeps CanPurchase false.
  SetServiceState(PurchaseServiceStates::PurchaseInProgress);
  return true;
}

/// Nothing follows a refusal. What was lost with the connection is settled at the next login, which
/// tells of the purchase if the server has heard of it.
void StoreManager::OnPurchaseAnswered(int, int status) {
  // ordered_ is still set only if no record has come for the order, so a lost connection is
  // reported just when the outcome is really unknown.
  const bool isUnknown = std::exchange(ordered_, {}) != StoreBundles();
  if (IsLost(status) && isUnknown) return RefusalMessage::ShowLost();
  if (!IsRefused(status)) return;
  // Once a service update has arrived, its state is newer than this refusal and must not be
  // overwritten.
  if (awaitsRecord_) SetServiceState(PurchaseServiceStates::Available);
  TellOfFailure(PurchaseFailureCodes::FailedUnhandledError);
}

void StoreManager::SetServiceState(PurchaseServiceStates state) {
  serviceState_ = state;
  onServiceStateUpdated(state);
}

/// What was lost goes again, unless the server had heard it after all.
void StoreManager::OnPurchaseServiceUpdate(const Server::PurchaseServiceUpdate& update) {
  // OnUpdate holds back all results until this is set.
  commsOpen_ = true;
  awaitsRecord_ = false;
  SetServiceState(update.purchaseServiceStateAndroid);
  for (const Server::PurchaseRecordUpdated& record : update.purchaseRecords) {
    OnPurchaseRecordUpdated(record);
  }
  // This comes after the records, which drop the results the server already has. If the lost ones
  // were made New first, OnPurchaseRecordUpdated would leave them in place and they would be sent
  // again.
  for (const Ref<PaymentResult>& result : results_) {
    if (result->state == PaymentResult::State::Lost) result->state = PaymentResult::State::New;
  }
}

void StoreManager::OnPurchaseRecordUpdated(const Server::PurchaseRecordUpdated& record) {
  const std::string token = record.purchaseRecordToken.value_or("");
  if (record.storeBundleId == ordered_) ordered_ = {};
  // A newer record replaces the one that waits under the same token, so OnBundlesUpdated doesn't
  // start a payment from an outdated state.
  std::erase_if(withoutBundle_, [&](const Server::PurchaseRecordUpdated& earlier) {
    return earlier.purchaseRecordToken == record.purchaseRecordToken;
  });
  const Ref<PaymentResult> result = ResultOf(token);
  const bool isHeard = record.purchaseState != PurchaseStates::PendingStoreResponse;
  // A result that is still New has yet to be sent, so it stays. While the record is pending, a
  // result stays as well, and StartPayment finds it and doesn't charge again.
  if (isHeard && result && result->state != PaymentResult::State::New) std::erase(results_, result);
  switch (record.purchaseState) {
    case PurchaseStates::PendingStoreResponse:
      return StartPayment(record);
    case PurchaseStates::AcceptedAwaitingVerification:
      return VNOutput::Log("The server checks the receipt of a purchase");
    case PurchaseStates::Verified:
      return Store::EndPurchaseFlow(token, record.transactionId);
    case PurchaseStates::PurchaseFailed:
      VNOutput::Log(Format("A purchase has failed: {0}", record.failureErrorCode));
      Store::EndPurchaseFlow(token, record.transactionId);
      return TellOfFailure(record.failureErrorCode);
  }
  VNOutput::LogError(Format("Unknown state of a purchase: {0}", record.purchaseState));
}

/// The server tells of a purchase again whenever the player logs in: he must not pay twice, nor be
/// asked again for what he has just refused to pay.
void StoreManager::StartPayment(const Server::PurchaseRecordUpdated& record) {
  const std::string token = record.purchaseRecordToken.value_or("");
  std::string product = ProductOf(record.storeBundleId);
  if (product.empty()) product = orderedProducts_[record.storeBundleId];
  // After a restart orderedProducts_ is empty, so a record that arrives before its bundle has to
  // wait here.
  if (product.empty()) return withoutBundle_.push_back(record);
  if (ResultOf(token) || Store::IsPurchaseInProgress(token, product)) return;
  Store::StartPurchaseFlow(product, token);
}

/// The store changes at the end of a frame only, after what the server told beside its bundles.
void StoreManager::OnBundlesUpdated() {
  // The list is emptied before the loop, because StartPayment puts a record back if its product is
  // still unknown.
  for (const auto& record : std::exchange(withoutBundle_, {})) StartPayment(record);
}

// Payments.

void StoreManager::PurchaseSuccessful(const CompletedPurchase& purchase) {
  const Server::PurchaseSuccess message{.productSkuId = purchase.productId,
                                        .purchaseRecordToken = purchase.purchaseToken,
                                        .transactionId = purchase.transactionId,
                                        .receiptData = purchase.receiptData,
                                        .currencyCode = purchase.currency,
                                        .price = purchase.price,
                                        .signature = purchase.signature,
                                        .platform = Store::GetPlatformType()};
  // The result is only stored here. OnUpdate sends it, at once or when the server is ready, and
  // the tracking below happens once however often it is sent.
  results_.push_back(New<PaymentResult>(message, purchase.purchaseToken));
  EventTrackerPlugin::TrackPurchase(purchase.productId, purchase.currency, purchase.price,
                                    purchase.quantity);
}

void StoreManager::PurchaseFailed(const FailedPurchase& purchase) {
  const Server::PurchaseFailure message{.productSkuId = purchase.productId,
                                        .purchaseRecordToken = purchase.purchaseToken,
                                        .failureErrorCode = purchase.code,
                                        .platform = Store::GetPlatformType(),
                                        .transactionId = purchase.transactionId,
                                        .nativeError = purchase.nativeCode};
  results_.push_back(New<PaymentResult>(message, purchase.purchaseToken));
}

void StoreManager::OnUpdate() {
  if (!commsOpen_) return;
  // The loop runs over a copy, since a handler may erase from results_ while a result is being
  // sent.
  for (const Ref<PaymentResult>& result : std::vector(results_)) {
    if (result->state == PaymentResult::State::New) Send(result);
  }
}

void StoreManager::Send(const Ref<PaymentResult>& result) {
  // The state is set before sending, so the next OnUpdate doesn't send it twice. A lost result is
  // not retried by OnUpdate either: it becomes New again with the next service update.
  result->state = PaymentResult::State::Sent;
  // The handler holds its own reference, so it still works if a record has removed the result from
  // the list; the erase then finds nothing.
  const AckHandler acknowledged{this, [this, result](int, int status) {
                                  if (IsHandled(status)) {
                                    std::erase(results_, result);
                                  } else {
                                    result->state = PaymentResult::State::Lost;
                                  }
                                }};
  std::visit(
      [&](const auto& message) {
        GameServer4X::Send(message, acknowledged, GameServer4X::Login::AnyPlayer);
      },
      result->message);
}

/// None once the server has it.
Ref<StoreManager::PaymentResult> StoreManager::ResultOf(const std::string& purchaseToken) const {
  // Without this, a record that has no token would match any result that has none, and the wrong
  // one could be dropped or a payment held back.
  if (purchaseToken.empty()) return {};
  const auto found = std::ranges::find_if(results_, [&](const Ref<PaymentResult>& result) {
    return result->purchaseToken == purchaseToken;
  });
  return found == results_.end() ? nullptr : *found;
}
