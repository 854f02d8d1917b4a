#pragma once

#include <map>

#include "engine/input/PointerEventData.h"
#include "engine/input/Touch.h"

/// Turns fingers, the mouse wheel and keys into events for the interface. This one serves every
/// device; derive from it to change when it is used or what a press does.
class InputModule : public Component {
 public:
  virtual bool IsSupported() const { return true; }
  /// Takes over from another module. By default, as soon as a finger is down.
  virtual bool ShouldActivate() const;

  /// One frame of the active module.
  virtual void Process();
  /// Another module takes over, or the event system is switched off: presses and drags end without
  /// a click or drop, and nothing is selected any more.
  virtual void Deactivate();

  bool IsOverInterface(int finger) const;

 protected:
  /// An object was clicked, and still exists.
  virtual void OnClicked(SceneObject&) {}

  /// What is known of a finger, brought up to date with this frame.
  PointerEventData& Update(const Touch& touch);
  void Press(PointerEventData& data);
  void Release(PointerEventData& data);
  /// Tells the objects that the finger left or came over.
  void Enter(PointerEventData& data, Handle<SceneObject> object);
  void Drag(PointerEventData& data);
  void ProcessTouches();
  void ProcessWheel();
  void ProcessKeys();

 private:
  std::map<int, PointerEventData> fingers_;
};
