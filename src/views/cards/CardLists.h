#pragma once

#include "ui/lists/VisibilityPageView.h"
#include "views/cards/CardView.h"

/// Cards that can be dragged into squads, or can't.
class CardDynamicListView : public DynamicListView<CardView> {
 public:
  bool canConfigure = false;

 protected:
  void ProcessView(CardView& view, int) override { view.CanConfigure = canConfigure; }
};

/// Monsters, the strongest first, so many on each page.
class CardPageView : public VisibilityPageView<CardView> {
 public:
  bool canConfigure = false;

 protected:
  void ProcessView(CardView& view, int) override { view.CanConfigure = canConfigure; }
  void SortAllItems() override;
};
