#pragma once

#include "engine/language/DateTime.h"
#include "views/spending/ConsumableItemView.h"

class Card;

/// An item that shortens the production of troops for a card, or ends it.
class CardSpeedupView : public ConsumableItemView {
 public:
  Bindable<DateTime> EndTime;  // of the production, by the server's clock
  Bindable<bool> IsInstantComplete;
  Bindable<bool> CanInstantComplete;  // it is over, but the server has not told so yet

  void SetCard(Ref<Card> card);
  void Refresh() override;

 protected:
  int ConsumableCount() const override;
  void ConfirmConsumeItem(int howMany) override;
  void ProcessConsumeParameters(ConsumeMultipleDialogParameters& parameters) const override;

 private:
  Task RefreshWhenOver(double seconds);

  Ref<Card> card_;
  TaskHandle waiting_;
};

class CardSpeedupListView : public ConsumableItemListView {
 public:
  /// The card in production.
  Bindable<Ref<Card>> ParentCard;

 protected:
  void OnEnable() override;
  bool IncludeItem(const Ref<ResourceDefinition>& item) override;
  void ProcessView(ConsumableItemView& view, int index) override;
};
