#include "model/store/StorePurchase.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"

MEMBERS(StorePurchase)

Global<Event<>> StorePurchase::_onBeginTransaction;
Global<Event<bool>> StorePurchase::_onEndTransaction;

namespace {
constexpr TimeSpan kLongestWait{20 * TimeSpan::kSecond};
}

void StorePurchase::OnEnable() {
  Listen(GameServer4X::_onStoreBundlePurchaseResultReceived, &StorePurchase::OnResult);
}

bool StorePurchase::Buy(const Request& request, Callback<void(const Result&)> answered) {
  if (inProgress_) return false;
  inProgress_ = true;
  begun_ = ServerTime::CurrentTime();
  answered_ = std::move(answered);
  SetStatus(StateStatus::Requesting);
  _onBeginTransaction();
  GameServer4X::Send(request, {this, [this, id = request.storeBundleId](int, int status) {
                                 if (status != 0) OnResult({.storeBundleId = id});
                               }});
  return true;
}

bool StorePurchase::AwaitsResult() {
  return Instance && Instance->inProgress_ &&
         ServerTime::CurrentTime() - Instance->begun_ <= kLongestWait;
}

void StorePurchase::OnResult(const Result& result) {
  SetStatus(StateStatus::Idle);
  End(result);
}

void StorePurchase::End(const Result& result) {
  if (!std::exchange(inProgress_, false)) return;
  const auto answered = std::exchange(answered_, {});
  _onEndTransaction(result.success);
  answered(result);
}
