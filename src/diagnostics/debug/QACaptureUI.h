#pragma once

#include "engine/widgets/Text.h"

/// A caption that fades and then takes its object with it.
class QACaptureUI : public Component {
 public:
  Handle<Text> text;
  float lifetime = 1;  ///< the seconds that are left

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  float startingAlpha_ = 1;
  float timer_ = 1;  // from opaque to 0, transparent
};
