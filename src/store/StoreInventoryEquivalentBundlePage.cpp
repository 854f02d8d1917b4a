#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "views/store/StoreBundlesPage.h"

namespace {

/// Offers of items that the player can also have in stock, such as boosts.
class StoreInventoryEquivalentBundlePage : public StoreBundlesPage {
 protected:
  bool IsMatchingBundle(const StoreBundleDefinition& bundle) const override {
    return StoreBundlesPage::IsMatchingBundle(bundle) && bundle.IsOfType(bundleType) &&
           bundle.inventoryEquivalent != Resources();
  }
};
MEMBERS(StoreInventoryEquivalentBundlePage)

}  // namespace
