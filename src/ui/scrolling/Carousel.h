#pragma once

#include "ui/scrolling/ScrollRectSnap.h"

/// A strip of entries without an end, which goes on by itself when the player leaves it alone. Its
/// list has `addBookends` set: on one of these it goes to the entry that the bookend repeats.
class Carousel : public ScrollRectSnap {
 public:
  float autoScroll = 0;  ///< seconds until it goes on; 0: never

  Bindable<int> ContentIndex;  ///< the entry in view
  Bindable<int> ContentCount;  ///< without the bookends

  Carousel();

 protected:
  void OnLateUpdate() override;
  void OnDisable() override;
  void Arrived(int page) override;

 private:
  float restedFor_ = 0;
};

/// Marks below a carousel, one for each entry. A single one needs none.
class CarouselPips : public Component {
 public:
  Handle<Carousel> carousel;
  Handle<SceneObject> pipPrefab;  ///< has a Toggle

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
