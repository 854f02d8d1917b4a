/*
 * Splits the known events into promoted ones and others for the page. Refresh builds all of it
 * anew from EventState, when the page is shown and when the events change while it is open. It
 * walks EventsByTimeRemaining once, so both lists keep that order.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "enums/EventStates.h"
#include "model/events/EventState.h"
#include "ui/pages/GuiPageContent.h"

namespace {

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

}  // namespace

MEMBERS(EventDialog, PromotedEvents, Events, ShowRunningOrFinishedEvents, NumberOfRunningEvents)

void EventDialog::OnEnable() { ListenWhileOpen(EventState::_eventsChanged, &EventDialog::Refresh); }

void EventDialog::Refresh() {
  // Gathered here first, so that each Bindable is assigned once, with its whole list.
  std::vector<Ref<EventItem>> promoted, others;
  bool anyBegun = false;
  for (const Ref<EventItem>& event : EventState::Instance->EventsByTimeRemaining) {
    (event->IsPromoted() ? promoted : others).push_back(event);
    // Promoted events count too, so ShowRunningOrFinishedEvents can be true while Events is empty.
    anyBegun |= event->IsRunning() || event->EventData.eventState == EventStates::Finished;
  }
  PromotedEvents = std::move(promoted);
  Events = std::move(others);
  ShowRunningOrFinishedEvents = anyBegun;
  NumberOfRunningEvents = EventState::Instance->NumberOfEventsRunning();
}
