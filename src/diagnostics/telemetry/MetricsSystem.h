#pragma once

#include <optional>

#include "core/MonoSingleton.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"

/// Tells the navigation metrics of frames and clicks.
class MetricsSystem : public MonoSingleton<MetricsSystem> {
 public:
  /// For the input modules, after each click.
  void ButtonHasBeenClicked(const SceneObject& button);

  /// The name under which the game knows a widget; its object's name counts where there is none.
  static Global<Callback<std::optional<std::string>(const SceneObject&)>> ElementName;

 protected:
  void OnUpdate() override;
};
