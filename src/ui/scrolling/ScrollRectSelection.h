#pragma once

#include "engine/objects/SceneObject.h"

class ScrollView;

/// Brings an entry of a list into view: as the page of a ScrollRectSnap, or in the middle of a
/// plain scroll view. Code that looks for an item asks the list itself: DynamicListView::ScrollTo.
class ScrollRectSelection : public Component {
 public:
  Handle<ScrollView> scrollRect;  ///< unless the scene names one, the one beside it

  /// The entry that is the object, holds it or stands in it. Others change nothing.
  void Select(SceneObject& object);
  void Activate(int entry);

 protected:
  void OnCreate() override;
};
