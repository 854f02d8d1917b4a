#include "engine/world/Renderer.h"

#include "engine/objects/Members.h"

MEMBERS(Renderer, sharedMaterial)

Material& Renderer::OwnMaterial() {
  if (!own_ || sharedMaterial != own_.get()) {
    own_ =
        sharedMaterial ? std::make_unique<Material>(*sharedMaterial) : std::make_unique<Material>();
    sharedMaterial = own_.get();
  }
  return *own_;
}

Brush Renderer::Filling(const Picture* picture) const {
  return {.picture = picture, .tint = sharedMaterial ? sharedMaterial->Shade() : Colour{}};
}
