#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "ui/lists/ListBehaviour.h"

/// As many copies of a template as its caller asks for, to be filled in by him.
///
///   class LevelListView : public ListView<LevelView> {};
///
///   auto levels = list->Populate(5);
template <class View>
class ListView : public ListBehaviour {
  TEMPLATE_MEMBERS(ListView, ListSize, ViewPrefab, Container)

 public:
  Bindable<int> ListSize;
  Handle<View> ViewPrefab;
  Handle<Transform> Container;

  int GetItemCount() const override { return ListSize; }

  /// Those that are there already are used first, and the last ones destroyed if there are more.
  std::vector<Handle<View>> Populate(int count) {
    std::vector<Handle<View>> views = Object().template GetAllInChildren<View>();
    while (int(views.size()) > std::max(count, 0)) {
      views.back()->Object().Destroy();
      views.pop_back();
    }
    while (int(views.size()) < count) {
      views.push_back(SceneObject::Clone(ViewPrefab->Object(), Container).template Get<View>());
    }
    ListSize = int(views.size());
    return views;
  }
};
