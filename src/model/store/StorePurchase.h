#pragma once

#include "engine/language/DateTime.h"
#include "engine/values/Callback.h"
#include "model/ServerStateBase.h"
#include "protocol/Store.h"

/// Buys bundles with what the player has in the game, one at a time.
class StorePurchase : public ServerStateBase<StorePurchase> {
 public:
  using Request = Server::RequestStoreBundlePurchase;
  using Result = Server::StoreBundlePurchaseResult;

  /// False while another purchase runs. `answered` hears what the server gave, or why it did not;
  /// a request that was lost has no success and no reason.
  bool Buy(const Request& request, Callback<void(const Result&)> answered = {});

  /// From the request until the result.
  static Global<Event<>> _onBeginTransaction;
  static Global<Event<bool>> _onEndTransaction;
  bool InProgress() const { return inProgress_; }
  /// The store must not change meanwhile. After 20 seconds without a result it may.
  static bool AwaitsResult();

 protected:
  void OnStart() override;
  void OnEnable() override;
  void ResetState() override { End({}); }

 private:
  void OnReconnected();
  void OnResult(const Result& result);
  void Finish(const Result& result);
  void End(const Result& result);

  bool inProgress_ = false;
  bool isHandled_ = false;  // the server has acknowledged the request
  int number_ = 0;          // of the purchase that was begun last
  StoreBundles bundle_{};   // that it is about
  DateTime begun_;
  Callback<void(const Result&)> answered_;
};
