#include <atomic>
#include <thread>

#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/Rasteriser.h"

namespace {

/// Paints a frame in bands that the device's processors share.
class PictureTarget : public PaintTarget {
 public:
  explicit PictureTarget(Picture& canvas) : canvas_(canvas) {}

  Vector2 Size() const override {
    return {static_cast<float>(canvas_.Width()), static_cast<float>(canvas_.Height())};
  }
  void Show(const PaintFrame& frame) override {
    constexpr int kRows = 32;
    int width = canvas_.Width(), height = canvas_.Height();
    Colour8* pixels = canvas_.Edit({0, height});
    std::atomic<int> next = 0;
    auto paintBands = [&] {
      for (int top; (top = next.fetch_add(kRows)) < height;) {
        Band band{pixels + static_cast<size_t>(top) * width, width, top,
                  std::min(top + kRows, height)};
        std::fill_n(band.pixels, static_cast<size_t>(band.bottom - top) * width, frame.background);
        for (const PaintBatch& batch : frame.batches) Rasterise(batch, band);
      }
    };
    int bands = (height + kRows - 1) / kRows,
        processors = static_cast<int>(std::thread::hardware_concurrency());
    {
      std::vector<std::jthread> helpers;
      for (int i = 1; i < std::min(bands, processors) && !frame.batches.empty(); ++i) {
        helpers.emplace_back(paintBands);
      }
      paintBands();
    }
    shown_ = State();
  }
  bool StillShows() const override { return shown_ == State(); }
  Picture Capture(const PaintFrame& frame) override {
    Show(frame);
    Picture copy(canvas_.Width(), canvas_.Height());
    std::copy_n(canvas_.Row(0), canvas_.Width() * canvas_.Height(),
                copy.Edit({0, canvas_.Height()}));
    return copy;
  }

 private:
  std::pair<uint64_t, uint64_t> State() const { return {canvas_.Id(), canvas_.Changes()}; }

  Picture& canvas_;
  std::pair<uint64_t, uint64_t> shown_;
};

}  // namespace

std::unique_ptr<PaintTarget> PaintTarget::On(Picture& canvas) {
  return std::make_unique<PictureTarget>(canvas);
}
