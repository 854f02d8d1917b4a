/*
 * Spans the screen with a canvas, draws the tree of widgets below it and finds the one under a
 * touch. Widgets enter themselves in the roles of their rectangles, and both walks, DrawTree and
 * Topmost, read them there through PartOf. They run in opposite orders, so that what is drawn last
 * is touched first. Camera and scale come from the outermost canvas, which RootOf finds. A canvas
 * with an order of its own is left out of the walk around it and starts its own in Draw.
 */
#include "engine/widgets/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Log.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/world/Camera.h"
#include "engine/world/Renderer.h"
#include "engine/world/ScenePainter.h"
#include "engine/world/Screen.h"

MEMBERS(Canvas, inWorld, camera, referenceResolution, pixelPerfect, ownOrder)

namespace {

// Stands for objects without a rectangle: they have no role themselves, but the walk goes on to
// their children.
const RectTransform::Roles kNoRoles;

/// What an object is among the widgets of a canvas; null where neither it nor anything below it is
/// a part of the canvas.
const RectTransform::Roles* PartOf(const Canvas& canvas, const Transform& at) {
  const SceneObject& object = at.Object();
  if (!object.ActiveSelf() || object.Destroyed()) return nullptr;
  const RectTransform* rect = at.AsRect();
  if (!rect) return &kNoRoles;
  const Canvas* other = rect->roles.canvas;
  // A nested canvas without an order of its own is walked as a part of this one. One that is
  // disabled takes everything below it out of the walk, and one with its own order is drawn by its
  // own call of Draw.
  bool apart = other && other != &canvas && (other->ownOrder || !other->Enabled());
  return apart ? nullptr : &rect->roles;
}

void DrawOnPage(Renderer& renderer, const Graphic::Pass& pass) {
  if (!renderer.MayShow(pass.painter)) return;
  // The painter carries the tint for this one renderer only. It is reset below, or it would colour
  // what is drawn next.
  pass.painter.tint = pass.tint;
  Guarded([&] { return renderer.Name() + ", drawing"; }, [&] { renderer.Draw(pass.painter); });
  pass.painter.tint = {};
}

/// What hangs there without being a widget covers its like as it does in the world.
void DrawFigures(const SceneObject& object, const Graphic::Pass& pass) {
  auto all = object.GetAllInChildren<Renderer>(SceneObject::Inactive::Skipped);
  std::erase_if(all, [](const Handle<Renderer>& one) { return !one->Enabled(); });
  // Stable, so that figures of the same layer and order stay as they were found.
  std::ranges::stable_sort(all, [](const Handle<Renderer>& a, const Handle<Renderer>& b) {
    return std::tie(a->sortingLayer, a->sortingOrder) < std::tie(b->sortingLayer, b->sortingOrder);
  });
  for (const Handle<Renderer>& one : all) DrawOnPage(*one, pass);
}

void DrawTree(const Canvas& canvas, const Transform& at, const Graphic::Pass& pass) {
  const RectTransform::Roles* roles = PartOf(canvas, at);
  if (!roles) return;
  // Works on a copy, so that siblings do not fade each other. A group of 0.5 within another of 0.5
  // leaves an alpha of 0.25.
  Graphic::Pass own = pass;
  if (roles->group) own.tint.a *= roles->group->opacity;
  if (roles->graphic) own.tint = own.tint * roles->graphic->tint;
  // Factors further down cannot bring back an alpha of zero, so the whole branch is skipped.
  if (own.tint.a <= 0) return;
  if (roles->graphic) {
    Guarded([&] { return at.Name() + ", drawing"; }, [&] { roles->graphic->Draw(own); });
  }
  if (roles->renderer) DrawOnPage(*roles->renderer, own);
  // Only the uppermost object without a rectangle does this, as DrawFigures already takes in the
  // renderers of all levels below. The walk starts at the rectangle of the canvas, so such an
  // object has a parent.
  if (!at.AsRect() && at.Parent()->AsRect()) DrawFigures(at.Object(), own);
  // The mask's own graphic is drawn before this and is not clipped. All copies of the pass share
  // one painter, so each push needs its pop after the children.
  if (roles->mask) own.painter.PushClip(at.AsRect()->LocalRect(), at.LocalToWorld());
  for (int i = 0; i < at.ChildCount(); ++i) DrawTree(canvas, at.Child(i), own);
  if (roles->mask) own.painter.PopClip();
}

Graphic* Topmost(const Canvas& canvas, const Transform& at, const ScreenRay& ray) {
  const RectTransform::Roles* roles = PartOf(canvas, at);
  if (!roles || (roles->group && !roles->group->IsInTheWay())) return nullptr;
  if (roles->mask && !ray.Hits(*at.AsRect())) return nullptr;
  // Children lie over their parent and later ones over earlier ones: they are asked from the last
  // to the first, and before the graphic of the object itself.
  for (int i = at.ChildCount() - 1; i >= 0; --i) {
    if (Graphic* found = Topmost(canvas, at.Child(i), ray)) return found;
  }
  bool caught = roles->graphic && roles->graphic->catchesTouches && ray.Hits(*at.AsRect());
  return caught ? roles->graphic : nullptr;
}

/// Calls `visit` with the roles of each rectangle around this one, nearest first.
template <class Visit>
void ForEachAround(const Component& widget, const Visit& visit) {
  // Starts at the parent: the roles of the widget's own rectangle are not visited.
  for (const Transform* at = widget.GetTransform().Parent().get(); at; at = at->Parent().get()) {
    if (const RectTransform* rect = at->AsRect()) visit(rect->roles);
  }
}

}  // namespace

