#pragma once

#include <map>
#include <optional>

#include "engine/input/PointerEventData.h"

struct Touch;

/// Turns fingers, the mouse wheel and keys into events for the interface. This one serves every
/// device; derive from it to change when it is used, or to hear of clicks.
class InputModule : public Component {
 public:
  /// So long a player needs to see what is new. Until then what has appeared can be dragged, but
  /// takes no taps; nor does a second tap on the same spot reach what the first one has uncovered.
  float secondsToSee = 0;

  virtual bool IsSupported() const { return true; }
  /// Takes over from the module that is in use: as soon as a finger is down.
  virtual bool ShouldActivate() const;
  /// One frame of the module in use.
  virtual void Process();
  /// Another module takes over, or the event system is switched off: presses and drags end without
  /// a click or a drop.
  virtual void Deactivate();

  bool IsOverInterface(int finger) const;
  /// The player has had time to see that it is there.
  bool HasBeenSeen(const SceneObject& widget) const;
  /// It shows something else from now on: a finger that is down there meant what was there before.
  void ForgetPress(const SceneObject& changed);

 protected:
  /// An object was clicked, let that happen, and still exists.
  virtual void OnClicked(SceneObject&) {}

  void ProcessTouch(const Touch& touch);
  void ProcessWheel();
  void ProcessKeys();

 private:
  /// What was pressed last, and where.
  struct Tap {
    Vector2 place;
    double time = 0;
    Handle<SceneObject> widget;
    bool wasOnWidget = false;  // which may be gone
    bool wentOn = false;       // with taps that counted for nothing
  };

  bool IsStray(const PointerEventData& data);
  void Press(PointerEventData& data);
  void Drag(PointerEventData& data);
  void Release(PointerEventData& data);
  /// The finger is gone without a click or a drop.
  void Cancel(PointerEventData& data);

  std::map<int, PointerEventData> fingers_;
  std::optional<Tap> lastTap_;
  std::optional<int> strayFinger_;  // its press counts for nothing
  double seenUntil_ = 0;            // what has appeared before; by Clock::TouchTime
};
