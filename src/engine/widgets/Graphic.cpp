/*
 * Keeps a mesh from one drawing to the next. Changes only set a flag, so several of them between
 * two drawings cost a single build. Draw first calls UpdateMesh, which notices a new area or scale
 * by itself, and then skips what is empty or out of sight.
 */
#include "engine/widgets/Graphic.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/MeshEffect.h"
#include "engine/world/ScenePainter.h"

MEMBERS(Graphic, colour, catchesTouches, MarkVerticesChanged)

void Graphic::OnEnable() {
  BaseHookRuns<Graphic, "OnEnable">();
  RectTransform::Of(*this).roles.graphic = this;
  LayoutGroup::MarkWish(RectTransform::Of(*this));
  MarkVerticesChanged();
}

void Graphic::OnDisable() {
  BaseHookRuns<Graphic, "OnDisable">();
  RectTransform::Of(*this).roles.graphic = nullptr;
  LayoutGroup::MarkWish(RectTransform::Of(*this));
}

void Graphic::MarkVerticesChanged() {
  changed_ = true;
  VerticesChanged();
}

void Graphic::UpdateMesh(float pixelsPerUnit) {
  const RectTransform& rect = RectTransform::Of(*this);
  if (rect.Version() != placeSeen_) {
    placeSeen_ = rect.Version();
    Rect area = rect.LocalRect();
    // A new version need not mean a new area, and only a new area makes the mesh outdated.
    if (area != std::exchange(area_, area)) MarkVerticesChanged();
  }
  if (pixelsPerUnit != std::exchange(pixelsPerUnit_, pixelsPerUnit)) MarkVerticesChanged();
  // Cleared before building, so that a change marked meanwhile leads to another build.
  if (!std::exchange(changed_, false)) return;
  mesh_.Clear();
  BuildMesh(mesh_, area_);
  for (const Handle<MeshEffect>& effect : Object().GetAll<MeshEffect>()) effect->ModifyMesh(mesh_);
  // Measured after the effects, which may have moved the vertices.
  bounds_ = mesh_.Bounds();
}

void Graphic::Draw(const Pass& pass) {
  UpdateMesh(pass.pixelsPerUnit);
  const Matrix4& toWorld = GetTransform().LocalToWorld();
  if (mesh_.indices.empty() || !pass.painter.Sees(bounds_, toWorld)) return;
  Brush brush{
      .picture = Pixels(), .tint = pass.tint, .snap = pass.onWholePixels || OnWholePixels()};
  pass.painter.Draw(mesh_, brush, toWorld);
}
