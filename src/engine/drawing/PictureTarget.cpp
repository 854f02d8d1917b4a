#include "engine/drawing/PaintTarget.h"
#include "engine/drawing/Rasteriser.h"

namespace {

class PictureTarget : public PaintTarget {
 public:
  explicit PictureTarget(Picture& canvas) : canvas_(canvas) {}

  Vector2 Size() const override {
    return {static_cast<float>(canvas_.Width()), static_cast<float>(canvas_.Height())};
  }
  void Begin(Colour8 background) override {
    std::fill_n(canvas_.Edit({0, canvas_.Height()}), canvas_.Width() * canvas_.Height(),
                background);
  }
  void Fill(const PaintBatch& batch) override { Rasterise(batch, canvas_); }
  void End() override {}
  Picture Capture() override {
    Picture copy(canvas_.Width(), canvas_.Height());
    std::copy_n(canvas_.Row(0), canvas_.Width() * canvas_.Height(),
                copy.Edit({0, canvas_.Height()}));
    return copy;
  }

 private:
  Picture& canvas_;
};

}  // namespace

std::unique_ptr<PaintTarget> PaintTarget::On(Picture& canvas) {
  return std::make_unique<PictureTarget>(canvas);
}
