/*
 * Loads typefaces, either from a font file in the content or by the name of one of the machine's
 * fonts that a .json file gives.
 */
#include "engine/assets/FontAsset.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/platform/Log.h"

namespace {

std::optional<std::string> ReadCut(const std::string& path) {
  std::optional<ContentBytes> file = ContentBytes::Find(path);
  return file ? std::optional(std::move(file->bytes)) : std::nullopt;
}

std::shared_ptr<Font> FontOfMachine(const std::string& name) {
  auto font = std::make_shared<Font>(name);
  // The font tells which name it really got, so a different one means that another font stands in.
  // That is worth a warning, but not a failure.
  if (font->name != name) {
    Log::Warning("This machine has no font " + name + ": " + font->name + " takes its place");
  }
  return font;
}

std::unique_ptr<Asset> LoadFont(const ContentBytes& file) {
  try {
    return std::make_unique<FontAsset>(file.path.extension() == ".json"
                                           ? FontOfMachine(ContentFile(file).Value()["font"].Text())
                                           : std::make_shared<Font>(file.path, &ReadCut));
  } catch (const std::runtime_error& error) {
    // Names the file, and turns the failure into the kind of error that content loaders throw.
    throw ContentError(file.path.string() + ": " + error.what());
  }
}

const Assets::Kind kFonts(typeid(FontAsset), "fonts", {".ttf", ".otf", ".json"}, &LoadFont);

}  // namespace
