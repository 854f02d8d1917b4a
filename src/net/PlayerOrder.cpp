/*
 * Keeps the open orders in a list, where each entry lasts as long as a shared hold. The handlers
 * made here carry that hold, so an order closes once the last copy of it is gone, whether the
 * handler was called or just dropped.
 */
#include "net/PlayerOrder.h"

#include <algorithm>
#include <vector>

#include "core/CoroutineUtils.h"
#include "engine/platform/Log.h"
#include "net/NetworkItem.h"

Global<Event<>> PlayerOrder::Changed;

namespace {

using Hold = std::shared_ptr<const void>;

constexpr double kSecondsForNews = 0.5;

Global<std::vector<PlayerOrder>> open;

/// Also where a handler is destroyed, which may not fail.
void Tell(const Callback<void()>& listener) {
  Guarded([] { return std::string("An order of the player's"); }, listener);
}
void TellOfChange() {
  Tell({kNoOwner, [] { PlayerOrder::Changed(); }});
}

AckHandler KeepUntilAnswered(Hold hold, AckHandler acknowledged) {
  return {kNoOwner, [hold = std::move(hold), acknowledged = std::move(acknowledged)](int messageId,
                                                                                     int status) {
            acknowledged(messageId, status);
            if (!IsHandled(status) || !CoroutineUtils::Instance) return;
            CoroutineUtils::Delay({kNoOwner, [hold] {}}, kSecondsForNews);
          }};
}

}  // namespace

bool PlayerOrder::IsOpen() const { return std::ranges::count(open, *this) > 0; }

Hold PlayerOrder::KeepOpen() const {
  // Equal orders may stand here twice: each hold removes one entry, so the order stays open until
  // both are gone.
  open.push_back(*this);
  TellOfChange();
  // The pointer is null, yet its deleter still runs with the last copy; testing a hold for null
  // says nothing.
  return {nullptr, [order = *this](const void*) {
            const auto its = std::ranges::find(open, order);
            if (its == open.end()) return;  // the process was reset
            open.erase(its);
            TellOfChange();
          }};
}

AckHandler PlayerOrder::UntilAnswered(AckHandler acknowledged) const {
  return KeepUntilAnswered(KeepOpen(), std::move(acknowledged));
}

AckHandler PlayerOrder::UntilAnswered(NetworkItem& about, AckHandler acknowledged) const {
  const Callback<void()> free{&about, &NetworkItem::NetworkUpdateReceived};
  about.NetworkUpdateRequested();
  // The deleter owns the inner hold, so the object is freed first and the order closes after it.
  return KeepUntilAnswered(Hold(nullptr, [free, open = KeepOpen()](const void*) { Tell(free); }),
                           std::move(acknowledged));
}
