/*
 * Opens an SDL window, or one on SDL's dummy driver when no desktop is there or wanted, and turns
 * SDL's events into InputEvents. TakeEvents empties SDL's queue, finds each event's kind in the
 * tables and lets Fill add what that kind needs. SDL gives mouse positions in points from the top
 * while callers work in pixels from the bottom, so Fill and StartText convert through
 * PixelsPerPoint and Size. Events that may cost the window its contents raise losses_, which paint
 * targets compare with the count at their last frame.
 */
#include "engine/drawing/Window.h"

#include <SDL.h>

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <unordered_map>

#include "engine/language/Numbers.h"
#include "engine/language/UncheckedMemory.h"

namespace {

/// Opens the screen, or memory in its place. True when there is a screen.
bool StartVideo(bool unseen) {
  const UncheckedMemory unchecked;
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // touches come as touches only
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // it shows what is being composed
  bool desktop = SDL_getenv("DISPLAY") || SDL_getenv("WAYLAND_DISPLAY");
  if (!unseen && desktop && SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
    // Starting can succeed on a driver without a screen, for instance when the environment names
    // one. The subsystem then stays started, but the window counts as unseen.
    std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "dummy" && driver != "offscreen";
  }
  // The override priority also beats an SDL_VIDEODRIVER environment variable, to which a plain
  // SDL_SetHint gives way.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "dummy", SDL_HINT_OVERRIDE);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    throw std::runtime_error(std::string("no window can be opened: ") + SDL_GetError());
  }
  return false;
}

using Kind = InputEvent::Kind;

const std::unordered_map<uint32_t, Kind> kKinds{{SDL_MOUSEMOTION, Kind::MouseMove},
                                                {SDL_MOUSEBUTTONDOWN, Kind::MouseDown},
                                                {SDL_MOUSEBUTTONUP, Kind::MouseUp},
                                                {SDL_MOUSEWHEEL, Kind::Wheel},
                                                {SDL_FINGERDOWN, Kind::TouchDown},
                                                {SDL_FINGERMOTION, Kind::TouchMove},
                                                {SDL_FINGERUP, Kind::TouchUp},
                                                {SDL_KEYDOWN, Kind::KeyDown},
                                                {SDL_KEYUP, Kind::KeyUp},
                                                {SDL_TEXTINPUT, Kind::Text},
                                                {SDL_QUIT, Kind::Quit}};
const std::unordered_map<uint32_t, Kind> kWindowKinds{
    {SDL_WINDOWEVENT_SIZE_CHANGED, Kind::Resized},
    {SDL_WINDOWEVENT_FOCUS_GAINED, Kind::FocusGained},
    {SDL_WINDOWEVENT_FOCUS_LOST, Kind::FocusLost}};
const std::unordered_map<SDL_Keycode, Key> kKeys{
    {SDLK_ESCAPE, Key::Back},    {SDLK_AC_BACK, Key::Back},  {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},       {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},        {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown}};
// The left button is not listed: Fill falls back to 0 for it.
const std::unordered_map<int, int> kButtons{{SDL_BUTTON_RIGHT, 1}, {SDL_BUTTON_MIDDLE, 2}};

/// Also when the window was covered, moved to another screen or resized.
bool LosesDrawing(const SDL_Event& event) {
  return event.type == SDL_WINDOWEVENT || event.type == SDL_RENDER_TARGETS_RESET ||
         event.type == SDL_RENDER_DEVICE_RESET;
}

template <class K, class V>
std::optional<V> Find(const std::unordered_map<K, V>& map, K key) {
  auto it = map.find(key);
  return it == map.end() ? std::nullopt : std::optional(it->second);
}

Key KeyOf(const SDL_Keysym& pressed) {
  if (pressed.sym == SDLK_a && (pressed.mod & KMOD_CTRL)) return Key::SelectAll;
  return Find(kKeys, pressed.sym).value_or(Key::Other);
}

/// The largest window up to that size that the screen has room for in its middle. What the desktop
/// draws around it, nobody knows before it is there: a title of 40 points as a rule.
SDL_Point FittingSize(int width, int height) {
  constexpr int kBeside = 16, kAboveAndBelow = 80;
  SDL_Rect room;
  // If the room is unknown, the wanted size stands. Otherwise 1280 x 720 on a usable area of 1280
  // x 680 becomes 1264 x 600, and the constructor asks for a maximised window because that is
  // smaller than wanted.
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {width, height};
  return {std::min(width, room.w - kBeside), std::min(height, room.h - kAboveAndBelow)};
}

}  // namespace

