/*
 * Makes pixels on first demand, under a lock so that threads asking at once make them only once.
 */
#include "engine/drawing/LatePixels.h"

#include <utility>

Colour8* LatePixels::Get() {
  if (areThere_) return pixels_.data();
  const std::lock_guard lock(making_);
  if (areThere_) return pixels_.data();
  pixels_.assign(count_, {0, 0, 0, 0});
  try {
    if (make_) make_(pixels_.data());
  } catch (...) {
    // A failed maker is not tried again, even after LetGo.
    make_ = nullptr;
    pixels_.assign(count_, {0, 0, 0, 0});
    areThere_ = true;
    throw;
  }
  // Set last, since readers without the lock go by it.
  areThere_ = true;
  return pixels_.data();
}

void LatePixels::LetGo() {
  const std::lock_guard lock(making_);
  areThere_ = false;
  pixels_ = {};
}

std::vector<Colour8> LatePixels::Take() {
  Get();
  areThere_ = false;
  return std::exchange(pixels_, {});
}
