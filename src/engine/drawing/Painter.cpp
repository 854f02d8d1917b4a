#include "engine/drawing/Painter.h"

#include <cmath>
#include <limits>

#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/RepeatTexture.h"
#include "engine/language/Numbers.h"

using Area = PaintBatch::Area;

namespace {

/// So far outside a picture its edge still counts as inside: coordinates are not exact.
constexpr float kEdge = 1e-4f;

Matrix4 OnWholePixels(Matrix4 m) {
  if (m.right.y != 0 || m.up.x != 0) return m;
  m.origin.x = std::round(m.origin.x);
  m.origin.y = std::round(m.origin.y);
  return m;
}

float Cross(Vector2 a, Vector2 b) { return std::abs(a.x * b.y - a.y * b.x); }

/// The picture with about as many pixels as will be seen, so that small images do not glitter.
const Picture* SeenAt(const Picture* picture, const Triangles& triangles, const Matrix4& m) {
  constexpr float kMostTexels = 1.5f * 1.5f;  // for each pixel
  if (!picture || triangles.indices.size() < 3) return picture;
  if (!picture->reduces || picture->filter == Picture::Filter::Nearest) return picture;
  const Vertex* v = triangles.vertices.data();
  const Vertex &a = v[triangles.indices[0]], &b = v[triangles.indices[1]],
               &c = v[triangles.indices[2]];
  float pixels =
      Cross(b.position - a.position, c.position - a.position) * Cross(m.right.XY(), m.up.XY());
  float texels = Cross(b.texture - a.texture, c.texture - a.texture) *
                 static_cast<float>(picture->Width()) * static_cast<float>(picture->Height());
  for (; texels > pixels * kMostTexels && pixels > 0 && picture->Width() > 1; texels /= 4) {
    picture = &picture->Half();
  }
  return picture;
}

/// Whether anything may be seen there: what lies around the vertices reaches into the area.
bool Reaches(const Triangles& triangles, const Matrix4& m, Rect area) {
  constexpr float kFar = std::numeric_limits<float>::infinity();
  Vector2 right = m.right.XY(), up = m.up.XY(), origin = m.origin.XY();
  Vector2 from = area.Min(), to = area.Max(), least{kFar, kFar}, most{-kFar, -kFar};
  for (const Vertex& vertex : triangles.vertices) {
    Vector2 p = right * vertex.position.x + up * vertex.position.y + origin;
    least = {std::min(least.x, p.x), std::min(least.y, p.y)};
    most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    if (least.x <= to.x && least.y <= to.y && most.x >= from.x && most.y >= from.y) return true;
  }
  return false;
}

int Pixel(float f, int least, int most) { return std::clamp(ToInt(std::round(f)), least, most); }

}  // namespace

struct Painter::Impl {
  std::unique_ptr<PaintTarget> target;
  PaintBatch batch;
  Triangles pieces;  ///< of repeated textures; kept for its memory
  std::vector<Area> clips;
  float height = 0;

  void Flush() {
    if (!batch.indices.empty()) target->Fill(batch);
    batch.vertices.clear();
    batch.indices.clear();
  }

  /// Turns the triangles the way drivers have them. Takes none and says no when the picture
  /// repeats.
  bool Append(const Triangles& triangles, const Brush& brush, const Matrix4& m) {
    size_t first = batch.vertices.size();
    batch.vertices.resize(first + triangles.vertices.size());
    Vertex* to = batch.vertices.data() + first;
    Vector2 right = m.right.XY(), up = m.up.XY(), origin = m.origin.XY();
    float least = 0, most = 1;
    for (const Vertex& from : triangles.vertices) {
      Vector2 p = right * from.position.x + up * from.position.y + origin, t = from.texture;
      *to++ = {{p.x, height - p.y}, from.colour, {t.x, 1 - t.y}};
      least = std::min(least, std::min(t.x, t.y));
      most = std::max(most, std::max(t.x, t.y));
    }
    if (brush.picture && (least < -kEdge || most > 1 + kEdge)) {
      batch.vertices.resize(first);
      return false;
    }
    if (least < 0 || most > 1) KeepOnPicture(first);
    if (brush.tint != Colour{}) Tint(first, brush.tint);
    size_t index = batch.indices.size();
    batch.indices.resize(index + triangles.indices.size());
    for (int i : triangles.indices) batch.indices[index++] = static_cast<int>(first) + i;
    return true;
  }

  void KeepOnPicture(size_t first) {
    for (size_t i = first; i < batch.vertices.size(); ++i) {
      Vector2& t = batch.vertices[i].texture;
      t = {std::clamp(t.x, 0.0f, 1.0f), std::clamp(t.y, 0.0f, 1.0f)};
    }
  }

  void Tint(size_t first, Colour tint) {
    for (size_t i = first; i < batch.vertices.size(); ++i) {
      Colour8& colour = batch.vertices[i].colour;
      colour = Colour(colour) * tint;
    }
  }
};

Painter::Painter(Window& window) : Painter(PaintTarget::On(window)) {}
Painter::Painter(Picture& canvas) : Painter(PaintTarget::On(canvas)) {}
Painter::Painter(std::unique_ptr<PaintTarget> target)
    : impl_(new Impl{.target = std::move(target)}) {}
Painter::~Painter() = default;

Vector2 Painter::Size() const { return impl_->target->Size(); }

void Painter::Begin(Colour background) {
  Vector2 size = Size();
  impl_->height = size.y;
  impl_->clips = {{0, 0, ToInt(size.x), ToInt(size.y)}};
  impl_->target->Begin(background);
}

void Painter::Draw(const Triangles& triangles, const Brush& brush, const Matrix4& placement) {
  Area clip = impl_->clips.back();
  if (clip.left == clip.right || clip.top == clip.bottom) return;
  Matrix4 m = brush.snap ? OnWholePixels(placement) : placement;
  if (!Reaches(triangles, m, Clip())) return;
  const Picture* picture = SeenAt(brush.picture, triangles, m);
  PaintBatch& batch = impl_->batch;
  if (picture != batch.picture || brush.blend != batch.blend || clip != batch.clip) {
    impl_->Flush();
    batch.picture = picture;
    batch.blend = brush.blend;
    batch.clip = clip;
  }
  if (impl_->Append(triangles, brush, m)) return;
  impl_->pieces.Clear();
  RepeatTexture(triangles, impl_->pieces);
  impl_->Append(impl_->pieces, brush, m);
}

void Painter::PushClip(Rect area) {
  Area outer = impl_->clips.back();
  float height = impl_->height;
  impl_->clips.push_back({Pixel(area.x, outer.left, outer.right),
                          Pixel(height - area.Max().y, outer.top, outer.bottom),
                          Pixel(area.Max().x, outer.left, outer.right),
                          Pixel(height - area.y, outer.top, outer.bottom)});
}

void Painter::PopClip() { impl_->clips.pop_back(); }

Rect Painter::Clip() const {
  const Area& clip = impl_->clips.back();
  auto edge = [](int pixel) { return static_cast<float>(pixel); };
  return Rect::Between({edge(clip.left), impl_->height - edge(clip.bottom)},
                       {edge(clip.right), impl_->height - edge(clip.top)});
}

void Painter::End() {
  impl_->Flush();
  impl_->target->End();
}

Picture Painter::Capture() {
  impl_->Flush();
  return impl_->target->Capture();
}
