#pragma once

#include <vector>

#include "engine/objects/Component.h"

class Toggle;

/// Keeps at most one of its toggles on: turning one on turns the others off first. The player can't
/// turn the last one off, but code can.
class ToggleGroup : public Component {
 public:
  bool mayBeTurnedOff = false;  ///< the player can turn the last one off, too

  /// The one that is on; missing when none is.
  Handle<Toggle> Current() const;
  void TurnAllOff();

 private:
  friend class Toggle;

  void TurnOthersOff(const Toggle& toggle);

  std::vector<Handle<Toggle>> toggles_;
};
