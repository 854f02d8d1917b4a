#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"

/// Takes what an InputDragHandler drags here. Its object's BoxCollider2D says where "here" is.
class InputDropHandler : public Component {
 public:
  bool hidesDragObject = false;
  bool scalesDragObject = true;

  /// The dragged copy, and the point of the screen where it was lifted off.
  Event<SceneObject&, Vector2> Dropped;
  /// A copy is over it: every frame, with its movement in parts of the screen.
  Event<SceneObject&, Vector2> Covered;
  Event<SceneObject&> Left;

  SceneEvent<> onDrop;
  SceneEvent<> onDropValid;  ///< who listens to Dropped raises it for what he accepts

  void Drop(SceneObject& dropped, Vector2 start);
  void Accept() { onDropValid(); }
};
