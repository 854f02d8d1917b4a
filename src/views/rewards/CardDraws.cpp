/*
 * Shows the ways to draw cards from a pack, with the chance of each card and rarity, and lists the
 * cards that a purchase has brought. A tier view splits its tier into cards, their chances and
 * sums by rarity; the chance views turn such entries into percentages to read. The reveal dialog
 * remembers the purchase it was opened for, waits for the server's result for that bundle and then
 * for the cards themselves. Showing it again starts over, and cards that were awaited for a
 * different purchase are dropped.
 */
#include "views/rewards/CardDraws.h"

#include <algorithm>
#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Format.h"
#include "enums/LabelTypes.h"
#include "enums/Rarities.h"
#include "enums/Resources.h"
#include "model/cards/MonsterSortParams.h"
#include "model/store/StoreBundlePurchaseCallbackParameters.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "protocol/Store.h"
#include "texts/StringTable.h"
#include "views/rewards/DrawnCards.h"

MEMBERS(CardDrawTierView, highlight, DrawQuanity, IsGoldDraw, ResourceDef, TierName, Cards,
        CardChances, RarityChances, OnSelected, OnDeselected)
MEMBERS(CardChanceView, Card, Rarity, IsVariant, ChancePercentage, Chance)
MEMBERS(RarityChanceView, Rarity, ChancePercentage, Chance)
MEMBERS(SimpleCardRevealDialog, CardsLoaded, newCards)
LIST(CardDrawTierListView, CardDrawTierView)
LIST(CardChanceDynamicListView, CardChanceView)
LIST(RarityChanceDynamicListView, RarityChanceView)

Global<Event<CardDrawTierView&>> CardDrawTierView::_onCardDrawTierViewSelected;

/// What is unlikely never reads as if it were impossible.
static std::string TextOf(float percent) {
  constexpr float kLeast = 0.01f;
  // 12.3 reads "12%" and 0.25 reads "0.25%". 0.004 would round to "0.00", so it gets the text for
  // chances below 0.01 instead. Zero is caught here first and stays a plain "0%".
  if (percent >= 1 || percent <= 0) return ToText(percent, "N0") + "%";
  if (percent >= kLeast) return ToText(percent, "N2") + "%";
  return Format(StringTable::GetString(Strings::CHANCE_BELOW), ToText(kLeast, "N2"));
}

int CardChance::Compare(const CardChance& a, const CardChance& b) {
  // A card that is no monster, or a chance without a card, reaches the sort as null.
  return Monster::SortMonsterCards({}, dynamic_cast<const Monster*>(a.Card.get()),
                                   dynamic_cast<const Monster*>(b.Card.get()));
}

int CardDrawTier::CompareTo(const CardDrawTier* other) const {
  if (!other) return -1;
  const auto key = [](const CardDrawTier& tier) {
    // Gold makes the first part false and so the smaller key, and the return below reverses the
    // order, so that larger keys come first. Ten draws against one for the same currency give 0 -
    // 1 = -1 and go ahead; ten for gold against one for something else give 1 and go behind. What
    // counts is the currency, not IsGoldDraw.
    return std::pair(tier.Resource != Resources::Gold, tier.DrawQuantity);
  };
  return int(key(*this) < key(*other)) - int(key(*other) < key(*this));
}

bool CardDrawTier::operator==(const CardDrawTier& other) const {
  // Stricter than CompareTo, which also gives 0 for tiers that differ only in their name.
  return Resource == other.Resource && IsGoldDraw == other.IsGoldDraw &&
         StringId == other.StringId && DrawQuantity == other.DrawQuantity;
}

