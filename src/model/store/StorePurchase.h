#pragma once

#include <optional>

#include "engine/language/DateTime.h"
#include "engine/values/Callback.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "protocol/Store.h"

/// Buys bundles with what the player has in the game, one at a time.
class StorePurchase : public ServerStateBase<StorePurchase> {
 public:
  using Request = Server::RequestStoreBundlePurchase;
  using Result = Server::StoreBundlePurchaseResult;

  /// False while another purchase runs. `answered` hears once what the server gave, or why it did
  /// not; a request that was lost has no success and no reason. A success counts when the server
  /// has acknowledged the request, too.
  bool Buy(const Request& request, Callback<void(const Result&)> answered = {});

  /// From the request until the result.
  static Global<Event<>> _onBeginTransaction;
  static Global<Event<bool>> _onEndTransaction;
  bool InProgress() const { return bool(current_); }
  /// The store must not change meanwhile. After 20 seconds without a result it may.
  static bool AwaitsResult();

 protected:
  void OnStart() override;
  void OnEnable() override;
  /// The login that follows tells what came of it.
  void ResetState() override { EndOnceTold(); }

 private:
  struct Purchase {
    StoreBundles bundle;
    Callback<void(const Result&)> answered;
    bool isHandled = false;        // the server has acknowledged the request
    std::optional<Result> result;  // of a success that waits for that
  };

  void EndOnceTold();
  void OnResult(const Result& result);
  void OnAcknowledged(const Ref<Purchase>& purchase, int status);
  void End(const Result& result);

  Ref<Purchase> current_;  // none while nothing is being bought
  DateTime begun_;
};
