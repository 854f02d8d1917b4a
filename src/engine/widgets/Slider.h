#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/widgets/Slidable.h"

/// Chooses a number. The value always lies between the least and the greatest; whoever changes it,
/// the player or code, the event tells of it.
class Slider : public Slidable {
 public:
  Property<float> minimum{this}, maximum{this, 1}, value{this};
  Property<bool> wholeNumbers{this};
  /// Reaches from the start of the track to the value; gone at the minimum.
  Handle<RectTransform> fill;
  /// Seconds in which fill and handle run to a new value; 0: none. For bars that only tell.
  float runsFor = 0;

  SceneEvent<float> onValueChanged;

 protected:
  // Those who override these call them.
  void OnCreate() override;
  void OnEnable() override;
  void OnChanged(const void* property) override;

  void OnHandleMoved(float start) override;

 private:
  float Limited(float wanted) const;
  float Part() const;
  void ShowValue();
  void Place(float part);
  Task RunTo(float part);

  float shown_ = 0;  // the part of the track that is filled
  TaskHandle running_;
  float told_ = 0;  // the value that the event told last
};
