#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class EventItem;

/// All events that the player can see, by their end; those that are promoted stand by themselves.
class EventDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<EventItem>>> PromotedEvents, Events;
  Bindable<bool> ShowRunningOrFinishedEvents;  // there are any
  Bindable<int> NumberOfRunningEvents;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh();
};
