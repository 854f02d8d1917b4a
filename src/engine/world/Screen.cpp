/*
 * Draws a frame on the current painter: what each camera sees, in the cameras' order, then what
 * lies on the screen itself, then whatever the listeners to Drawn add, and at last the painter's
 * End. Drawables and listeners run inside Guarded, together with a function that names who was at
 * work. The painter belongs to somebody else and may be null.
 */
#include "engine/world/Screen.h"

#include "engine/drawing/Painter.h"
#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"
#include "engine/world/Camera.h"
#include "engine/world/Drawable.h"
#include "engine/world/ScenePainter.h"

namespace {

Global<Painter*> painter;

void DrawAll(const Camera* camera) {
  static std::vector<Drawable*> drawables;  // kept for its memory
  ScenePainter scene(*painter, camera);
  // The static list is filled anew for each camera and walked below, so nothing that a drawable
  // does in Draw may lead back into DrawAll.
  drawables = Drawable::All();
  Drawable::PutInOrder(drawables, camera, &scene);
  for (Drawable* drawable : drawables) {
    Guarded([&] { return drawable->Name() + " (" + TypeName(typeid(*drawable)) + "), Draw"; },
            [&] { drawable->Draw(scene); });
  }
}

void Tell(const Camera& camera, const Event<Painter&>& event) {
  Guarded([&] { return camera.Name() + ", around its drawing"; }, [&] { event(*painter); });
}

void DrawCamera(const Camera& camera) {
  Tell(camera, camera.BeforeDrawing);
  // A background fills the whole screen, over what earlier cameras drew; a camera without one
  // draws on top of that.
  if (camera.background) {
    static Triangles all;
    all.Clear();
    all.AddRect({0, 0, Screen::size.x, Screen::size.y}, {}, *camera.background);
    (*painter).Draw(all, {});
  }
  DrawAll(&camera);
  Tell(camera, camera.AfterDrawing);
}

}  // namespace

Global<Vector2> Screen::size(Vector2{1280, 720});
Global<float> Screen::dotsPerInch;
Global<Event<Painter&>> Screen::Drawn;

void Screen::SetPainter(Painter* next) {
  painter = next;
  if (next) size = next->Size();
}

void Screen::FreeUnused() {
  if (painter) (*painter).FreeUnused();
}

bool Screen::IsSeen() { return painter != nullptr; }

void Screen::Draw() {
  if (!painter) return;
  Painter& canvas = *painter;
  // Taken before the cameras draw, because their backgrounds are as large as this.
  size = canvas.Size();
  canvas.Begin();
  static std::vector<Camera*> cameras;
  Camera::PutInOrder(cameras);
  for (const Camera* camera : cameras) DrawCamera(*camera);
  DrawAll(nullptr);
  Guarded([] { return std::string("Who looks at a frame"); }, [&] { Drawn(canvas); });
  // What was drawn last is painted only now.
  Guarded([] { return std::string("The end of the frame's drawing"); }, [&] { canvas.End(); });
}
