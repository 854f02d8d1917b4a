#pragma once

#include "engine/drawing/PaintTarget.h"

/// Whole rows of an opaque canvas, counted from its top.
struct Band {
  Colour8* pixels = nullptr;  ///< of the first of them
  int width = 0;
  int top = 0, bottom = 0;
};

/// Fills a batch's triangles in memory, as far as they lie in the band: where no graphics driver
/// draws, and in tests. Bands of one canvas may be painted at the same time. A pixel belongs to the
/// triangle that holds its centre, so that neighbours neither overlap nor leave gaps.
void Rasterise(const PaintBatch& batch, const Band& band);
