#include "engine/assets/FontAsset.h"

#include "engine/assets/Assets.h"
#include "engine/content/ContentFile.h"

namespace {

std::unique_ptr<Asset> LoadFont(const std::filesystem::path& file) {
  std::string source = file;
  if (file.extension() == ".json") source = ContentFile(file).Value()["font"].Text();
  try {
    return std::make_unique<FontAsset>(std::make_shared<Font>(source));
  } catch (const std::runtime_error& error) {
    throw ContentError(file.string() + ": " + error.what());
  }
}

const Assets::Kind kFonts(typeid(FontAsset), "fonts", {".ttf", ".otf", ".json"}, &LoadFont);

}  // namespace
