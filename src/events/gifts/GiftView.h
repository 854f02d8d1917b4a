#pragma once

#include "model/gifts/Gift.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

class Card;

/// One gift of the inbox. It turns into an expired one by itself.
class GiftView : public NetworkItemView<ItemView<Ref<Gift>>> {
 public:
  Bindable<std::string> Description;
  Bindable<std::string> WonFor;                 // the medal or place in an event
  Bindable<std::int64_t> SentTime, ExpiryTime;  // in milliseconds since 1970
  Bindable<bool> WillExpire, HasExpired, DisplayExpiry;
  Bindable<std::vector<ResourceAmount>> Contents;
  Bindable<std::vector<Ref<Card>>> Cards;
  Bindable<bool> IsEventGift, IsEventRank, IsEventMilestone;
  Bindable<int> EventRank, EventMilestone;

  /// The gift has expired since the view was refreshed last.
  Event<> Expired;

  void Refresh() override;
  void ClaimGift();

 private:
  void AwaitExpiry();
  Task RefreshOnceExpired();

  TaskHandle expiry_;
};

/// Gifts, and what can be done with them: some can be claimed, others thrown away.
class GiftListView : public DynamicListView<GiftView> {
 public:
  Bindable<bool> ExpiredGiftsInList, IsDiscarding;

  void DiscardExpired();

 protected:
  void OnEnable() override;
  void ViewAdded(GiftView& view) override;

 private:
  void RefreshSummary();
};
