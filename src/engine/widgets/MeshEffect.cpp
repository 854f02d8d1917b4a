/*
 * Finds the graphic on the effect's own object and marks its vertices as changed; without a
 * graphic nothing happens.
 */
#include "engine/widgets/MeshEffect.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/Graphic.h"

Handle<Graphic> MeshEffect::GetGraphic() const { return Object().Get<Graphic>(); }

void MeshEffect::MarkVerticesChanged() const {
  if (Handle<Graphic> graphic = GetGraphic()) graphic->MarkVerticesChanged();
}
