/*
 * Shows gifts and keeps their expiry current without a message from the server. Refresh copies the
 * gift into the bound values and starts a task that waits for the expiry time, refreshes the view
 * and raises Expired. The list listens to that event to know whether it holds expired gifts.
 */
#include "events/gifts/GiftView.h"

#include "engine/language/CRCUtils.h"
#include "enums/ImageTypes.h"
#include "events/timed/EventRewardView.h"
#include "model/cards/Monster.h"
#include "model/gifts/GiftState.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"

MEMBERS(GiftView, Description, WonFor, SentTime, ExpiryTime, WillExpire, HasExpired, DisplayExpiry,
        Contents, Cards, IsEventGift, IsEventRank, IsEventMilestone, EventRank, EventMilestone,
        ClaimGift)
MEMBERS(GiftListView, ExpiredGiftsInList, IsDiscarding, DiscardExpired)

namespace {

std::string WonForOf(const Gift& gift) {
  if (gift.IsEventRank()) {
    // The same place at both ends names a single rank, not a range.
    return TitleOf(EventReward({.highPosition = gift.EventRank, .lowPosition = gift.EventRank}));
  }
  // Milestones count from 1 in the gift but from 0 in the reward, so milestone 1 is passed as 0.
  return gift.IsEventMilestone() ? TitleOf(EventReward({}, gift.EventMilestone - 1)) : "";
}

/// Unless the event has a picture.
ImageMap OrdinaryPicture() {
  ImageMap images;
  images.Set(ImageTypes::Icon, CRCUtils::GenerateInt("icons/gift"));
  return images;
}

}  // namespace

void GiftView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return;
  const Gift& gift = *Item();
  Description = gift.Description.ToString();
  SentTime = gift.SentTime;
  ExpiryTime = gift.ExpiryTime;
  DisplayExpiry = gift.DisplayExpiry;
  WillExpire = gift.ExpiryTime > ServerTime::CurrentTimeMS();
  // An expiry time of 0 means that the gift does not expire: both flags are then false.
  HasExpired = gift.ExpiryTime != 0 && !WillExpire;
  Contents = gift.Contents;
  Cards = std::vector<Ref<Card>>(gift.Cards.begin(), gift.Cards.end());
  WonFor = WonForOf(gift);
  PopulateImages(OrdinaryPicture(), gift.EventImage);
  IsEventGift = gift.IsEventGift;
  IsEventRank = gift.IsEventRank();
  IsEventMilestone = gift.IsEventMilestone();
  EventRank = gift.EventRank;
  EventMilestone = gift.EventMilestone;
  AwaitExpiry();
}

void GiftView::AwaitExpiry() {
  // The view may show another gift by now, so the wait for the former one ends first.
  expiry_.Stop();
  if (WillExpire && ActiveAndEnabled()) expiry_ = StartTask(RefreshOnceExpired());
}

/// Also when the device has slept meanwhile.
Task GiftView::RefreshOnceExpired() {
  co_await Until([this] { return ServerTime::CurrentTimeMS() > ExpiryTime; });
  // Refresh leads to AwaitExpiry, which stops the task in expiry_. Were this one still there, it
  // would be stopped before it could raise Expired.
  expiry_ = {};  // this task goes on
  Refresh();
  // Raised after the refresh, because RefreshSummary reads HasExpired from the views.
  Expired();
}

void GiftView::ClaimGift() {
  if (Item()) GiftState::Instance->ClaimGift(Item());
}

void GiftListView::OnEnable() {
  Listen(RefreshHandlers, &GiftListView::RefreshSummary);
  const auto showBusy = [this] { IsDiscarding = GiftState::Instance->IsDiscarding(); };
  Listen(PlayerOrder::Changed, showBusy);
  // Sets the value for now; the listener covers only later changes.
  showBusy();
  DynamicListView::OnEnable();
}

void GiftListView::ViewAdded(GiftView& view) {
  view.Expired += {this, &GiftListView::RefreshSummary};
}

void GiftListView::RefreshSummary() {
  bool expired = false;
  for (const GiftView& view : Views()) expired |= view.HasExpired;
  ExpiredGiftsInList = expired;
}

void GiftListView::DiscardExpired() { GiftState::Instance->DiscardExpired(); }
