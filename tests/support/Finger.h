#pragma once

#include "engine/input/Input.h"

/// Touches the screen as a player does. Each step shows in a frame of its own.
class Finger {
 public:
  explicit Finger(int id = 0) : id_(id) {}

  void Down(Vector2 at) { Send(InputEvent::Kind::TouchDown, at); }
  void Move(Vector2 to) { Send(InputEvent::Kind::TouchMove, to); }
  void Up() { Send(InputEvent::Kind::TouchUp, at_); }

 private:
  void Send(InputEvent::Kind kind, Vector2 at) {
    at_ = at;
    Input::Take({.kind = kind, .position = at, .finger = id_});
  }

  int id_;
  Vector2 at_;
};
