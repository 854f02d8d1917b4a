#pragma once

#include "ui/lists/DynamicListView.h"

/// A list of views that are costly to make: those that are not needed are hidden, and shown again
/// when there are more items.
template <class View>
class VisibilityListView : public DynamicListView<View> {
 protected:
  bool HidesViews() const override { return true; }
};
