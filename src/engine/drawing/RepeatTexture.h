#pragma once

#include "engine/drawing/Triangles.h"

/// The same picture cut into pieces whose texture coordinates stay within 0..1, for drivers that
/// cannot repeat a texture by themselves.
Triangles RepeatTexture(const Triangles& triangles);
