/*
 * Collects the triangles of a frame into batches that are filled alike and hands them to a target.
 * Between Begin and End, Draw skips what lies outside the current clip, picks a fitting size of
 * the picture and appends the placed vertices; textures that repeat are first cut into pieces. End
 * leaves out a frame that looks like the one still on the target. Positions come in with y growing
 * upwards and are stored with y growing downwards. Batches hold plain pointers, so pictures must
 * live until End.
 */
#include "engine/drawing/Painter.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <unordered_map>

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
  // Both numbers are twice the area of the first triangle, which stands for all the others.
  float pixels =
      Cross(b.position - a.position, c.position - a.position) * Cross(m.right.XY(), m.up.XY());
  float texels = Cross(b.texture - a.texture, c.texture - a.texture) *
                 static_cast<float>(picture->Width()) * static_cast<float>(picture->Height());
  // A 400 by 400 picture shown at 100 by 100 has 160000 texels against a limit of 22500: it is
  // halved to 40000 and again to 10000. A triangle without area keeps the full picture.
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
    // The box around the vertices only grows, so the rest need not be looked at. It can say yes
    // for a shape that just misses the area.
    if (least.x <= to.x && least.y <= to.y && most.x >= from.x && most.y >= from.y) return true;
  }
  return false;
}

int Pixel(float f, int least, int most) { return std::clamp(ToInt(std::round(f)), least, most); }

/// Everything drawn in a frame. Its memory serves the next ones.
struct Drawn {
  struct Batch {
    PaintBatch filling;
    size_t vertex = 0, index = 0;  ///< the first ones
    uint64_t picture = 0, changes = 0;

    // Goes by the picture's id and count of changes and not by its pointer: the picture of an
    // older frame may be gone, and new pixels in the same picture must be noticed.
    bool operator==(const Batch& b) const {
      return picture == b.picture && changes == b.changes && filling.blend == b.filling.blend &&
             filling.clip == b.filling.clip && vertex == b.vertex && index == b.index;
    }
  };
  Colour8 background;
  std::vector<Batch> batches;
  std::vector<Vertex> vertices;
  std::vector<int> indices;  ///< counted from the batch's first vertex
  // What Finish hands out, with spans into the vectors above; drawing more can make them invalid.
  std::vector<PaintBatch> finished;

  void Clear() {
    batches.clear();
    vertices.clear();
    indices.clear();
  }

  PaintFrame Finish(uint64_t number) {
    finished.clear();
    for (size_t i = 0; i < batches.size(); ++i) {
      Batch& batch = batches[i];
      bool last = i + 1 == batches.size();
      size_t vertex = last ? vertices.size() : batches[i + 1].vertex,
             index = last ? indices.size() : batches[i + 1].index;
      PaintBatch& filling = finished.emplace_back(batch.filling);
      filling.vertices = std::span(vertices).subspan(batch.vertex, vertex - batch.vertex);
      filling.indices = std::span(indices).subspan(batch.index, index - batch.index);
      // Can happen when a repeating texture leaves no pieces.
      if (filling.indices.empty()) finished.pop_back();
      if (!batch.filling.picture) continue;
      // Read at the end of the frame, since a picture may change after it was drawn with.
      batch.picture = batch.filling.picture->Id();
      batch.changes = batch.filling.picture->Changes();
    }
    return {background, finished, number};
  }

  /// Once both are finished.
  bool LooksLike(const Drawn& other) const {
    // Compares bytes, so 0 and -0 differ, which costs at most a needless repaint. Empty vectors
    // may have a null pointer, which memcmp must not get.
    auto same = [](const auto& a, const auto& b) {
      return a.size() == b.size() &&
             (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof a[0]) == 0);
    };
    return background == other.background && batches == other.batches &&
           same(vertices, other.vertices) && same(indices, other.indices);
  }
};

}  // namespace

// Begin, Draw and End work on `frame`; when End has shown it, it swaps it with `shown`, so the two
// take turns in using their memory.
struct Painter::Impl {
  std::unique_ptr<PaintTarget> target;
  Drawn frame, shown;
  bool shows = false;  ///< `shown` is what the target showed last
  Triangles pieces;    ///< of repeated textures; kept for its memory
  struct Repeats {
    RepeatTexture cuts;
    uint64_t frame;
  };
  std::unordered_map<size_t, Repeats> repeats;  ///< by their texture coordinates
  uint64_t count = 0;                           ///< of frames
  std::vector<Area> clips;
  float height = 0;

  /// Continues the last batch if it is filled alike.
  void FillWith(const Picture* picture, Brush::Blend blend) {
    if (!frame.batches.empty()) {
      const PaintBatch& last = frame.batches.back().filling;
      if (picture == last.picture && blend == last.blend && clips.back() == last.clip) return;
    }
    frame.batches.push_back({{.picture = picture, .blend = blend, .clip = clips.back()},
                             frame.vertices.size(),
                             frame.indices.size()});
  }

