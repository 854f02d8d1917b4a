#include "net/PlayerOrder.h"

#include <algorithm>
#include <vector>

#include "core/CoroutineUtils.h"
#include "engine/platform/Log.h"

Global<Event<>> PlayerOrder::Changed;

namespace {

constexpr double kSecondsForNews = 0.5;

Global<std::vector<PlayerOrder>> open;

void TellOfChange() {
  Guarded([] { return std::string("An order of the player's"); }, [] { PlayerOrder::Changed(); });
}

}  // namespace

bool PlayerOrder::IsOpen() const { return std::ranges::count(open, *this) > 0; }

std::shared_ptr<const void> PlayerOrder::KeepOpen() const {
  open.push_back(*this);
  TellOfChange();
  return {nullptr, [order = *this](const void*) {
            const auto its = std::ranges::find(open, order);
            if (its == open.end()) return;  // the process was reset
            open.erase(its);
            TellOfChange();
          }};
}

AckHandler PlayerOrder::UntilAnswered(AckHandler acknowledged) const {
  return {kNoOwner,
          [hold = KeepOpen(), acknowledged = std::move(acknowledged)](int messageId, int status) {
            acknowledged(messageId, status);
            if (!IsHandled(status) || !CoroutineUtils::Instance) return;
            CoroutineUtils::Delay({kNoOwner, [hold] {}}, kSecondsForNews);
          }};
}
