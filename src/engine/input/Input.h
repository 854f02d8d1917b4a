#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Window.h"
#include "engine/input/Touch.h"
#include "engine/values/Global.h"

/// What the player does. It stays the same for a whole frame.
class Input {
 public:
  /// What a window reported, or a test made up. It shows in the frames that follow.
  static void Take(const InputEvent& event);

  static const std::vector<Touch>& Touches();

  /// The key went down in this frame. The device's back button is Key::Back, as is Escape.
  static bool WentDown(Key key);
  /// For whoever has answered the key: for others it did not go down.
  static void Use(Key key);
  /// The keys that went down and the texts that were entered in this frame, in their order.
  static const std::vector<InputEvent>& Typed();
  /// Where the player enters text, in pixels: the program opens the device's keyboard clear of it.
  static Global<std::optional<Rect>> textArea;

  static Vector2 MousePosition();
  /// Turns of the mouse wheel in this frame, right and up.
  static Vector2 Wheel();

  /// For the frame loop, once its clock shows the new frame.
  static void Advance();
};
