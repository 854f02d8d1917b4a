/*
 * Gathers the benefits of an announcement into one list, in a fixed order: resources, contents of
 * the store bundle, then entries with an icon. Parallel lists of the definition are joined by
 * index.
 */
#include "model/interstitials/BroadcastBenefits.h"

#include "definitions/InterstitialDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "model/player/Benefit.h"
#include "model/store/StoreBundleState.h"

namespace {

/// Lists may be shorter than the one that they belong to.
template <class T>
T At(const std::vector<T>& list, std::size_t index) {
  // With three types but two amounts, the third type gets a default value instead of a read past
  // the end.
  return index < list.size() ? list[index] : T();
}

}  // namespace

std::vector<Ref<Benefit>> BenefitsOf(const BroadcastDefinition& announcement) {
  std::vector<Ref<Benefit>> all;
  auto add = [&](auto&&... values) { all.push_back(New<Benefit>(values...)); };
  for (std::size_t i = 0; i < announcement.resourceType.size(); ++i) {
    add(ResourceAmount(announcement.resourceType[i], At(announcement.amount, i),
                       At(announcement.level, i)));
  }
  const Handle<StoreBundleState> store = StoreBundleState::Instance;
  // No store state or an unknown bundle merely leaves this part out.
  const Ref<StoreBundleDefinition> bundle =
      store ? store->StoreBundles[announcement.storeBundleId] : nullptr;
  if (bundle) {
    for (const StoreBundleItem& item : bundle->Content) {
      // Items that carry no resource definition are skipped.
      if (item.ResourceDefinition)
        add(ResourceAmount(item.ResourceDefinition->type, item.Quantity));
    }
  }
  for (std::size_t i = 0; i < announcement.benefitIcon.size(); ++i) {
    add(announcement.benefitIcon[i], At(announcement.benefitTitle, i),
        At(announcement.benefitDescription, i));
  }
  return all;
}
