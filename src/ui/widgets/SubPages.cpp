#include "ui/widgets/SubPages.h"

#include "engine/objects/Members.h"
#include "engine/widgets/Toggle.h"

using SubPage = SubPages::SubPage;

MEMBERS(SubPages, pages, Current, ShowFirst)
MEMBERS(SubPage, tab, page)

void SubPages::OnEnable() {
  Listen(Current, &SubPages::ShowCurrent);
  for (int i = 0; i < std::ssize(pages); ++i) {
    const Handle<Toggle>& tab = pages[std::size_t(i)].tab;
    if (!tab) continue;
    Listen(tab->onValueChanged, [this, i](bool on) {
      if (on) Show(i);
    });
  }
}

void SubPages::ShowCurrent() {
  for (int i = 0; i < std::ssize(pages); ++i) {
    const SubPage& one = pages[std::size_t(i)];
    if (one.tab) one.tab->on = i == Current;
    if (one.page) one.page->SetActive(i == Current);
  }
}
