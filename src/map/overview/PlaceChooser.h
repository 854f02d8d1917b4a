#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "model/map/Grid.h"

class ConvertPointerClickToLocalSpace;
class InputField;

/// Lets the player choose a place of his part of the map: by a tap on a picture of it, by its
/// coordinates, or by lists and marks below its object.
class PlaceChooser : public Component {
 public:
  Handle<ConvertPointerClickToLocalSpace> picture;
  Handle<InputField> xInput, yInput;

  Bindable<Grid::Region> Region;  ///< that the picture shows
  Bindable<Vector2> SelectedLocation;

  /// The player wants to see the place that he has chosen, maybe from near. A tap on the picture is
  /// no such wish.
  Event<bool> Wanted;

  void Select(Vector2 location);
  void GoTo(Vector2 location, bool closer = false);

 protected:
  void OnEnable() override;

 private:
  void OnTap(Vector2 point);
  void OnEntered();
};
