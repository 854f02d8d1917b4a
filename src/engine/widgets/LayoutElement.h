#pragma once

#include "engine/objects/Property.h"
#include "engine/objects/RectTransform.h"

/// Tells the layout that its object stands in what the object wants.
class LayoutElement : public Component {
 public:
  /// Less than 0: whatever the widget itself asks for.
  Property<float> preferredWidth{this, -1}, preferredHeight{this, -1};
  /// Its part of the room along the layout that the others leave; 0 takes none.
  Property<float> share{this};
  /// It gets less where there is too little room, as those with a share do.
  Property<bool> givesWay{this};
  /// The layout neither places it nor leaves room for it.
  Property<bool> ignoresLayout{this};

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void*) override;
};
