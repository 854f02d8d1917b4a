#include "engine/assets/Sprite.h"

#include "engine/assets/Assets.h"
#include "engine/platform/Folders.h"

namespace {

std::unique_ptr<Asset> LoadSprite(const std::filesystem::path& file) {
  std::filesystem::path name = file.lexically_relative(Folders::content / "pictures");
  return std::make_unique<Sprite>(Assets::Find<Texture>(name.replace_extension().string()));
}

const Assets::Kind kSprites(typeid(Sprite), "pictures", {".svg", ".png", ".jpg"}, &LoadSprite);

}  // namespace

Sprite::Sprite(Handle<Texture> texture)
    : texture(texture), part(ImagePart::Whole(texture->picture)) {}
