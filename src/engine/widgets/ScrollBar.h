#pragma once

#include "engine/objects/BaseHook.h"
#include "engine/objects/SceneEvent.h"
#include "engine/widgets/Slidable.h"

/// Shows which part of something larger is in view, and moves it. Value 0 is the left or lower end
/// and 1 the other; there is no handle while all is in view.
class ScrollBar : public Slidable {
 public:
  Property<float> value{this};
  /// The part in view, 0 to 1.
  Property<float> size{this, 1};

  SceneEvent<float> onValueChanged;

 protected:
  // Those who override these call them.
  void OnCreate() override {
    BaseHookRuns<ScrollBar, "OnCreate">();
    ShowValue();
  }
  void OnChanged(const void* property) override;

  void OnHandleMoved(float start) override;

 private:
  void ShowValue() const;
};
