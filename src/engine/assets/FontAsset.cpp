#include "engine/assets/FontAsset.h"

#include "engine/assets/Assets.h"
#include "engine/content/ContentValue.h"

static const Assets::Kind kFonts(typeid(FontAsset), "fonts", {".ttf", ".otf"},
                                 [](const std::filesystem::path& file) {
                                   try {
                                     return std::make_unique<FontAsset>(
                                         std::make_shared<Font>(file));
                                   } catch (const std::runtime_error& error) {
                                     throw ContentError(error.what());
                                   }
                                 });
