#include "engine/values/Trackable.h"

namespace {

// Never deleted: statics of other files may still ask while the process ends.
const CountedPtr<Life>& Permanent(bool over) {
  auto* life = new Life;
  life->over = over;
  return *new CountedPtr<Life>(life);
}

}  // namespace

const CountedPtr<Life>& Life::None() {
  static const CountedPtr<Life>& none = Permanent(true);
  return none;
}

const CountedPtr<Life>& Life::Endless() {
  static const CountedPtr<Life>& endless = Permanent(false);
  return endless;
}
