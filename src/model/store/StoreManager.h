#pragma once

#include <variant>

#include "core/DictionaryWithDefault.h"
#include "core/MonoSingleton.h"
#include "diagnostics/native/SkuDetails.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"
#include "protocol/Store.h"

struct CompletedPurchase;
struct FailedPurchase;

/// Buys bundles with money. The game server opens a record for each purchase, the device's billing
/// service takes the payment, and the server checks the receipt and gives what was paid for.
///
/// What came of a payment is kept until the server has it, whatever happens to the connection or to
/// the session meanwhile.
class StoreManager : public MonoSingleton<StoreManager> {
 public:
  StoreManager();

  /// False where it can't be bought now.
  bool PurchaseSku(StoreBundles bundle);
  /// The product is known, and no purchase runs or has just been ordered.
  bool CanPurchase(const std::string& productId) const;
  /// Null for an unknown product.
  const SkuDetails* GetSkuDetails(const std::string& productId) const;
  void AddSku(const std::string& productId);
  PurchaseServiceStates ServiceState() const { return serviceState_; }

  static Global<Event<const SkuDetails&>> onSkuDetailsUpdated;
  static Global<Event<PurchaseServiceStates>> onServiceStateUpdated;

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  /// What the server is told of a payment.
  struct PaymentResult {
    enum class State { New, Sent, Lost };  // lost: the connection has ended, or the server failed

    std::variant<Server::PurchaseSuccess, Server::PurchaseFailure> message;
    std::string purchaseToken;
    State state = State::New;
  };

  void OnInitialised();
  void UpdateProduct(const std::string& productId);
  void PurchaseSuccessful(const CompletedPurchase& purchase);
  void PurchaseFailed(const FailedPurchase& purchase);
  void OnPurchaseAnswered(int message, int status);
  void OnPurchaseServiceUpdate(const Server::PurchaseServiceUpdate& update);
  void OnPurchaseRecordUpdated(const Server::PurchaseRecordUpdated& record);
  void SetServiceState(PurchaseServiceStates state);
  void StartPayment(const Server::PurchaseRecordUpdated& record);
  void OnBundlesUpdated();
  void Send(const Ref<PaymentResult>& result);
  Ref<PaymentResult> ResultOf(const std::string& purchaseToken) const;

  DictionaryWithDefault<std::string, Ref<SkuDetails>> storeProducts_;
  std::vector<Server::PurchaseRecordUpdated> withoutBundle_;  // not told of yet
  std::vector<Ref<PaymentResult>> results_;                   // until the server has them
  bool commsOpen_ = false;     // the server has told of its purchase service
  bool awaitsRecord_ = false;  // asked for one, and has not heard how things stand
  StoreBundles ordered_{};     // until the server has answered, or told of the purchase
  DictionaryWithDefault<StoreBundles, std::string> orderedProducts_;  // offers may go meanwhile
  PurchaseServiceStates serviceState_;
};
