/*
 * Gathers elements into named layers under one canvas and keeps each layer sorted. An element
 * hands itself and its SiblingIndex to AddChild, which finds or makes the layer, flattens the
 * element onto the canvas and inserts it at its rank. The layers are remembered in layers_ and
 * found again by name, so `place` matters only for the first element of a layer.
 */
#include "ui/widgets/UIOrderCanvasWorldSpace.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

MEMBERS(UIOrderCanvasWorldSpace)
MEMBERS(UIOrderWorldSpaceComponent, SiblingIndex)

void UIOrderWorldSpaceComponent::MoveToCanvasWorldSpace(const std::string& plot,
                                                        const RectTransform& place) {
  UIOrderCanvasWorldSpace::Instance->AddChild(plot, place, Object(), SiblingIndex);
}

void UIOrderCanvasWorldSpace::AddChild(const std::string& layerName, const RectTransform& place,
                                       SceneObject& element, int siblingIndex) {
  // Empty handles are passed over before the name is read; if no other layer matches, a new one is
  // made.
  auto known = std::ranges::find_if(
      layers_, [&](const Handle<SceneObject>& layer) { return layer && layer->name == layerName; });
  SceneObject& layer =
      known != layers_.end() ? **known : CreateLayer(layerName, place, element.layer);

  // Onto the canvas, along its own depth.
  const Matrix4& canvas = GetTransform().LocalToWorld();
  // The depth is dropped in the canvas's own space, so this also holds for a tilted canvas: local
  // (3, 4, 7) becomes (3, 4, 0).
  Vector3 flat = canvas.Inverse().Point(element.GetTransform().Position());
  flat.z = 0;
  element.GetTransform().SetPosition(canvas.Point(flat));
  element.GetTransform().SetParent(layer.GetTransform());
  int index = 0;
  for (int i = 0; i < layer.GetTransform().ChildCount(); ++i) {
    const SceneObject& other = layer.GetTransform().Child(i).Object();
    const Handle<UIOrderWorldSpaceComponent> order = other.Get<UIOrderWorldSpaceComponent>();
    // The element is already a child here and must not count itself. Equal indices count as
    // earlier, so a newcomer stands behind them: a 2 that joins 1, 2 and 5 gets place 2, between 2
    // and 5.
    if (&other != &element && order && order->SiblingIndex <= siblingIndex) ++index;
  }
  element.GetTransform().SetSiblingIndex(index);
}

SceneObject& UIOrderCanvasWorldSpace::CreateLayer(const std::string& name,
                                                  const RectTransform& place, int layer) {
  SceneObject& made = SceneObject::NewRect(name, GetTransform());
  made.layer = layer;
  RectTransform& rect = *made.GetTransform().AsRect();
  rect.pivot = *place.pivot;
  rect.SetSize(place.Size());
  rect.SetPosition(place.Position());
  rect.SetRotation(place.Rotation());
  layers_.push_back(made);
  return made;
}