void Canvas::OnCreate() {
  BaseHookRuns<Canvas, "OnCreate">();
  // Has to come before SpanScreen, which does nothing unless RootOf finds this canvas in the
  // roles.
  RectTransform::Of(*this).roles.canvas = this;
  SpanScreen();
}

void Canvas::OnDestroy() {
  BaseHookRuns<Canvas, "OnDestroy">();
  RectTransform::Of(*this).roles.canvas = nullptr;
}

// The screen's size and the camera may change at any time.
void Canvas::OnLateUpdate() {
  BaseHookRuns<Canvas, "OnLateUpdate">();
  SpanScreen();
}

void Canvas::OnChanged(const void*) {
  BaseHookRuns<Canvas, "OnChanged">();
  SpanScreen();
}

Canvas* Canvas::RootOf(const Component& widget) {
  const RectTransform* rect = widget.GetTransform().AsRect();
  Canvas* root = rect ? rect->roles.canvas : nullptr;
  ForEachAround(widget, [&](const RectTransform::Roles& roles) {
    // The nearest come first, so the last one to be stored is the outermost.
    if (roles.canvas) root = roles.canvas;
  });
  return root;
}

Vector2 Canvas::ScreenPoint(const Component& widget, Vector3 worldPoint) {
  const Canvas* canvas = RootOf(widget);
  const Camera* seen = canvas ? canvas->camera->get() : nullptr;
  // On a screen canvas without a camera, SpanScreen makes a unit of the world a pixel, so the
  // point needs no conversion.
  return (seen ? seen->WorldToScreen(worldPoint) : worldPoint).XY();
}

/// Not as a part of another canvas, and not hidden with one.
bool Canvas::DrawsItself() const {
  bool itself = true;
  ForEachAround(*this, [&](const RectTransform::Roles& roles) {
    // With no canvas around it the answer stays true. Otherwise it takes an order of its own, and
    // a single disabled canvas around it is enough to hide it.
    if (roles.canvas) itself &= ownOrder && roles.canvas->Enabled();
  });
  return itself;
}

bool Canvas::OnScreen() const {
  const Canvas* root = RootOf(*this);
  return root && !root->inWorld && !*root->camera && DrawsItself();
}

bool Canvas::SeenBy(const Camera& seeing) const {
  const Canvas* root = RootOf(*this);
  // Never true together with OnScreen: a root on the screen is seen by its own camera alone, and
  // by none if it has no camera.
  return root && (root->inWorld || *root->camera == &seeing) && DrawsItself();
}

