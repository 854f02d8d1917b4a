#pragma once

#include "engine/input/PointerEventData.h"

// What a component derives from to hear of a pointer event:
//
//   class Bell : public Component, public PointerClickHandler {
//    public:
//     void OnPointerClick(PointerEventData& data) override;
//   };
//
// An event goes to one object: the one under the finger or its nearest ancestor that handles it.
// All enabled components there get it, and it climbs no further.

struct PointerHandler {
  virtual ~PointerHandler() = default;
};

/// The finger came over the object or something below it. Goes to all ancestors, too.
struct PointerEnterHandler : PointerHandler {
  virtual void OnPointerEnter(PointerEventData& data) = 0;
};
struct PointerExitHandler : PointerHandler {
  virtual void OnPointerExit(PointerEventData& data) = 0;
};
struct PointerDownHandler : PointerHandler {
  virtual void OnPointerDown(PointerEventData& data) = 0;
};
/// The finger that pressed the object was lifted, wherever that was.
struct PointerUpHandler : PointerHandler {
  virtual void OnPointerUp(PointerEventData& data) = 0;
};
/// Pressed and lifted over the object, and not dragged in between.
struct PointerClickHandler : PointerHandler {
  virtual void OnPointerClick(PointerEventData& data) = 0;
};

/// The finger went down; a drag may follow.
struct PotentialDragHandler : PointerHandler {
  virtual void OnPotentialDrag(PointerEventData& data) = 0;
};
struct BeginDragHandler : PointerHandler {
  virtual void OnBeginDrag(PointerEventData& data) = 0;
};
/// Once per frame in which the dragging finger moved. Only objects that handle this are dragged.
struct DragHandler : PointerHandler {
  virtual void OnDrag(PointerEventData& data) = 0;
};
struct EndDragHandler : PointerHandler {
  virtual void OnEndDrag(PointerEventData& data) = 0;
};
/// Something else was dragged here and let go.
struct DropHandler : PointerHandler {
  virtual void OnDrop(PointerEventData& data) = 0;
};
/// The mouse wheel turned over the object.
struct ScrollHandler : PointerHandler {
  virtual void OnScroll(PointerEventData& data) = 0;
};

/// The Enter key, for the selected object.
struct SubmitHandler : PointerHandler {
  virtual void OnSubmit() = 0;
};
struct SelectHandler : PointerHandler {
  virtual void OnSelect() = 0;
};
/// The object is no longer the selected one; `touch` is null when no finger caused it.
struct DeselectHandler : PointerHandler {
  virtual void OnDeselect(const PointerEventData* touch) = 0;
};
