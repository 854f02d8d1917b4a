#include "model/store/StorePurchase.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "net/ServerConnection.h"
#include "net/ServerTime.h"

MEMBERS(StorePurchase)

Global<Event<>> StorePurchase::_onBeginTransaction;
Global<Event<bool>> StorePurchase::_onEndTransaction;

namespace {
constexpr TimeSpan kLongestWait{20 * TimeSpan::kSecond};
}

void StorePurchase::OnStart() {
  GameServer4X::Connection()->_onSocketOpen += {this, &StorePurchase::OnReconnected};
}

void StorePurchase::OnEnable() {
  Listen(GameServer4X::_onStoreBundlePurchaseResultReceived, &StorePurchase::OnResult);
}

bool StorePurchase::Buy(const Request& request, Callback<void(const Result&)> answered) {
  if (inProgress_) return false;
  inProgress_ = true;
  isHandled_ = false;
  bundle_ = request.storeBundleId;
  begun_ = ServerTime::CurrentTime();
  answered_ = std::move(answered);
  SetStatus(StateStatus::Requesting);
  _onBeginTransaction();
  const auto acknowledged = [this, number = ++number_](int, int status) {
    if (number != number_) return;  // it had its result, and the next one runs
    isHandled_ = IsHandled(status);
    if (!IsHandled(status)) Finish({});
  };
  GameServer4X::Send(request, {this, acknowledged});
  return true;
}

/// A result that has not come by now was lost. What the server has not heard yet still goes.
void StorePurchase::OnReconnected() {
  if (inProgress_ && isHandled_) Finish({});
}

bool StorePurchase::AwaitsResult() {
  return Instance && Instance->inProgress_ &&
         ServerTime::CurrentTime() - Instance->begun_ <= kLongestWait;
}

/// One about another bundle comes late, from a purchase that was given up.
void StorePurchase::OnResult(const Result& result) {
  if (result.storeBundleId == bundle_ || result.storeBundleId == StoreBundles()) Finish(result);
}

void StorePurchase::Finish(const Result& result) {
  SetStatus(StateStatus::Idle);
  End(result);
}

void StorePurchase::End(const Result& result) {
  if (!std::exchange(inProgress_, false)) return;
  const auto answered = std::exchange(answered_, {});
  _onEndTransaction(result.success);
  answered(result);
}
