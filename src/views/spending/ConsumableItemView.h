#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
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

  /// A purchase or use begins, or is over.
  Event<bool> _onPurchasingStateChanged;

  void Refresh() override;
  int CompareTo(const ConsumableItemView* other) const;
  /// Buys one and uses it.
  void PurchaseItem();
  void ConsumeItem();
  /// Its end shows a moment later, when the server has told what came of it.
  void SetBuyingOrUsing(bool busy);

 protected:
  void OnEnable() override;
  void OnDisable() override;

  /// How many are of use at most.
  virtual int ConsumableCount() const { return 1; }
  /// Uses them, and ends with OnItemConsumed. The view may show another item by now.
  virtual void ConfirmConsumeItem(Resources item, int howMany) = 0;
  virtual void ProcessConsumeParameters(ConsumeMultipleDialogParameters&) const {}
  void OnItemConsumed();

 private:
  void Begin();
  void UseBought();
  void OnBought(Resources item, bool success);
  void AskHowMany(int most);

  TaskHandle ending_;
};

/// Items of some classes that the store sells. While one is being bought or used, all of them wait.
class ConsumableItemListView : public DynamicListView<ConsumableItemView> {
 public:
  std::vector<ResourceClasses> resourceClasses;

 protected:
  bool IncludeItem(const Ref<ResourceDefinition>& item) override;
  void ViewAdded(ConsumableItemView& view) override;
  void ViewRemoved(ConsumableItemView& view) override;
  bool ShowsClassOf(const ResourceDefinition& item) const;

 private:
  void OnButtonUpdate(bool disableAllButtons);
};
