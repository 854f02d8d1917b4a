#pragma once

#include "engine/drawing/PaintTarget.h"

/// Fills a batch's triangles in an opaque picture: where no graphics driver draws, and in tests.
/// A pixel belongs to the triangle that holds its centre, so that neighbours neither overlap nor
/// leave gaps.
void Rasterise(const PaintBatch& batch, Picture& canvas);
