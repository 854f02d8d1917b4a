/*
 * Passes a view's selection on as the list's event, with the squad it shows then.
 */
#include "views/squads/SquadListView.h"

MEMBERS(SquadListView)

void SquadListView::ViewAdded(SquadView& view) {
  view._onSelect += {this, [this, view = Handle(view)] {
                       const Ref<Squad> squad = view->Item();
                       if (squad) onSelect(squad);
                     }};
}
