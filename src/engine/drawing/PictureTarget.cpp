#include <atomic>
#include <thread>

#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/Rasteriser.h"

namespace {

/// Collects the frame and paints it at its end, in bands that the device's processors share.
class PictureTarget : public PaintTarget {
 public:
  explicit PictureTarget(Picture& canvas) : canvas_(canvas) {}

  Vector2 Size() const override {
    return {static_cast<float>(canvas_.Width()), static_cast<float>(canvas_.Height())};
  }
  void Begin(Colour8 background) override {
    count_ = 0;
    std::fill_n(canvas_.Edit({0, canvas_.Height()}), canvas_.Width() * canvas_.Height(),
                background);
  }
  void Fill(const PaintBatch& batch) override {
    if (batch.picture) batch.picture->Row(0);  // makes its pixels before several threads want them
    if (count_ == batches_.size()) batches_.emplace_back();
    batches_[count_++] = batch;
  }
  void End() override { Paint(); }
  Picture Capture() override {
    Paint();
    Picture copy(canvas_.Width(), canvas_.Height());
    std::copy_n(canvas_.Row(0), canvas_.Width() * canvas_.Height(),
                copy.Edit({0, canvas_.Height()}));
    return copy;
  }

 private:
  void Paint() {
    constexpr int kRows = 32;
    if (count_ == 0) return;
    int width = canvas_.Width(), height = canvas_.Height();
    Colour8* pixels = canvas_.Edit({0, height});
    std::atomic<int> next = 0;
    auto paintBands = [&] {
      for (int top; (top = next.fetch_add(kRows)) < height;) {
        Band band{pixels + static_cast<size_t>(top) * width, width, top,
                  std::min(top + kRows, height)};
        for (size_t i = 0; i < count_; ++i) Rasterise(batches_[i], band);
      }
    };
    {
      int bands = (height + kRows - 1) / kRows,
          processors = static_cast<int>(std::thread::hardware_concurrency());
      std::vector<std::jthread> helpers;
      for (int i = 1; i < std::min(bands, processors); ++i) helpers.emplace_back(paintBands);
      paintBands();
    }
    count_ = 0;
  }

  Picture& canvas_;
  std::vector<PaintBatch> batches_;  ///< kept for their memory: the first count_ are this frame's
  size_t count_ = 0;
};

}  // namespace

std::unique_ptr<PaintTarget> PaintTarget::On(Picture& canvas) {
  return std::make_unique<PictureTarget>(canvas);
}