// StartVideo runs in the initialiser list, so the video subsystem is up before FittingSize asks
// for the display and the window is made.
Window::Window(const Settings& s) : unseen_(!StartVideo(s.unseen)) {
  const SDL_Point size = unseen_ ? SDL_Point{s.width, s.height} : FittingSize(s.width, s.height);
  const bool isSmaller = size.x < s.width || size.y < s.height;
  uint32_t flags = SDL_WINDOW_ALLOW_HIGHDPI | (s.resizable ? SDL_WINDOW_RESIZABLE : 0) |
                   (s.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) |
                   (isSmaller ? SDL_WINDOW_MAXIMIZED : 0);
  window_ = SDL_CreateWindow(s.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             size.x, size.y, flags);
  if (!window_) {
    // The reason is copied before the subsystem is shut down, which could change SDL's error text.
    // The shutdown is needed here because a constructor that throws gets no destructor call.
    std::string reason = SDL_GetError();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("no window can be opened: " + reason);
  }
  // SDL 2 can switch text input on by itself when video starts. Text events are to come only
  // between StartText and EndText.
  SDL_StopTextInput();
  opened_ = SDL_GetPerformanceCounter();
}

Window::~Window() {
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

double Window::Seconds() const {
  return static_cast<double>(SDL_GetPerformanceCounter() - opened_) /
         static_cast<double>(SDL_GetPerformanceFrequency());
}

/// Nothing while it is minimised, on every desktop.
Vector2 Window::Size() const {
  if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) return {};
  int width = 0, height = 0;
  SDL_GetWindowSizeInPixels(window_, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

float Window::DotsPerInch() const {
  float dots = 0;
  int display = SDL_GetWindowDisplayIndex(window_);
  return SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 ? dots : 0;
}

/// The desktop counts in points, which may be several pixels, and from the top.
Vector2 Window::PixelsPerPoint() const {
  int width = 1, height = 1;
  // With a window of 800 points that covers 1600 pixels this gives 2. While minimised, Size is
  // zero and so is the result.
  SDL_GetWindowSize(window_, &width, &height);
  Vector2 size = Size();
  return {size.x / static_cast<float>(width), size.y / static_cast<float>(height)};
}

void Window::Fill(InputEvent& to, const SDL_Event& from) const {
  auto point = [&](int x, int y) {
    // For a window 720 points high at 2 pixels per point, y = 100 from the top is 200 pixels down,
    // and 1440 - 200 gives 1240 from the bottom.
    Vector2 p = Vector2{static_cast<float>(x), static_cast<float>(y)} * PixelsPerPoint();
    return Vector2{p.x, Size().y - p.y};
  };
  // The kind must be set before the call, as it decides which member of SDL's event union may be
  // read.
  switch (to.kind) {
    case Kind::MouseMove:
      to.position = point(from.motion.x, from.motion.y);
      break;
    case Kind::MouseDown:
    case Kind::MouseUp:
      to.position = point(from.button.x, from.button.y);
      to.button = Find<int>(kButtons, from.button.button).value_or(0);
      break;
    case Kind::Wheel:
      to.position = point(from.wheel.mouseX, from.wheel.mouseY);
      to.wheel = {from.wheel.preciseX, from.wheel.preciseY};
      break;
    case Kind::TouchDown:
    case Kind::TouchMove:
    case Kind::TouchUp:
      // SDL gives touches as fractions of the window from 0 to 1, so they need no step through
      // points, only the flip of y.
      to.position = Size() * Vector2{from.tfinger.x, 1 - from.tfinger.y};
      to.finger = from.tfinger.fingerId;
      break;
    case Kind::KeyDown:
    case Kind::KeyUp:
      to.key = KeyOf(from.key.keysym);
      to.shift = from.key.keysym.mod & KMOD_SHIFT;
      break;
    case Kind::Text:
      to.text = from.text.text;
      break;
    default:
      break;
  }
}

std::vector<InputEvent> Window::TakeEvents() {
  std::vector<InputEvent> events;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    // Counted before the kind is looked up, because many window events that touch the drawing have
    // no InputEvent of their own.
    if (LosesDrawing(event)) ++losses_;
    // All window events share one type and differ in a second field, hence the second table.
    // Events found in neither table are dropped.
    auto kind = event.type == SDL_WINDOWEVENT ? Find<uint32_t>(kWindowKinds, event.window.event)
                                              : Find(kKinds, event.type);
    if (kind) Fill(events.emplace_back(InputEvent{.kind = *kind}), event);
  }
  return events;
}

void Window::StartText(Rect area) {
  Vector2 pixels = PixelsPerPoint();
  // The reverse of Fill's conversion: the area's upper edge becomes SDL's y. In a window 1440
  // pixels high at 2 pixels per point, an area with y = 200 and height 80 ends at 280, so its y is
  // (1440 - 280) / 2 = 580 and its height 40.
  SDL_Rect rect{ToInt(area.x / pixels.x), ToInt((Size().y - area.Max().y) / pixels.y),
                ToInt(area.width / pixels.x), ToInt(area.height / pixels.y)};
  SDL_SetTextInputRect(&rect);
  SDL_StartTextInput();
}

void Window::EndText() { SDL_StopTextInput(); }
