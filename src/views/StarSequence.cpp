/*
 * Applies two independent counts to a row of pictures, one for showing and one for lighting, on
 * enabling and after each property change.
 */
#include "views/StarSequence.h"

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(StarSequence, images, enabledColour, disabledColour, enabledOverrideSprite,
        disabledOverrideSprite, NumberActive, NumberEnabled)

void StarSequence::Refresh() {
  for (int i = 0; i < int(images.size()); ++i) {
    // An empty slot is skipped but keeps its index, so it still uses up one of the count.
    if (!images[std::size_t(i)]) continue;
    Graphic& star = *images[std::size_t(i)];
    if (NumberActive >= 0) star.Object().SetActive(i < NumberActive);
    if (NumberEnabled >= 0) Light(star, i < NumberEnabled);
  }
}

void StarSequence::Light(Graphic& star, bool isLit) {
  star.colour = isLit ? enabledColour : disabledColour;
  // Only an Image has a sprite to swap; other graphics change colour alone.
  auto* image = dynamic_cast<Image*>(&star);
  if (!image || !enabledOverrideSprite || !disabledOverrideSprite) return;
  image->sprite = isLit ? enabledOverrideSprite : disabledOverrideSprite;
}
