/*
 * Ties a renderer to its object: to the rectangle's roles while it is enabled, to a canvas
 * somewhere above, and to a material. Filling reads sharedMaterial; own_ is a private copy that
 * OwnMaterial makes when it is first asked for.
 */
#include "engine/world/Renderer.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"

MEMBERS(Renderer, sharedMaterial)

void Renderer::OnEnable() {
  BaseHookRuns<Renderer, "OnEnable">();
  Drawable::OnEnable();
  if (RectTransform* rect = GetTransform().AsRect()) rect->roles.renderer = this;
}

void Renderer::OnDisable() {
  BaseHookRuns<Renderer, "OnDisable">();
  if (RectTransform* rect = GetTransform().AsRect()) rect->roles.renderer = nullptr;
  Drawable::OnDisable();
}

/// Every camera asks in every frame, so it is found out only after the object has moved.
bool Renderer::IsBelowCanvas() const {
  const Transform& place = GetTransform();
  if (placeSeen_ == place.Version()) return belowCanvas_;
  placeSeen_ = place.Version();
  belowCanvas_ = false;
  for (const Transform* at = &place; at && !belowCanvas_; at = at->Parent().get()) {
    const RectTransform* rect = at->AsRect();
    // Its own object counts too, and the search ends at the first canvas.
    belowCanvas_ = rect && rect->roles.canvas;
  }
  return belowCanvas_;
}

Material& Renderer::OwnMaterial() {
  // If another material was set since then, that one is copied afresh.
  if (!own_ || sharedMaterial != own_.get()) {
    own_ =
        sharedMaterial ? std::make_unique<Material>(*sharedMaterial) : std::make_unique<Material>();
    // Lets the next call find the same copy, and Filling use it.
    sharedMaterial = own_.get();
  }
  return *own_;
}

Brush Renderer::Filling(const Picture* picture) const {
  return {.picture = picture, .tint = sharedMaterial ? sharedMaterial->Shade() : Colour{}};
}
