#pragma once

#include "engine/content/Asset.h"
#include "engine/drawing/Font.h"

/// A typeface that content names and code hands around: a file in content/fonts, or one of the
/// machine's fonts that NAME.json names there: { "font": "NotoSerif-Regular" }
class FontAsset : public Asset {
 public:
  explicit FontAsset(std::shared_ptr<const Font> font) : font(std::move(font)) {}

  const std::shared_ptr<const Font> font;
};
