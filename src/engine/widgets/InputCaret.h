#pragma once

#include "engine/widgets/Graphic.h"

class Text;

/// The blinking caret of a text that is being edited, and the mark on what is selected. Stands over
/// the text's rectangle.
class InputCaret : public Graphic {
 public:
  Handle<Text> text;

  /// Between 16-bit units of the text. What lies between the two is selected.
  void Show(int caret, int anchor);

 protected:
  void OnUpdate() override;
  void BuildMesh(Triangles& mesh, Rect area) override;

 private:
  int caret_ = 0, anchor_ = 0;
  double movedAt_ = 0;
  bool lit_ = true;
};
