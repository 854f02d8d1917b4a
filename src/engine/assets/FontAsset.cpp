#include "engine/assets/FontAsset.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"

namespace {

std::optional<std::string> ReadCut(const std::string& path) {
  std::optional<ContentBytes> file = ContentBytes::Find(path);
  return file ? std::optional(std::move(file->bytes)) : std::nullopt;
}

std::unique_ptr<Asset> LoadFont(const ContentBytes& file) {
  try {
    return std::make_unique<FontAsset>(
        file.path.extension() == ".json"
            ? std::make_shared<Font>(ContentFile(file).Value()["font"].Text())
            : std::make_shared<Font>(file.path, &ReadCut));
  } catch (const std::runtime_error& error) {
    throw ContentError(file.path.string() + ": " + error.what());
  }
}

const Assets::Kind kFonts(typeid(FontAsset), "fonts", {".ttf", ".otf", ".json"}, &LoadFont);

}  // namespace
