/*
 * Opens an unseen SDL window of 200 by 100 and checks that it can be painted and read back, and
 * that raw SDL events come out of TakeEvents as the engine's own, in the order they were pushed.
 */
#include "engine/drawing/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/drawing/Painter.h"

namespace {

using Kind = InputEvent::Kind;

struct WindowTest : testing::Test {
  Window window{{.width = 200, .height = 100, .unseen = true}};

  // Throws away what opening the window put into the queue, so the tests find only their own
  // events.
  WindowTest() { window.TakeEvents(); }

  // SDL copies the event into its queue, so the address of the parameter is enough.
  static void Push(SDL_Event event) { SDL_PushEvent(&event); }
};

TEST_F(WindowTest, IsDrawnOnWithoutAScreen) {
  Painter painter(window);
  painter.Begin({1, 0, 0, 1});
  EXPECT_TRUE(window.Unseen());
  EXPECT_EQ(painter.Size(), (Vector2{200, 100}));
  EXPECT_EQ(painter.Capture().At(199, 99), (Colour8{255, 0, 0}));
  painter.End();
}

TEST_F(WindowTest, GivesWhatHappenedInOrderWithPositionsFromTheLowerLeft) {
  Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .x = 30, .y = 20}});
  Push({.tfinger = {.type = SDL_FINGERMOTION, .fingerId = 7, .x = 0.25f, .y = 0.1f}});
  Push({.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = -2, .mouseX = 5, .mouseY = 100}});
  Push({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_AC_BACK, .mod = KMOD_LSHIFT}}});
  Push({.text = {.type = SDL_TEXTINPUT, .text = "é"}});
  Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
  Push({.quit = {.type = SDL_QUIT}});

  auto events = window.TakeEvents();
  std::vector<Kind> kinds;
  for (auto& event : events) kinds.push_back(event.kind);
  ASSERT_EQ(kinds, (std::vector{Kind::MouseDown, Kind::TouchMove, Kind::Wheel, Kind::KeyDown,
                                Kind::Text, Kind::FocusLost, Kind::Quit}));
  // SDL counts y from the top, so 20 becomes 100 - 20 = 80.
  EXPECT_EQ(events[0].position, (Vector2{30, 80}));
  // SDL numbers the right button 3, the engine 1.
  EXPECT_EQ(events[0].button, 1);
  // Finger positions are fractions of the window: 0.25 * 200 = 50 and (1 - 0.1) * 100 = 90.
  EXPECT_EQ(events[1].position, (Vector2{50, 90}));
  EXPECT_EQ(events[1].finger, 7);
  EXPECT_EQ(events[2].wheel, (Vector2{0, -2}));
  EXPECT_EQ(events[3].key, Key::Back);
  EXPECT_TRUE(events[3].shift);
  EXPECT_EQ(events[4].text, "é");
}

}  // namespace