bool Canvas::MayShow(const ScenePainter& painter) const {
  const Canvas* root = RootOf(*this);
  return !root || !root->inWorld ||
         painter.Sees(RectTransform::Of(*this).LocalRect(), GetTransform().LocalToWorld());
}

void Canvas::SpanScreen() {
  if (inWorld || RootOf(*this) != this) return;
  Vector2 pixels = Screen::size, least = *referenceResolution;
  // The smaller ratio wins, so that the reference fits both ways. On 1920 x 1080 pixels, a
  // reference of 1280 x 960 gives min(1.5, 1.125) = 1.125, and the canvas becomes about 1707 x 960
  // units.
  float scale = least.x > 0 && least.y > 0 ? std::min(pixels.x / least.x, pixels.y / least.y) : 1;
  if (!(scale > 0)) return;  // there is no screen yet
  // Stored before a camera turns the scale into units of the world below.
  pixelsPerUnit_ = scale;
  RectTransform& rect = RectTransform::Of(*this);
  rect.pivot = {0.5f, 0.5f};
  rect.SetSize(pixels / scale);
  Vector3 middle = pixels / 2;
  if (const Camera* seeing = camera->get()) {
    constexpr float kDistance = 10;
    middle = seeing->ViewportToWorld({0.5f, 0.5f, kDistance});
    Vector3 top = seeing->ViewportToWorld({0.5f, 1, kDistance});
    // Half the height of the view, divided by half the pixels, is the size of a pixel in the
    // world. If 5.4 units cover 540 pixels, that is 0.01, and a scale of 1.125 becomes 0.01125:
    // 960 units then fill the view's 10.8.
    scale *= (top - middle).Length() / (pixels.y / 2);
    rect.SetRotation(seeing->GetTransform().Rotation());
  }
  rect.SetLocalScale({scale, scale, scale});
  rect.SetPosition(middle);
}

/// Letters are made for the size at which they are seen. Coming nearer makes new ones only when it
/// doubles.
void Canvas::MeasureUnit(const ScenePainter& painter) {
  const Matrix4& world = GetTransform().LocalToWorld();
  Vector3 foot = painter.ToScreen(world.origin), head = painter.ToScreen(world.origin + world.up);
  float pixels = (head - foot).XY().Length();
  // Rounds up to a power of two: 100 pixels give 128. The 0.01 lets a size just above a power,
  // such as 128.5, stay at 128. Zero, infinite or undefined lengths keep the last value.
  if (std::isnormal(pixels)) pixelsPerUnit_ = std::exp2(std::ceil(std::log2(pixels) - 0.01f));
}

void Canvas::Draw(ScenePainter& painter) {
  Canvas* root = RootOf(*this);
  if (!root) return;
  if (root->inWorld) root->MeasureUnit(painter);
  Graphic::Pass pass{painter, {}, pixelPerfect, root->pixelsPerUnit_};
  // DrawTree begins at this canvas and does not meet the groups above it, so their opacity is
  // gathered here. A group on the canvas itself is left to DrawTree, or it would count twice.
  ForEachAround(*this, [&](const RectTransform::Roles& roles) {
    if (roles.group) pass.tint.a *= roles.group->opacity;
  });
  DrawTree(*this, GetTransform(), pass);
}

Handle<Graphic> Canvas::GraphicAt(Vector2 screenPoint) const {
  const Canvas* root = RootOf(*this);
  if (!root || !ActiveAndEnabled() || !DrawsItself()) return {};
  // Topmost does not see the groups above this canvas either; one of them that lets touches
  // through is enough to rule out everything here.
  bool isInTheWay = true;
  ForEachAround(*this, [&](const RectTransform::Roles& roles) {
    isInTheWay &= !roles.group || roles.group->IsInTheWay();
  });
  if (!isInTheWay) return {};
  return Topmost(*this, GetTransform(), ScreenRay(screenPoint, root->camera->get()));
}
