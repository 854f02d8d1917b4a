/*
 * Keeps the inbox in step with the server and the badge in step with the clock. Each update
 * changes the map by id, rebuilds the sorted list from it, tells listeners and counts the badge
 * anew. Claiming and discarding only send requests and leave the map alone; a gift goes when an
 * update names it as removed.
 */
#include "model/gifts/GiftState.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "model/cards/Monster.h"
#include "model/notifications/NotificationState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Rewards.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(GiftState)

Global<Event<>> GiftState::_onUpdateGiftState;

void GiftState::OnEnable() {
  Listen(GameServer4X::_onUpdateGiftState, &GiftState::OnGiftStateUpdated);
}

void GiftState::ResetState() {
  Gifts.Clear();
  SortedGifts.clear();
  expiry_.Stop();
  _onUpdateGiftState();
}

void GiftState::OnGiftStateUpdated(const Server::UpdateGiftState& update) {
  for (const Server::Gift& record : update.giftsAdded) {
    AddOrRefresh(Gifts, record.id.value_or(""), record);
  }
  // Removals come after additions, so an id that is in both ends up gone.
  for (const std::string& id : update.giftsRemoved) Gifts.Remove(id);
  SortedGifts = GetValues(Gifts);
  StableSort(SortedGifts, [](const auto& a, const auto& b) { return a->CompareTo(b.get()); });
  _onUpdateGiftState();
  ShowBadge();
}

void GiftState::ShowBadge() {
  // Drops the wait for an earlier expiry, so that at most one is pending.
  expiry_.Stop();
  int claimable = 0;
  std::int64_t next = 0;
  for (const Ref<Gift>& gift : SortedGifts) {
    if (gift->HasExpired()) continue;
    ++claimable;
    // Finds the soonest expiry among gifts still valid; 0 means none so far, and gifts that stay
    // are passed over.
    if (gift->ExpiryTime != 0 && (next == 0 || gift->ExpiryTime < next)) next = gift->ExpiryTime;
  }
  NotificationState::SetUnseenNotifications(NotificationBadges::Gifts, claimable);
  if (next != 0) expiry_ = StartTask(ShowBadgeAfter(next));
}

/// Also when the device has slept meanwhile.
Task GiftState::ShowBadgeAfter(std::int64_t time) {
  // Strictly later, as in HasExpired: at the exact moment the gift would still count, and the same
  // wait would start again.
  co_await Until([&] { return ServerTime::CurrentTimeMS() > time; });
  // ShowBadge stops whatever expiry_ holds, which would be this very task if the handle weren't
  // let go first.
  expiry_ = {};  // this task goes on
  ShowBadge();
}

int GiftState::CountGiftsWithCards() const {
  return int(
      std::ranges::count_if(SortedGifts, [](const auto& gift) { return !gift->Cards.empty(); }));
}

void GiftState::ClaimGift(const Ref<Gift>& gift) {
  const auto order = PlayerOrder::Of<Server::ClaimGift>(gift->Id);
  if (order.IsOpen()) return;
  // Looks the gift up by id when asked, so the claim counts as done once an update has removed it.
  const auto isDone = [this, id = gift->Id] { return !Gifts[id]; };
  GameServer4X::Send(Server::ClaimGift{.giftId = gift->Id},
                     order.UntilAnswered(*gift, RefusalMessage::Unless({this, isDone})));
}

namespace {
PlayerOrder Discard() { return PlayerOrder::Of<Server::RemoveExpiredGifts>(); }
}  // namespace

bool GiftState::IsDiscarding() const { return Discard().IsOpen(); }

void GiftState::DiscardExpired() {
  if (IsDiscarding()) return;
  GameServer4X::Send(Server::RemoveExpiredGifts(), Discard().UntilAnswered());
}
