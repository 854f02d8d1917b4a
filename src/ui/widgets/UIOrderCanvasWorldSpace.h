#pragma once

#include "core/MonoSingleton.h"
#include "engine/objects/RectTransform.h"

/// The canvas for what floats over the city: each building plot has a layer on it, where buttons,
/// locks and notices stand in a fixed order, whoever made them first.
class UIOrderCanvasWorldSpace : public MonoSingleton<UIOrderCanvasWorldSpace> {
 public:
  /// Moves an element onto the layer of that name, which is made like `place` where it is missing.
  void AddChild(const std::string& layerName, const RectTransform& place, SceneObject& element,
                int siblingIndex);

 private:
  SceneObject& CreateLayer(const std::string& name, const RectTransform& place, int layer);

  std::vector<Handle<SceneObject>> layers_;
};

/// On an element: its place among the others of its plot.
class UIOrderWorldSpaceComponent : public Component {
 public:
  int SiblingIndex = 0;

  void MoveToCanvasWorldSpace(const std::string& plot, const RectTransform& place);
};
