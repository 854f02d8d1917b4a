#pragma once

#include "definitions/ResourceDefinitions.h"
#include "model/cards/Monster.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

class CardDynamicListView;
enum class Rarities : std::int32_t;
enum class Strings : std::int32_t;
namespace Server {
struct StoreBundlePurchaseResult;
}  // namespace Server

/// How likely a pack gives a card, in percent. Stronger cards come first.
struct CardChance {
  Ref<::Card> Card;
  float ChancePercentage = 0;

  static int Compare(const CardChance& a, const CardChance& b);
  bool operator==(const CardChance&) const = default;
};

/// How likely it gives any card of that rarity.
struct RarityChance {
  Rarities Rarity{};
  float ChancePercentage = 0;
  bool operator==(const RarityChance&) const = default;
};

/// One way to draw cards from a pack.
struct CardDrawTier {
  bool IsGoldDraw = false;
  Strings StringId{};  // its name
  int DrawQuantity = 0;
  std::vector<CardChance> CardChances;
  Resources Resource{};  // that it is paid with

  /// Draws for gold come last, and larger ones before smaller ones.
  int CompareTo(const CardDrawTier* other) const;
  /// Whatever the chances are.
  bool operator==(const CardDrawTier& other) const;
};

class CardDrawTierView : public ItemView<Ref<CardDrawTier>> {
 public:
  static Global<Event<CardDrawTierView&>> _onCardDrawTierViewSelected;

  Handle<SceneObject> highlight;  ///< while it is selected

  Bindable<int> DrawQuanity;
  Bindable<bool> IsGoldDraw;
  Bindable<Ref<ResourceDefinition>> ResourceDef;
  Bindable<std::string> TierName;
  Bindable<std::vector<Ref<Card>>> Cards;
  Bindable<std::vector<CardChance>> CardChances;
  Bindable<std::vector<RarityChance>> RarityChances;

  void Refresh() override;
  void OnSelected();
  void OnDeselected();
};

class CardChanceView : public ItemView<CardChance> {
 public:
  Bindable<Ref<::Card>> Card;
  Bindable<Rarities> Rarity;
  Bindable<bool> IsVariant;
  Bindable<float> ChancePercentage;
  Bindable<std::string> Chance;  // "12%", or "0.25%"

  void Refresh() override;
};

class RarityChanceView : public ItemView<RarityChance> {
 public:
  Bindable<Rarities> Rarity;
  Bindable<float> ChancePercentage;
  Bindable<std::string> Chance;

  void Refresh() override;
};

/// Lists the cards that a purchase brings, without turning them over one by one.
class SimpleCardRevealDialog : public GuiPageContent {
 public:
  Bindable<bool> CardsLoaded;
  Bindable<std::vector<Ref<Card>>> newCards;

 protected:
  void OnCreate() override;
  void OnShow(const GuiPageParameters& parameters) override;
  /// With the same cards, when the player has looked at one of them.
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void OnPurchaseResult(const Server::StoreBundlePurchaseResult& result);

  GuiPageParameters purchase_;
};
