/*
 * Takes pictures of pages and example scenes by driving the frame loop itself. Take picks the
 * names, logs in if there is a page among them, then shows, photographs and removes one after the
 * other; one that throws is counted, and the rest go on. Photograph saves a picture for each shape
 * of the screen and keeps a small copy of it. WriteSheet lays these copies out at the end.
 */
#include "client/Gallery.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <thread>

#include "client/Pages.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/TextLayout.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Folders.h"
#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "model/chat/ChatState.h"
#include "net/GameServer4X.h"
#include "session/AuthenticationManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

struct Shape {
  const char* name;
  int width, height;
};
constexpr Shape kShapes[] = {{"16x9", 1280, 720}, {"4x3", 1280, 960}};
// In pixels: the height of the small copies, the space between them, and the strip above them for
// the name.
constexpr int kSmallHeight = 180, kGap = 12, kName = 28;

const Colour kGround{0.95f, 0.91f, 0.82f, 1}, kInk{0.17f, 0.13f, 0.19f, 1};

std::vector<std::string> Names(const std::vector<std::string>& beginnings) {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator(Folders::content / "scenes")) {
    const std::string name = file.path().stem();
    const bool shows = Pages::IsPage(name) || name.starts_with("example_");
    const bool wanted = std::any_of(beginnings.begin(), beginnings.end(),
                                    [&](const auto& start) { return name.starts_with(start); });
    // Without beginnings everything that is a page or an example passes.
    if (shows && (beginnings.empty() || wanted)) names.push_back(name);
  }
  // A directory is listed in no particular order; sorting gives the sheet the same order each
  // time.
  std::sort(names.begin(), names.end());
  return names;
}

/// Long enough for what moves when a page opens.
void Settle() {
  // One second of game time, in five steps.
  for (int i = 0; i < 5; ++i) FrameLoop::Step(0.2);
}

// Runs frames that take no game time until the change is done, then turns its error, if there is
// one, into an exception.
void Finish(const Ref<const SceneChange>& change) {
  while (!change->done) FrameLoop::Step(0);
  if (!change->error.empty()) throw std::runtime_error(change->error);
}

/// Servers and threads need real time. Gives up after some seconds.
void WaitUntil(const std::function<bool()>& done) {
  // The limit counts the steps and not the time that the frames themselves take: about 1000 rounds
  // of 0.01 seconds. Nothing tells the caller which way the wait has ended, so whoever needs to
  // know asks again afterwards.
  constexpr double kStep = 0.01, kLongest = 10;
  for (double waited = 0; !done() && waited < kLongest; waited += kStep) {
    FrameLoop::Step(kStep);
    std::this_thread::sleep_for(std::chrono::duration<double>(kStep));
  }
}

/// Pages show what the server tells of the player.
void EnterGame() {
  auto loggedIn = [] {
    const Handle<ServerConnection> connection = GameServer4X::Connection();
    return connection && connection->LoginComplete;
  };
  Finish(Scenes::Load("session"));
  AuthenticationManager::BeginAuthentication();
  WaitUntil(loggedIn);
  WaitUntil([] { return ChatState::Instance->LoginCompleted; });
  // Running out of time is no failure here: the gallery goes on without a login.
  if (!loggedIn()) std::cerr << "Nobody is logged in: pages have nothing to show.\n";
}

void OpenPage(const std::string& name) {
  const auto isLoaded = [] { return !GuiPageLoader::IsLoading(); };
  // Dialogs and overlays get the main map behind them, loaded and at rest before they open.
  if (GuiList::SceneNameToPageType(name) != PageType::Menu) {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_main_map});  // behind it
    WaitUntil(isLoaded);
    Settle();
  }
  Pages::Open(name);
  WaitUntil(isLoaded);
  // The wait ends without telling whether the page has come, so the loader is asked. Take catches
  // the exception and counts the page as failed.
  if (!GuiPageLoader::IsLoaded(GuiList::SceneNameToIdentifier(name)))
    throw std::runtime_error("the page does not open");
}

void Show(const std::string& name) {
  Pages::IsPage(name) ? OpenPage(name) : Finish(Scenes::Load(name));
}

void Remove(const std::string& name) {
  if (!Pages::IsPage(name)) return Finish(Scenes::Unload(name));
  // Everything open is closed before the page is unloaded, the map behind it included.
  DialogSystem::CloseAllPages(true);
  OverlaySystem::HideAllPages();
  MenuSystem::CloseAllPages();
  GuiPageLoader::UnloadPage(GuiList::SceneNameToIdentifier(name));
  Settle();
}

