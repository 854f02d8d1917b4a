#pragma once

#include "engine/drawing/Triangles.h"

/// Adds the same picture cut into pieces whose texture coordinates stay within 0..1, for drivers
/// that cannot repeat a texture by themselves.
void RepeatTexture(const Triangles& triangles, Triangles& pieces);
