#pragma once

#include "engine/widgets/Image.h"

/// A row of stars or other pictures, of which the first few are shown or lit.
class StarSequence : public Component {
 public:
  std::vector<Handle<Graphic>> images;
  Colour enabledColour, disabledColour{0, 0, 0};
  Handle<Sprite> enabledOverrideSprite, disabledOverrideSprite;  // only where both are set

  // Below 0, all stay as the scene has them.
  Property<int> NumberActive{this, -1};   // how many are shown
  Property<int> NumberEnabled{this, -1};  // how many are lit

 protected:
  void OnEnable() override { Refresh(); }
  void OnChanged(const void* /*property*/) override { Refresh(); }

 private:
  void Refresh();
  void Light(Graphic& star, bool isLit);
};
