#pragma once

#include <memory>

struct SDL_Surface;

struct FreeSurface {
  void operator()(SDL_Surface* surface) const;
};
/// An SDL surface that frees itself.
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;
