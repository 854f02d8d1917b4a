#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class EventItem;
class ServerContent;
class SubPages;

/// What gives points in an event, and what there is to win. Opened with
/// EventDetailsDialogParameters; closes itself where there is no event to show.
class EventDetailsDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Handle<SubPages> tabs;  ///< in the order of EventDetailTab

  Bindable<Ref<EventItem>> Event;
  Bindable<bool> ExpiredBeforeTimeout;  // it does not run, whatever its time says

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ReCheckEventState();
};
