/*
 * Paints frames into a picture without a graphics device. Show has the late pixels made first,
 * then clears and fills bands of rows side by side, and at last notes the canvas's id and change
 * count. StillShows compares that note with the present state, so a change by anybody else makes
 * the frame count as lost.
 */
#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/PixelStock.h"
#include "engine/drawing/Rasteriser.h"
#include "engine/drawing/ShareWork.h"

namespace {

/// Paints a frame in bands that the device's processors share.
class PictureTarget : public PaintTarget {
 public:
  explicit PictureTarget(Picture& canvas) : canvas_(canvas) {}

  Vector2 Size() const override {
    return {static_cast<float>(canvas_.Width()), static_cast<float>(canvas_.Height())};
  }
  void Show(const PaintFrame& frame) override {
    std::exception_ptr error;
    try {
      pixels_.Make(frame);
    } catch (...) {
      error = std::current_exception();  // all others are shown before anybody hears of it
    }
    constexpr int kRows = 32;
    int width = canvas_.Width(), height = canvas_.Height();
    // Called once, before the work is shared: it changes the stamps and perhaps the storage. After
    // that each band writes its own rows only and needs no lock.
    Colour8* pixels = canvas_.Edit({0, height});
    // Rounded up: 100 rows make 4 bands, the last with rows 96 to 99.
    ShareWork((height + kRows - 1) / kRows, [&](int i) {
      const int top = i * kRows;
      Band band{pixels + static_cast<size_t>(top) * width, width, top,
                std::min(top + kRows, height)};
      std::fill_n(band.pixels, static_cast<size_t>(band.bottom - top) * width, frame.background);
      for (const PaintBatch& batch : frame.batches) Rasterise(batch, band);
    });
    // Edit has raised the count, so this must come after it. It comes before the error is thrown,
    // as the frame is painted all the same.
    shown_ = State();
    if (error) std::rethrow_exception(error);
  }
  bool StillShows() const override { return shown_ == State(); }
  Picture Capture(const PaintFrame& frame) override {
    Show(frame);
    Picture copy(canvas_.Width(), canvas_.Height());
    std::copy_n(canvas_.Row(0), canvas_.Width() * canvas_.Height(),
                copy.Edit({0, canvas_.Height()}));
    return copy;
  }
  void FreeUnused() override { pixels_.FreeUnused(); }

 private:
  std::pair<uint64_t, uint64_t> State() const { return {canvas_.Id(), canvas_.Changes()}; }

  Picture& canvas_;
  PixelStock pixels_;
  std::pair<uint64_t, uint64_t> shown_;
};

}  // namespace

std::unique_ptr<PaintTarget> PaintTarget::On(Picture& canvas) {
  return std::make_unique<PictureTarget>(canvas);
}
