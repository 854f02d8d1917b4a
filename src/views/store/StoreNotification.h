#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/values/Ref.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/StoreBundleItemTypes.h"
#include "model/notifications/NotificationState.h"
#include "model/store/ItemStorePageParameters.h"

class StoreBundleDefinition;
struct ResourceDefinition;
namespace Server {
struct UpdateStoreBundles;
}

/// Counts offers of one kind, and shows how many there are by a badge of the store. It counts as
/// long as it exists, also while its page is hidden.
class StoreNotification : public Component {
 public:
  NotificationBadges notificationType{};  ///< None: only its group shows the count
  bool invert = false;                    ///< counts all others
  bool IncludeDiscounted = false, IncludePromoted = false;  ///< an offer that is both counts twice

  int NotificationDiscountedCount = 0, NotificationPromotedCount = 0, NotificationTotalCount = 0;

  void Refresh();

 protected:
  void OnCreate() override;

  /// Adds to the counts.
  virtual void GetCount();
  virtual bool Matches(const StoreBundleDefinition&) const { return false; }
  static StoreBundleItemTypes GetStoreBundleItemType(const StoreBundleDefinition& bundle);
  /// Null where it gives no resource first.
  static const ResourceDefinition* GetStoreBundleResourceDefinition(
      const StoreBundleDefinition& bundle);
};

/// By the kind of what the offer gives first, as the next two.
class StoreBundleItemTypeNotification : public StoreNotification {
 public:
  std::vector<StoreBundleItemTypes> itemTypes;

 protected:
  bool Matches(const StoreBundleDefinition& bundle) const override;
};

class ResourceClassNotification : public StoreNotification {
 public:
  std::vector<ResourceClasses> resources;

 protected:
  bool Matches(const StoreBundleDefinition& bundle) const override;
};

class ResourceTypeNotification : public StoreNotification {
 public:
  std::vector<Resources> resources;

 protected:
  bool Matches(const StoreBundleDefinition& bundle) const override;
};

/// What has no place of its own in the store.
class AnyOtherItemTypeNotification : public StoreNotification {
 protected:
  bool Matches(const StoreBundleDefinition& bundle) const override;
};

/// What a tab of the item store lists: there the player looks for it.
class ItemStoreTabNotification : public StoreNotification {
 public:
  ItemStoreTabs tab = ItemStoreTabs::None;

 protected:
  bool Matches(const StoreBundleDefinition& bundle) const override;
};

/// The sum of others.
class StoreNotificationGroup : public StoreNotification {
 public:
  std::vector<Handle<StoreNotification>> notifications;

 protected:
  void GetCount() override;
};

/// How many of the offers that the server has told of meanwhile the player can pay for now.
class StoreBundleItemTypeAffordNotification : public Component {
 public:
  NotificationBadges notificationType{};
  std::vector<StoreBundleItemTypes> storeBundleTypesToCheckCanAfford;
  std::vector<Resources> resourcesToMonitor;  ///< with which they are paid

  int NotificationTotalCount = 0;

  void CheckCanAfford();

 protected:
  void OnCreate() override;

 private:
  void OnStoreBundlesUpdated(const Server::UpdateStoreBundles& update);
  void OnResourcesUpdated(const std::vector<Resources>& types);

  std::vector<Ref<StoreBundleDefinition>> bundles_;  // of these kinds; events may share an id
};
