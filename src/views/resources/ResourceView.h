#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/TimeSpan.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/GuiPageContent.h"

class EventItem;
struct ResourceDefinition;
enum class LootCategories : std::int32_t;
enum class ResourceClasses : std::int32_t;

/// One line of a cost, a reward or the contents of something.
class ResourceView : public ItemView<ResourceAmount> {
 public:
  Bindable<int> Amount, Level;
  Bindable<int> CurrentAmount;        ///< that the player has
  Bindable<int> MaxAmount, Headroom;  ///< what he can store, and how much more than this line
  Bindable<TimeSpan> Duration;        ///< the amount as seconds
  Bindable<bool> CanAfford, HideLabel, HasEvent;
  Bindable<Ref<EventItem>> Event;  ///< that the item belongs to

  void Refresh() override;

  /// Puts an item's effect into its texts: {0} is the value, "5m" of a speed-up, and {1} what it
  /// is of.
  static void ProcessLabels(LabelCells& labels, Resources type);

 protected:
  void OnEnable() override;
  void OnItemChanged() override;
};

/// Costs, rewards or contents. One that shows the first few of them can lead to all.
class ResourceListView : public DynamicListView<ResourceView> {
 public:
  void ShowFullResourceContentsDialog();
};

/// For s_dialog_resource_list.
struct ResourceListDialogParameters {
  std::vector<ResourceAmount> Resources;
  bool operator==(const ResourceListDialogParameters&) const = default;
};

class ResourceListDialog : public GuiPageContent {
 public:
  Bindable<std::vector<ResourceAmount>> ResourceList;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};

/// What the player has of one resource.
class CurrentResourceView : public ItemView<Resources> {
 public:
  Resources resourceType{};
  Bindable<int> Amount;

  void Refresh() override;

 protected:
  void OnEnable() override;
};

/// Something that a chest may hold.
class ResourceLootView : public ItemView<ResourceAmount> {
 public:
  Bindable<Resources> Type;
  Bindable<int> Level, MaxAmount;
  Bindable<ResourceClasses> Class;
  Bindable<LootCategories> Category;

  void Refresh() override;
  void ShowDetail();

 protected:
  void OnItemChanged() override;
};
