/*
 * Chooses the place to which the icon of a resource flies and shows there that something is on its
 * way. For searches the listed attractors by type and priority; the flying icon then calls
 * SetMiscAttraction once at its start and once at its end, and the count of these calls decides
 * when the animations play.
 */
#include "ui/flights/ResourceAttractor.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "enums/ResourceClasses.h"

using ResourceAttractorType = ResourceAttractor::ResourceAttractorType;

MEMBERS(ResourceAttractor, attractorType, resourceToAttract, attractorPriority, attractorAnimator,
        attractionStartAnim, attractionEndAnim, attractionParticle)
ENUM_MEMBERS(ResourceAttractorType, Misc, Specific, Crafting)

namespace {

// Of equal priorities the first in the list wins, as only a higher one replaces it; null if none
// fits.
template <class Fits>
Handle<ResourceAttractor> Strongest(const Fits& fits) {
  ResourceAttractor* best = nullptr;
  for (ResourceAttractor* one : ResourceAttractor::All()) {
    if (fits(*one) && (!best || one->attractorPriority > best->attractorPriority)) best = one;
  }
  return best;
}

bool IsForCrafting(Resources resource) {
  const auto definition = GameDefinitions::Resources[resource];
  // A resource without a definition isn't for crafting and so falls to the Misc attractors.
  if (!definition) return false;
  const ResourceClasses kind = definition->behaviour;
  return kind == ResourceClasses::CraftingMaterial || kind == ResourceClasses::HeroEquippable ||
         kind == ResourceClasses::CraftingRecipe;
}

}  // namespace

Handle<ResourceAttractor> ResourceAttractor::For(Resources resource) {
  auto ofType = [](ResourceAttractorType type) {
    return Strongest([&](const ResourceAttractor& one) { return one.attractorType == type; });
  };
  if (auto own = Strongest([&](const ResourceAttractor& one) {
        return one.attractorType == ResourceAttractorType::Specific &&
               one.resourceToAttract == resource;
      })) {
    return own;
  }
  // Stays null for other resources as well as where no Crafting attractor is listed; both cases
  // end at Misc.
  const Handle<ResourceAttractor> crafting =
      IsForCrafting(resource) ? ofType(ResourceAttractorType::Crafting) : nullptr;
  return crafting ? crafting : ofType(ResourceAttractorType::Misc);
}

void ResourceAttractor::SetMiscAttraction(bool attracts) {
  if (attractorType == ResourceAttractorType::Specific || !ActiveAndEnabled()) return;
  const bool before = attractionCount_ > 0;
  // Two icons on their way take the count through 1, 2, 1, 0, so the start animation plays with
  // the first and the end animation with the last. The floor of 0 absorbs the end of a flight
  // whose start was forgotten in OnDisable.
  attractionCount_ = std::max(attractionCount_ + (attracts ? 1 : -1), 0);
  const bool now = attractionCount_ > 0;
  if (now == before) return;
  if (attractorAnimator) attractorAnimator->Play(now ? attractionStartAnim : attractionEndAnim);
  if (attractionParticle && now) attractionParticle->SetActive(true);
}

void ResourceAttractor::OnDisable() {
  Listed::OnDisable();
  // Icons still flying can't report their end while it is disabled, so their count would never be
  // worked off.
  attractionCount_ = 0;
  if (attractorAnimator) attractorAnimator->Stop();
  if (attractionParticle) attractionParticle->SetActive(false);
}
