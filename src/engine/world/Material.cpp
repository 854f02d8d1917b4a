/*
 * Registers how materials are loaded from JSON files, and works out the colour that a material
 * gives at the current time.
 */
#include "engine/world/Material.h"

#include <cmath>
#include <numbers>

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

MEMBERS(Material, texture, textureScale, colour, tint, pulse)

static const Assets::Kind kMaterials(typeid(Material), "materials", {".json"},
                                     [](const ContentBytes& file) {
                                       auto material = std::make_unique<Material>();
                                       ContentFile content(file);
                                       Content<Material>::Load(*material, content.Value());
                                       return material;
                                     });

Colour Material::Shade() const {
  // A tint of 0.5 times 2 is 1 and changes nothing.
  Colour shade = colour * tint * Colour{2, 2, 2, 2};
  if (pulse > 0) {
    double turns = Clock::Time() / pulse;
    // With a pulse of 2 seconds the factor is 1 at 0, 0 at 1 and 1 again at 2.
    shade.a *= 0.5f + 0.5f * float(std::cos(turns * 2 * std::numbers::pi));
  }
  return shade;
}
