/*
 * Lays the overriding pictures over a copy of the first map, so the image cells are filled once
 * from the result.
 */
#include "ui/lists/ItemView.h"

#include "engine/assets/Sprite.h"

MEMBERS(ItemViewBase, Labels, Flags, Stats, Images, ValidItemSet, Refresh)

ItemViewBase::ItemViewBase() = default;
ItemViewBase::~ItemViewBase() = default;

void ItemViewBase::PopulateImages(const ImageMap& ids, const ImageMap& overrides) {
  ImageMap all = ids;
  for (const auto& [type, id] : overrides) all.Set(type, id);
  PopulateImages(all);
}