void CardDrawTierView::Refresh() {
  ItemView::Refresh();
  const Ref<CardDrawTier> tier = Item();
  if (!tier) return;
  ResourceDef = GameDefinitions::Resources[tier->Resource];
  DrawQuanity = tier->DrawQuantity;
  IsGoldDraw = tier->IsGoldDraw;
  TierName = Format(StringTable::GetString(tier->StringId), tier->DrawQuantity);
  if (const Ref<ResourceDefinition>& currency = ResourceDef) PopulateImages(currency->Images);
  std::vector<Ref<Card>> cards;
  std::vector<CardChance> chances;
  std::vector<RarityChance> rarities;
  for (const CardChance& chance : tier->CardChances) {
    // A chance without a card is left out of the rarity sums too. Cards and chances keep the same
    // length and order.
    if (!chance.Card) continue;
    cards.push_back(chance.Card);
    chances.push_back(chance);
    const Rarities rarity = chance.Card->CardRarity;
    auto sum = std::ranges::find(rarities, rarity, &RarityChance::Rarity);
    // A rarity joins the list when its first card turns up, starting from 0, so the rarities stand
    // in order of appearance. Two cards of one rarity with 2 and 3 percent add up to 5.
    if (sum == rarities.end()) sum = rarities.insert(sum, {rarity});
    sum->ChancePercentage += chance.ChancePercentage;
  }
  Cards.SetListValue(std::move(cards));
  CardChances.SetListValue(std::move(chances));
  RarityChances.SetListValue(std::move(rarities));
}

void CardDrawTierView::OnSelected() {
  // Listeners hear of it before the highlight comes on, so one that deselects every tier still
  // leaves this one lit.
  _onCardDrawTierViewSelected(*this);
  if (highlight) highlight->SetActive(true);
}

void CardDrawTierView::OnDeselected() {
  if (highlight) highlight->SetActive(false);
}

void CardChanceView::Refresh() {
  ItemView::Refresh();
  // Emptied first, so that nothing of the previous card remains where the new one has no such
  // entry, or where there is no card at all.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  BindingUtils::ClearValues(Stats);
  const Ref<::Card> card = Item().Card;
  Card = card;
  Rarity = card ? card->CardRarity : Rarities::Common;
  ChancePercentage = card ? Item().ChancePercentage : 0;
  Chance = TextOf(ChancePercentage);
  IsVariant = false;
  if (!card) return;
  PopulateLabels(card->Labels);
  PopulateImages(card->Images);
  // Rounded down: 12.9 is shown as 12.
  for (const auto& [stat, value] : card->Stats) Stats[stat] = std::floor(value);
  const auto* monster = dynamic_cast<const Monster*>(card.get());
  const Ref<MonsterDefinition> definition = monster ? monster->Definition() : nullptr;
  IsVariant = definition && definition->IsVariant();
  if (!IsVariant) return;
  // The variant's images are applied after the card's own, so this has to stay behind the call
  // above.
  if (const auto variant = GameDefinitions::MonsterVariantTypes[definition->Variant]) {
    PopulateImages(variant->Images);
  }
}

void RarityChanceView::Refresh() {
  ItemView::Refresh();
  Rarity = Item().Rarity;
  ChancePercentage = Item().ChancePercentage;
  Chance = TextOf(ChancePercentage);
  if (const auto rarity = GameDefinitions::Rarities[Item().Rarity]) PopulateLabels(rarity->Labels);
}

/// The result may come while another dialog covers this one.
void SimpleCardRevealDialog::OnCreate() {
  GameServer4X::_onStoreBundlePurchaseResultReceived +=
      {this, &SimpleCardRevealDialog::OnPurchaseResult};
}

void SimpleCardRevealDialog::OnShow(const GuiPageParameters& parameters) {
  purchase_ = parameters;
  CardsLoaded = false;
  // Takes away the cards of the previous purchase while the new ones are awaited.
  newCards.SetListValue({});
}

/// Only the first one for the pack counts.
void SimpleCardRevealDialog::OnPurchaseResult(const Server::StoreBundlePurchaseResult& result) {
  const auto* purchase = purchase_.As<StoreBundlePurchaseCallbackParameters>();
  if (CardsLoaded || !purchase) return;
  if (result.storeBundleId != purchase->PurchaseRequest.storeBundleId) return;
  DrawnCards::OnceThere(result.cardIds, {this, [this, bought = purchase_](DrawnCards::Cards cards) {
                                           // Checked again because the cards may come long after
                                           // the result: by then the dialog may have been shown
                                           // for another purchase, or another result may have
                                           // filled the list. `bought` is a copy from the time of
                                           // the result, to compare with.
                                           if (CardsLoaded || bought != purchase_) return;
                                           Monster::Sort(cards, {});
                                           CardsLoaded = true;
                                           newCards.SetListValue(std::move(cards));
                                         }});
}
