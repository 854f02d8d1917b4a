/*
 * A list of squads that tells which one was selected; a view without a squad reports nothing.
 */
#pragma once

#include "ui/lists/DynamicListView.h"
#include "views/squads/SquadView.h"

class SquadListView : public DynamicListView<SquadView> {
 public:
  /// The player has touched this one.
  Event<const Ref<Squad>&> onSelect;

 protected:
  void ViewAdded(SquadView& view) override;
  void ViewRemoved(SquadView& view) override { view._onSelect.Clear(); }
};
