/*
 * Checks how many stars of a row are shown and how many of those are lit, also with a gap in the
 * list and with numbers beyond its ends.
 */
#include "views/StarSequence.h"

#include "support/WidgetTest.h"

namespace {

class StarSequenceTest : public WidgetTest {};

TEST_F(StarSequenceTest, ShowsSomeAndLightsSome) {
  SceneObject& row = SceneObject::NewRect("stars");
  auto& stars = row.Add<StarSequence>();
  for (const char* name : {"a", "b", "c"}) {
    stars.images.push_back(SceneObject::NewRect(name, row.GetTransform()).Add<Image>());
  }
  stars.images.insert(stars.images.begin() + 1, Handle<Graphic>());  // a place that is missing
  // Names the visible stars in order, with "*" after a lit one.
  auto look = [&] {
    std::string text;
    for (const Handle<Graphic>& star : stars.images) {
      if (!star || !star->Object().ActiveSelf()) continue;
      text += star->Name() + (star->colour == stars.enabledColour ? "*" : "");
    }
    return text;
  };
  EXPECT_EQ(look(), "a*b*c*");
  // The missing place counts as well: three places are a, the gap and b.
  stars.NumberActive = 3;
  EXPECT_EQ(look(), "a*b*");
  stars.NumberEnabled = 1;
  EXPECT_EQ(look(), "a*b");
  // More than the four places simply shows them all.
  stars.NumberActive = 9;
  stars.NumberEnabled = 0;
  EXPECT_EQ(look(), "abc");
}

}  // namespace
