/*
 * Shows paint frames in a window, by one of two ways that PaintTarget::On chooses between.
 * DriverTarget hands each batch to an SDL renderer and keeps the pictures as textures, which are
 * brought up to date when a batch needs them. CopiedTarget has a target in memory paint a canvas
 * and copies that to the window's surface. Both note the window's loss count after showing a
 * frame, and StillShows compares it with the present one to tell whether the frame must be shown
 * again.
 */
#include <SDL_render.h>

#include <stdexcept>
#include <unordered_map>

#include "engine/drawing/PixelStock.h"
#include "engine/drawing/Surface.h"
#include "engine/drawing/Window.h"
#include "engine/language/Numbers.h"
#include "engine/language/UncheckedMemory.h"

namespace {

/// The driver's copies of pictures. One that was not drawn for a while is given back.
class Textures {
 public:
  explicit Textures(SDL_Renderer* renderer) : renderer_(renderer) {}

  /// Up to date, or null when the driver has no room for it.
  SDL_Texture* For(const Picture& picture) {
    Entry& entry = entries_[picture.Id()];
    // Marked as used even if no texture can be made. Such an entry stays empty, and the next call
    // tries again.
    entry.frame = frame_;
    if (!entry.texture) {
      entry.texture.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32,
                                            SDL_TEXTUREACCESS_STATIC, picture.Width(),
                                            picture.Height()));
      SDL_SetTextureScaleMode(entry.texture.get(), picture.filter == Picture::Filter::Nearest
                                                       ? SDL_ScaleModeNearest
                                                       : SDL_ScaleModeLinear);
    }
    if (entry.texture && entry.changes != picture.Changes()) {
      // Only the rows changed since the last upload are sent. The new count is stored afterwards,
      // so that IsCurrent answers yes from then on.
      auto [first, count] = picture.RowsChangedSince(entry.changes);
      SDL_Rect rows{0, first, picture.Width(), count};
      SDL_UpdateTexture(entry.texture.get(), &rows, picture.Row(first),
                        picture.Width() * static_cast<int>(sizeof(Colour8)));
      entry.changes = picture.Changes();
      if (picture.Late()) picture.Late()->LetGo();
    }
    return entry.texture.get();
  }

  bool IsCurrent(const Picture& picture) const {
    auto entry = entries_.find(picture.Id());
    return entry != entries_.end() && entry->second.changes == picture.Changes();
  }

  void NextFrame() {
    ++frame_;
    // In frame 1000 this drops what was last used before frame 700. The minimum keeps the unsigned
    // difference from wrapping round during the first 300 frames.
    FreeUnusedSince(frame_ - std::min(frame_, kKept));
  }
  // Show ends by counting the frame up, so the pictures of the frame just shown carry frame_ - 1
  // and are kept.
  void FreeUnused() { FreeUnusedSince(frame_ - std::min<uint64_t>(frame_, 1)); }

 private:
  void FreeUnusedSince(uint64_t frame) {
    std::erase_if(entries_, [&](auto& entry) { return entry.second.frame < frame; });
  }

  static constexpr uint64_t kKept = 300;
  struct Destroy {
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
  };
  struct Entry {
    std::unique_ptr<SDL_Texture, Destroy> texture;
    uint64_t changes = 0, frame = 0;
  };
  SDL_Renderer* renderer_;
  std::unordered_map<uint64_t, Entry> entries_;
  uint64_t frame_ = 0;
};

class DriverTarget : public PaintTarget {
 public:
  DriverTarget(const Window& window, SDL_Renderer* renderer)
      : window_(window), renderer_(renderer), textures_(renderer) {}