void Draw(Painter& painter, const Picture& picture, Rect area) {
  Triangles mesh;
  mesh.AddRect(area, {0, 0, 1, 1}, Colour(1, 1, 1, 1));
  painter.Draw(mesh, {.picture = &picture});
}

Picture Smaller(const Picture& picture) {
  // Keeps the proportions: 1280x720 becomes 320x180, and 1280x960 becomes 240x180. The
  // multiplication comes first, as a whole-number division before it would lose the fraction.
  Picture small(picture.Width() * kSmallHeight / picture.Height(), kSmallHeight);
  Painter painter(small);
  painter.Begin();
  Draw(painter, picture, {0, 0, float(small.Width()), float(small.Height())});
  painter.End();
  return small;
}

}  // namespace

int Gallery::Take(const std::vector<std::string>& beginnings) {
  std::filesystem::create_directories(folder_);
  const std::vector<std::string> names = Names(beginnings);
  // Examples alone are taken without a login.
  if (std::any_of(names.begin(), names.end(), &Pages::IsPage)) EnterGame();
  int failed = 0;
  for (const std::string& name : names) {
    try {
      Show(name);
      Photograph(name);
      Remove(name);
    } catch (const std::exception& error) {
      std::cerr << name << ": " << error.what() << "\n";
      ++failed;
    }
    // If Photograph has thrown midway, its painter is gone by now, and the screen must not keep a
    // pointer to it.
    Screen::SetPainter(nullptr);
  }
  // WriteSheet reads the first entry, so there has to be one.
  if (!entries_.empty()) WriteSheet();
  return failed;
}

void Gallery::Photograph(const std::string& name) {
  Settle();
  Entry entry{name, {}};
  for (const Shape& shape : kShapes) {
    Picture canvas(shape.width, shape.height);
    Painter painter(canvas);
    Screen::size = painter.Size();
    Screen::SetPainter(&painter);
    for (int i = 0; i < 3; ++i) FrameLoop::Step(0.05);
    // Painter and canvas end with this round of the loop, so the screen has to let go of them
    // first.
    Screen::SetPainter(nullptr);
    canvas.SavePng(folder_ / (name + "-" + shape.name + ".png"));
    entry.small.push_back(Smaller(canvas));
  }
  entries_.push_back(std::move(entry));
}

// Arranges the entries in a grid that is about square. With both shapes a cell is 12 + 332 + 252 =
// 596 wide and 28 + 180 + 12 = 220 high. Ten entries give the root of 10 * 220 / 596, about 1.9,
// so 2 columns, and (10 + 2 - 1) / 2 = 5 rows.
void Gallery::WriteSheet() const {
  int width = kGap;
  for (const Picture& picture : entries_.front().small) width += picture.Width() + kGap;
  const int height = kName + kSmallHeight + kGap;
  const int count = int(entries_.size());
  const int columns = std::max(1, int(std::round(std::sqrt(double(count) * height / width))));
  Picture sheet(columns * width, (count + columns - 1) / columns * height);
  Painter painter(sheet);
  painter.Begin(kGround);
  std::vector<TextLayout> texts;  // they last until the frame's end
  // With room for all of them from the start, the texts do not move in memory while others are
  // added.
  texts.reserve(entries_.size());
  for (int i = 0; i < count; ++i) {
    float x = float(i % columns * width + kGap);
    // Heights count from the bottom up, so the first row starts at the sheet's full height and the
    // rows below subtract from it.
    const float top = float(sheet.Height() - i / columns * height);
    const TextLayout& text = texts.emplace_back(
        entries_[i].name,
        TextSettings{.size = 18, .bold = true, .colour = kInk, .wrap = false, .richText = false},
        Vector2{float(width), float(kName)});
    painter.Draw(text.triangles, {.picture = text.picture.get(), .snap = true},
                 {.origin = {x, top - kName, 0}});
    for (const Picture& picture : entries_[i].small) {
      const Vector2 size{float(picture.Width()), float(picture.Height())};
      Draw(painter, picture, {x, top - kName - size.y, size.x, size.y});
      x += size.x + kGap;
    }
  }
  painter.End();
  sheet.SavePng(folder_ / "sheet.png");
}