  /// Turns the triangles the way drivers have them. Takes none and says no when the picture
  /// repeats.
  bool Append(const Triangles& triangles, const Brush& brush, const Matrix4& m) {
    std::vector<Vertex>& vertices = frame.vertices;
    size_t first = vertices.size();
    vertices.resize(first + triangles.vertices.size());
    Vertex* to = vertices.data() + first;
    Vector2 right = m.right.XY(), up = m.up.XY(), origin = m.origin.XY();
    float least = 0, most = 1;
    for (const Vertex& from : triangles.vertices) {
      Vector2 p = right * from.position.x + up * from.position.y + origin, t = from.texture;
      *to++ = {{p.x, height - p.y}, from.colour, {t.x, 1 - t.y}};
      least = std::min(least, std::min(t.x, t.y));
      most = std::max(most, std::max(t.x, t.y));
    }
    if (brush.picture && (least < -kEdge || most > 1 + kEdge)) {
      // Takes the vertices back; the batch stays open for the pieces that Draw appends instead.
      vertices.resize(first);
      return false;
    }
    // Reached with a tiny overshoot, or without a picture; targets count on 0..1.
    if (least < 0 || most > 1) KeepOnPicture(first);
    if (brush.tint != Colour{}) Tint(first, brush.tint);
    size_t index = frame.indices.size();
    frame.indices.resize(index + triangles.indices.size());
    // If the batch began at vertex 100 and these start at 104, index 0 becomes 4.
    int shift = static_cast<int>(first - frame.batches.back().vertex);
    for (int i : triangles.indices) frame.indices[index++] = shift + i;
    return true;
  }

  const RepeatTexture& CutsOf(const Triangles& triangles) {
    size_t key = triangles.indices.size();
    for (const Vertex& vertex : triangles.vertices) {
      for (float f : {vertex.texture.x, vertex.texture.y}) {
        key = key * 1099511628211u ^ std::bit_cast<uint32_t>(f);
      }
    }
    auto found = repeats.find(key);
    // Different triangles can have the same key, so the found cuts are checked against these.
    if (found == repeats.end() || !found->second.cuts.Fits(triangles)) {
      found = repeats.insert_or_assign(key, Repeats{RepeatTexture(triangles), count}).first;
    }
    found->second.frame = count;
    return found->second.cuts;
  }

  void KeepOnPicture(size_t first) {
    for (size_t i = first; i < frame.vertices.size(); ++i) {
      Vector2& t = frame.vertices[i].texture;
      t = {std::clamp(t.x, 0.0f, 1.0f), std::clamp(t.y, 0.0f, 1.0f)};
    }
  }

  void Tint(size_t first, Colour tint) {
    for (size_t i = first; i < frame.vertices.size(); ++i) {
      Colour8& colour = frame.vertices[i].colour;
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
  // The whole target, in pixels. It stays at the bottom of the stack, as Draw and PushClip need
  // one.
  impl_->clips = {{0, 0, ToInt(size.x), ToInt(size.y)}};
  impl_->frame.Clear();
  impl_->frame.background = background;
}

void Painter::Draw(const Triangles& triangles, const Brush& brush, const Matrix4& placement) {
  Area clip = impl_->clips.back();
  if (clip.left == clip.right || clip.top == clip.bottom) return;
  Matrix4 m = brush.snap ? OnWholePixels(placement) : placement;
  if (!Reaches(triangles, m, Clip())) return;
  impl_->FillWith(SeenAt(brush.picture, triangles, m), brush.blend);
  if (impl_->Append(triangles, brush, m)) return;
  impl_->pieces.Clear();
  impl_->CutsOf(triangles).AddPieces(triangles, m, Clip(), impl_->pieces);
  // AddPieces has applied the placement already, so none is given here.
  impl_->Append(impl_->pieces, brush, {});
}

void Painter::PushClip(Rect area) {
  Area outer = impl_->clips.back();
  float height = impl_->height;
  // Top and bottom swap with the direction of y: in a height of 600, an area from 100 to 150 gets
  // top 450 and bottom 500. Limited to the outer clip, an area beside it becomes empty and Draw
  // skips it.
  impl_->clips.push_back({Pixel(area.x, outer.left, outer.right),
                          Pixel(height - area.Max().y, outer.top, outer.bottom),
                          Pixel(area.Max().x, outer.left, outer.right),
                          Pixel(height - area.y, outer.top, outer.bottom)});
}

// Needs a PushClip before it: the clip from Begin has to stay.
void Painter::PopClip() { impl_->clips.pop_back(); }

Rect Painter::Clip() const {
  const Area& clip = impl_->clips.back();
  auto edge = [](int pixel) { return static_cast<float>(pixel); };
  return Rect::Between({edge(clip.left), impl_->height - edge(clip.bottom)},
                       {edge(clip.right), impl_->height - edge(clip.top)});
}

void Painter::End() {
  Impl& my = *impl_;
  PaintFrame frame = my.frame.Finish(my.count);
  // Has to come before the count goes up, or the cuts used in this frame would go too.
  std::erase_if(my.repeats, [&](const auto& entry) { return entry.second.frame < my.count; });
  ++my.count;
  if (my.shows && my.target->StillShows() && my.frame.LooksLike(my.shown)) return;
  if (!my.target->IsReady(frame)) return;
  // Stays false if Show throws, so that the next frame is not compared with one that never
  // arrived.
  my.shows = false;
  my.target->Show(frame);
  my.shows = true;
  std::swap(my.frame, my.shown);
}

Picture Painter::Capture() {
  // Makes the next End show its frame even if nothing changed. Capture belongs before End, which
  // can swap the drawn frame away.
  impl_->shows = false;
  return impl_->target->Capture(impl_->frame.Finish(impl_->count));
}

void Painter::FreeUnused() { impl_->target->FreeUnused(); }
