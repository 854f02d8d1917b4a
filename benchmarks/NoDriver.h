#pragma once

#include <benchmark/benchmark.h>

#include "engine/drawing/PaintTarget.h"

/// Takes everything and draws nothing, so that only the way to the driver counts.
class NoDriver : public PaintTarget {
 public:
  static inline int fills = 0;

 private:
  Vector2 Size() const override { return {1280, 720}; }
  void Show(const PaintFrame& frame) override {
    fills += int(frame.batches.size());
    benchmark::DoNotOptimize(frame.batches.data());
  }
  Picture Capture(const PaintFrame&) override { return {1, 1}; }
};
