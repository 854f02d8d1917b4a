/*
 * Runs one bundle purchase at a time, from the request to the one answer its caller hears. The
 * acknowledgement and the result may come in either order: a success that comes first is kept in
 * the purchase until the acknowledgement, while a failure ends it at once. OnResult,
 * OnAcknowledged and EndOnceTold all finish through End, which empties current_ before it tells
 * anybody, so a later message finds nothing to end twice.
 */
#include "model/store/StorePurchase.h"

#include "engine/objects/Members.h"
#include "enums/Strings.h"
#include "net/GameServer4X.h"
#include "net/ServerConnection.h"
#include "net/ServerTime.h"
#include "protocol/Session.h"

MEMBERS(StorePurchase)

Global<Event<>> StorePurchase::_onBeginTransaction;
Global<Event<bool>> StorePurchase::_onEndTransaction;

namespace {

constexpr TimeSpan kLongestWait{20 * TimeSpan::kSecond};

/// A refusal always has a reason.
StorePurchase::Result Refused(StorePurchase::Result result) {
  if (!result.failureReason) {
    result.failureReason = Server::OptionallyLocalisedString{
        .content = EnumName(Strings::ERROR_SHOP_OTHER_SERVER_ERROR), .inStringTable = true};
  }
  return result;
}

}  // namespace

void StorePurchase::OnStart() {
  GameServer4X::Connection()->_onSocketOpen += {this, &StorePurchase::EndOnceTold};
}

void StorePurchase::OnEnable() {
  Listen(GameServer4X::_onStoreBundlePurchaseResultReceived, &StorePurchase::OnResult);
}

bool StorePurchase::Buy(const Request& request, Callback<void(const Result&)> answered) {
  if (current_) return false;
  const auto purchase = New<Purchase>(request.storeBundleId, std::move(answered));
  // Set before the event is raised, so that a listener which calls Buy again gets false.
  current_ = purchase;
  begun_ = ServerTime::CurrentTime();
  SetStatus(StateStatus::Requesting);
  _onBeginTransaction();
  GameServer4X::Send(
      request, {this, [this, purchase](int, int status) { OnAcknowledged(purchase, status); }});
  return true;
}

void StorePurchase::OnAcknowledged(const Ref<Purchase>& purchase, int status) {
  purchase->isHandled = IsHandled(status);
  // End has already run and only the answer is due. A refusal overrides the kept success; a lost
  // acknowledgement does not.
  if (purchase->result) {
    purchase->answered(IsRefused(status) ? Refused({}) : *purchase->result);
  } else if (purchase == current_ && !purchase->isHandled) {
    End(IsRefused(status) ? Refused({}) : Result());
  }
}

/// A result that does not come with the login was lost: this is answered after all that. What the
/// server has not heard yet still goes.
void StorePurchase::EndOnceTold() {
  if (!current_ || !current_->isHandled) return;
  // The purchase is compared again when the answer comes, since its result may have arrived and
  // another purchase begun meanwhile.
  GameServer4X::Send(Server::SyncClocks(), {this, [this, purchase = current_](int, int) {
                                              if (purchase == current_) End({});
                                            }});
}

bool StorePurchase::AwaitsResult() {
  return Instance && Instance->current_ &&
         ServerTime::CurrentTime() - Instance->begun_ <= kLongestWait;
}

/// One about another bundle comes late, from a purchase that was given up.
void StorePurchase::OnResult(const Result& result) {
  const StoreBundles about = result.storeBundleId;
  // A result with the default bundle id names no bundle and is taken for the current purchase.
  if (!current_ || (about != current_->bundle && about != StoreBundles())) return;
  End(result.success ? result : Refused(result));
}

void StorePurchase::End(const Result& result) {
  const Ref<Purchase> purchase = std::exchange(current_, {});
  if (!purchase) return;
  SetStatus(StateStatus::Idle);
  const bool isComplete = purchase->isHandled || !result.success;
  if (!isComplete) purchase->result = result;
  _onEndTransaction(result.success);
  if (isComplete) purchase->answered(result);
}
