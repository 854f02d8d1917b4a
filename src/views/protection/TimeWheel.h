#pragma once

#include "engine/widgets/Text.h"
#include "ui/lists/ListView.h"

class ScrollRectSnap;

/// A wheel of texts, of which the one in the middle is chosen.
class TimeWheel : public ListView<Text> {
 public:
  Handle<ScrollRectSnap> snap;
  Colour validColour, invalidColour;

  void Fill(const std::vector<std::string>& texts, int chosen);
  int Chosen() const;
  /// Those after the first `count` entries can't be meant.
  void SetValid(int count);

 private:
  std::vector<Handle<Text>> entries_;
};