  Vector2 Size() const override {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer_.get(), &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
  }
  bool IsReady(const PaintFrame& frame) override {
    // The function given picks out the pictures whose texture is missing or out of date.
    return pixels_.IsReady(frame, [this](const Picture& p) { return !textures_.IsCurrent(p); });
  }
  void Show(const PaintFrame& frame) override {
    const UncheckedMemory unchecked;  // the driver goes on starting with its first frame
    Paint(frame);
    SDL_RenderPresent(renderer_.get());
    // Comes after Paint, so that the pictures drawn are marked with the frame that they belong to.
    textures_.NextFrame();
    shown_ = window_.Losses();
  }
  bool StillShows() const override { return isWhole_ && shown_ == window_.Losses(); }
  Picture Capture(const PaintFrame& frame) override {
    Paint(frame);
    Vector2 size = Size();
    Picture picture(ToInt(size.x), ToInt(size.y));
    // Read before anything is presented, since SDL leaves the back buffer's contents undefined
    // after SDL_RenderPresent. Capturing neither counts as a shown frame nor ages the textures.
    if (SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_RGBA32,
                             picture.Edit({0, picture.Height()}),
                             picture.Width() * static_cast<int>(sizeof(Colour8))) != 0) {
      throw std::runtime_error(std::string("the screen cannot be read: ") + SDL_GetError());
    }
    return picture;
  }
  void FreeUnused() override {
    textures_.FreeUnused();
    pixels_.FreeUnused();
  }

 private:
  void Paint(const PaintFrame& frame) {
    const Colour8 c = frame.background;
    SDL_RenderSetClipRect(renderer_.get(), nullptr);
    SDL_SetRenderDrawColor(renderer_.get(), c.r, c.g, c.b, c.a);
    SDL_RenderClear(renderer_.get());
    // Assumed for each painting anew; Fill takes it back when a texture is lacking. StillShows
    // then says no, so the frame can be tried again.
    isWhole_ = true;
    for (const PaintBatch& batch : frame.batches) Fill(batch);
  }
  void Fill(const PaintBatch& batch) {
    auto [left, top, right, bottom] = batch.clip;
    // SDL wants a corner and a size: edges 10, 20, 110 and 70 become a rectangle of 100 x 50 at
    // (10, 20).
    SDL_Rect clip{left, top, right - left, bottom - top};
    SDL_RenderSetClipRect(renderer_.get(), &clip);
    auto blend = batch.blend == Brush::Blend::Additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    SDL_Texture* texture = batch.picture ? textures_.For(*batch.picture) : nullptr;
    if (batch.picture && !texture) {
      isWhole_ = false;
      return;
    }
    // SDL takes the blend mode from the texture if there is one and from the renderer otherwise,
    // so both are set.
    if (texture) SDL_SetTextureBlendMode(texture, blend);
    SDL_SetRenderDrawBlendMode(renderer_.get(), blend);
    // The vertices are passed in place: three pointers into the first one, each with the size of a
    // whole Vertex as its stride. The batch must therefore have at least one vertex.
    const Vertex& v = batch.vertices[0];
    SDL_RenderGeometryRaw(renderer_.get(), texture, &v.position.x, sizeof v,
                          reinterpret_cast<const SDL_Color*>(&v.colour), sizeof v, &v.texture.x,
                          sizeof v, static_cast<int>(batch.vertices.size()), batch.indices.data(),
                          static_cast<int>(batch.indices.size()), sizeof(int));
  }

  struct Destroy {
    void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
  };
  const Window& window_;
  std::unique_ptr<SDL_Renderer, Destroy> renderer_;
  // Declared after renderer_ so that it is destroyed first: SDL_DestroyRenderer frees the
  // renderer's textures, and destroying them again later would touch freed memory.
  Textures textures_;
  PixelStock pixels_;
  // A window's loss count starts at 1, so 0 means that nothing has been shown yet.
  uint64_t shown_ = 0;
  bool isWhole_ = false;  ///< otherwise the driver had no room for a picture, and may have it soon
};

/// A window that no graphics driver serves: frames are made in memory and copied over.
class CopiedTarget : public PaintTarget {
 public:
  explicit CopiedTarget(Window& window) : window_(window) {}

  Vector2 Size() const override { return window_.Size(); }
  bool IsReady(const PaintFrame& frame) override {
    return window_.Unseen() || pixels_.IsReady(frame, nullptr);
  }
  void Show(const PaintFrame& frame) override {
    if (window_.Unseen()) return;  // whoever wants to see it captures it
    // Canvas() first fits canvas_ to the window, so the pixels must not be fetched before this
    // call.
    Canvas().Show(frame);
    // The surface borrows the canvas's pixels without copying them, so it must be gone before
    // canvas_ is replaced. Edit serves for the address of the first row; the surface covers all of
    // them.
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(
        canvas_.Edit({0, 1}), canvas_.Width(), canvas_.Height(), 32,
        canvas_.Width() * static_cast<int>(sizeof(Colour8)), SDL_PIXELFORMAT_RGBA32));
    // Surfaces with alpha blend by default, which would mix the frame with what the window held
    // before.
    SDL_SetSurfaceBlendMode(surface.get(), SDL_BLENDMODE_NONE);
    // The window's surface is fetched for each frame because SDL invalidates it when the window is
    // resized.
    SDL_BlitSurface(surface.get(), nullptr, SDL_GetWindowSurface(window_.Handle()), nullptr);
    SDL_UpdateWindowSurface(window_.Handle());
    shown_ = window_.Losses();
  }
  bool StillShows() const override { return shown_ == window_.Losses(); }
  Picture Capture(const PaintFrame& frame) override { return Canvas().Capture(frame); }
  void FreeUnused() override {
    inMemory_->FreeUnused();
    pixels_.FreeUnused();
  }

 private:
  /// As large as the window is now.
  PaintTarget& Canvas() {
    Vector2 size = Size();
    // A minimised window has size 0, but the canvas keeps at least one pixel each way.
    int width = std::max(1, ToInt(size.x)), height = std::max(1, ToInt(size.y));
    // The new picture is assigned into the same member, so inMemory_, which was made on canvas_
    // once, goes on painting the right object.
    if (canvas_.Width() != width || canvas_.Height() != height) canvas_ = Picture(width, height);
    return *inMemory_;
  }

  Window& window_;
  Picture canvas_{1, 1};
  std::unique_ptr<PaintTarget> inMemory_ = On(canvas_);
  PixelStock pixels_;
  uint64_t shown_ = 0;
};

}  // namespace

std::unique_ptr<PaintTarget> PaintTarget::On(Window& window) {
  const UncheckedMemory unchecked;  // of the graphics driver
  SDL_Renderer* renderer =
      window.Unseen() ? nullptr
                      : SDL_CreateRenderer(window.Handle(), -1,
                                           SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
  // The target takes over the renderer but only refers to the window, which must outlive it.
  // Without a renderer, whether unseen or refused by the driver, frames go through memory.
  if (renderer) return std::make_unique<DriverTarget>(window, renderer);
  return std::make_unique<CopiedTarget>(window);
}
