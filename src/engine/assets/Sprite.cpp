/*
 * Makes sprites from pictures, with or without a settings file beside them. A bare picture becomes
 * a sprite of its whole texture; settings can choose another picture, cut out an area and change
 * border and density. Either way the pixels come from the Texture asset, so sprites of one sheet
 * share it.
 */
#include "engine/assets/Sprite.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/objects/Members.h"

template <>
struct Content<Border> : ContentOfValue<Border> {};
template <>
void ContentOfValue<Border>::Load(Border& field, const ContentValue& value) {
  Rect edges;  // four numbers as well
  Content<Rect>::Load(edges, value);
  field = {edges.x, edges.y, edges.width, edges.height};
}

namespace {

/// What the file beside a picture may say, in pixels.
struct SpriteSettings {
  std::string picture;  // another one than that of the same name
  Rect area;            // the part of it to show; none: all
  Border border;
  float density = 1;
};
MEMBERS(SpriteSettings, picture, area, border, density)

std::unique_ptr<Sprite> LoadWithSettings(std::string name, const ContentBytes& file) {
  ContentFile content(file);
  // The picture of the file's own name is the default, which loading replaces if the file names
  // another.
  SpriteSettings settings{.picture = std::move(name)};
  Content<SpriteSettings>::Load(settings, content.Value());
  Handle<Texture> texture = Assets::Find<Texture>(settings.picture);
  if (!texture) content.Value().Fail("there is no picture \"" + settings.picture + "\"");
  // Written this way round, it turns away NaN as well as 0, by which the scale below would divide.
  if (!(settings.density > 0)) content.Value()["density"].Fail("expected more than 0");

  Vector2 whole(float(texture->picture.Width()), float(texture->picture.Height()));
  Rect area = settings.area == Rect{} ? Rect{0, 0, whole.x, whole.y} : settings.area;
  auto [left, bottom, right, top] = settings.border;
  float scale = 1 / settings.density;
  // The area becomes fractions of the picture, while size and border are divided by the density.
  // In a sheet of 128 by 128, the area [0, 64, 32, 32] gives 0, 0.5, 0.25, 0.25; with density 2
  // the size is 16 by 16 and a border of 8 becomes 4.
  return std::make_unique<Sprite>(
      texture,
      ImagePart{{area.x / whole.x, area.y / whole.y, area.width / whole.x, area.height / whole.y},
                area.Size() * scale,
                {left * scale, bottom * scale, right * scale, top * scale}});
}

std::unique_ptr<Asset> LoadSprite(const ContentBytes& file) {
  std::string name = Assets::NameOf(file.path);
  if (file.path.extension() == ".json") return LoadWithSettings(std::move(name), file);
  return std::make_unique<Sprite>(Assets::Find<Texture>(name));
}

// With .json first, settings win over the bare picture of the same name.
const Assets::Kind kSprites(typeid(Sprite), "pictures",
                            {".json", ".pixels", ".svg", ".png", ".jpg"}, &LoadSprite);

}  // namespace

Sprite::Sprite(Handle<Texture> texture)
    : texture(texture), part(ImagePart::Whole(texture->picture)) {}
