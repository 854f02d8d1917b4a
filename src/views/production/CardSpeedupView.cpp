/*
 * Offers items that shorten or finish the troop production of a card. The list refills itself when
 * ParentCard changes and passes that card to its views. Each view takes the end time from the
 * card, measures what is left by the server's clock and spends items through TroopProduction.
 */
#include "views/production/CardSpeedupView.h"

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/cards/Card.h"
#include "model/production/TroopProduction.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "views/spending/ConsumeMultipleDialog.h"

MEMBERS(CardSpeedupView, EndTime, IsInstantComplete, CanInstantComplete)
MEMBERS(CardSpeedupListView, ParentCard)

void CardSpeedupView::SetCard(Ref<Card> card) {
  card_ = std::move(card);
  // An inactive view only keeps the card.
  if (ActiveAndEnabled()) Refresh();
}

void CardSpeedupView::Refresh() {
  ConsumableItemView::Refresh();
  // Ends the wait of an earlier refresh, so there is one at most.
  waiting_.Stop();
  CanInstantComplete = false;
  IsInstantComplete = Item() && Item()->type == Resources::InstantComplete;
  if (!card_ || card_->TroopsInProduction() < 1) return;
  EndTime = card_->ProductionEndTime;
  if (!IsInstantComplete) return;
  const double remaining = (*EndTime - ServerTime::CurrentTime()).TotalSeconds();
  CanInstantComplete = remaining <= 0;
  // With 12 seconds left it wakes after 12.5; the margin makes sure that the end has passed by
  // then and CanInstantComplete comes out true.
  if (remaining > 0) waiting_ = StartTask(RefreshWhenOver(remaining + 0.5));
}

Task CardSpeedupView::RefreshWhenOver(double seconds) {
  co_await Seconds(seconds);
  // Refresh stops whatever waiting_ holds, which would be this very task, so the handle is let go
  // first.
  waiting_ = {};  // this task goes on
  Refresh();
}

int CardSpeedupView::ConsumableCount() const {
  // Counted from the present time, so fewer items are needed the longer the player waits.
  return ResourceEffectDefinition::GetNumberOfSpeedupsRequired(
      Item()->type, *EndTime - ServerTime::CurrentTime());
}

void CardSpeedupView::ConfirmConsumeItem(int howMany) {
  // Without a card nothing is spent, but OnItemConsumed still runs.
  if (!card_) return OnItemConsumed();
  TroopProduction::Speedup(*card_, Item()->type, howMany, {this, [this] { OnItemConsumed(); }});
}

void CardSpeedupView::ProcessConsumeParameters(ConsumeMultipleDialogParameters& parameters) const {
  if (!card_) return;
  parameters.Task = {.Name = Format(StringTable::GetString(Strings::PRODUCING_MONSTER_AMOUNT),
                                    StringTable::GetString(card_->Labels[LabelTypes::Name]),
                                    card_->TroopsInProduction()),
                     .StartTime = card_->ProductionStartTime,
                     .EndTime = card_->ProductionEndTime};
}

void CardSpeedupListView::OnEnable() {
  ConsumableItemListView::OnEnable();
  // The definitions are the same for each card; setting them again is what brings the new card to
  // the views.
  Listen(ParentCard, [this] { SetItems(GetValues(GameDefinitions::Resources)); });
}

bool CardSpeedupListView::IncludeItem(const Ref<ResourceDefinition>& item) {
  return item->enabled && ConsumableItemListView::IncludeItem(item);
}

void CardSpeedupListView::ProcessView(ConsumableItemView& view, int) {
  // The cast is unchecked, so the list must be set up with views of this type.
  static_cast<CardSpeedupView&>(view).SetCard(ParentCard);
}
