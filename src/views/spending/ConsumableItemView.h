#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "net/PlayerOrder.h"
#include "ui/lists/DynamicListView.h"

struct ConsumeMultipleDialogParameters;
struct ResourceDefinition;
enum class ResourceClasses : std::int32_t;

/// An item that the player has or buys for gold, and uses on something. What using it does is the
/// derived view's.
class ConsumableItemView : public ItemView<Ref<ResourceDefinition>> {
 public:
  Bindable<int> Owned;
  Bindable<bool> AnySpeedupsOwned;
  Bindable<bool> IsSold;         ///< one by one, for PremiumCost
  Bindable<bool> BuyingOrUsing;  ///< buttons wait meanwhile
  Bindable<ResourceAmount> PremiumCost;
  // Of one item.
  Bindable<TimeSpan> CooldownTime;  ///< until the next one can be used

  void Refresh() override;
  int CompareTo(const ConsumableItemView* other) const;
  /// Buys one and uses it.
  void PurchaseItem();
  void ConsumeItem();

 protected:
  /// Uses so many of an item. When it has been bought, the view may show another one, for something
  /// else, or be gone.
  using Use = Callback<void(Resources item, int howMany)>;

  void OnEnable() override;

  /// How many are of use at most.
  virtual int ConsumableCount() const { return 1; }
  /// What using the item orders: all that are bought or used for the same wait for one another.
  virtual PlayerOrder UseOrder() const = 0;
  virtual Use HowToUse() const = 0;
  virtual void ProcessConsumeParameters(ConsumeMultipleDialogParameters&) const {}
  void ShowBusy();

 private:
  void UseBought();
  void AskHowMany(int most);
};

/// Items of some classes that the store sells.
class ConsumableItemListView : public DynamicListView<ConsumableItemView> {
 public:
  std::vector<ResourceClasses> resourceClasses;

 protected:
  bool IncludeItem(const Ref<ResourceDefinition>& item) override;
  bool ShowsClassOf(const ResourceDefinition& item) const;
};
