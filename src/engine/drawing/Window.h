#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"

struct SDL_Window;
union SDL_Event;

enum class Key {
  Other,
  Back,
  Enter,
  Tab,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  PageUp,
  PageDown,
  SelectAll  ///< A with Control
};

/// What the player or the desktop did, as it came. Fields that a kind has no use for stay empty.
struct InputEvent {
  enum class Kind {
    MouseMove,
    MouseDown,
    MouseUp,
    Wheel,
    TouchDown,
    TouchMove,
    TouchUp,
    KeyDown,
    KeyUp,
    Text,
    FocusGained,
    FocusLost,
    Resized,
    Quit
  };

  Kind kind{};
  Vector2 position{};  ///< mouse and touches: pixels from the window's lower left
  Vector2 wheel{};     ///< notches, right and up
  int64_t finger = 0;  ///< touches
  int button = 0;      ///< mouse: 0 left, 1 right, 2 middle
  Key key{};
  bool shift = false;
  std::string text{};  ///< what typing gave, whatever the keyboard
};

/// The program's window with its input and its clock. Where there is no screen it opens all the
/// same, unseen, and is drawn on in memory.
class Window {
 public:
  struct Settings {
    std::string title{};
    int width = 1280, height = 720;
    bool fullScreen = false, resizable = true;
    bool unseen = false;  ///< keeps off a screen that there is
  };

  explicit Window(const Settings& settings);
  ~Window();
  Window(const Window&) = delete;

  /// Everything since the last call, in order.
  std::vector<InputEvent> TakeEvents();
  /// Real seconds since the window opened.
  double Seconds() const;

  Vector2 Size() const;       ///< pixels
  float DotsPerInch() const;  ///< 0 when unknown
  bool Unseen() const { return unseen_; }
  /// Grows whenever the desktop may have lost what was drawn.
  uint64_t Losses() const { return losses_; }

  /// Lets the player enter text; the area is where it appears, for the keyboard to keep clear of.
  void StartText(Rect area);
  void EndText();

  SDL_Window* Handle() const { return window_; }

 private:
  Vector2 PixelsPerPoint() const;
  void Fill(InputEvent& to, const SDL_Event& from) const;

  SDL_Window* window_ = nullptr;
  bool unseen_ = false;
  uint64_t opened_ = 0, losses_ = 1;
};
