#pragma once

#include <vector>

#include "engine/objects/Bindable.h"
#include "engine/objects/SceneObject.h"

class Toggle;

/// Leads the tabs of a page to its parts: the part whose tab is on is active, the others are not.
/// The scene lists both, in the order of the enumeration by which code names them, if it does:
///
///   "SubPages": { "pages": [ { "tab": "members_tab", "page": "members" },
///                            { "tab": "research_tab", "page": "research" } ] }
///
///   tabs->Show(AllianceMemberSubPages::Roster);
class SubPages : public Component {
 public:
  struct SubPage {
    Handle<Toggle> tab;
    Handle<SceneObject> page;
  };
  std::vector<SubPage> pages;
  /// The number of the one that shows. It stays while the page is hidden.
  Bindable<int> Current;

  void Show(int page) { Current = page; }
  void ShowFirst() { Show(0); }
  template <class Page>
  requires std::is_enum_v<Page>
  void Show(Page page) { Show(int(page)); }

 protected:
  void OnEnable() override;

 private:
  void ShowCurrent();
};
