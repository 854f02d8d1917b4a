#pragma once

#include "engine/math/Vector2.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Callback.h"

/// A button that names a place on the map, for binders.
class BindableButton : public Component {
 public:
  Bindable<std::string> label, location;

  /// Each call adds one more action to the button beside it.
  void SetUp(std::string text, Vector2 place, Callback<void()> click);
};
