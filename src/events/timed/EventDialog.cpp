#include "events/timed/EventDialog.h"

#include "engine/objects/Members.h"
#include "enums/EventStates.h"
#include "model/events/EventState.h"
#include "ui/pages/GuiPage.h"

MEMBERS(EventDialog, PromotedEvents, Events, ShowRunningOrFinishedEvents, NumberOfRunningEvents)

void EventDialog::OnEnable() {
  Listen(EventState::_eventsChanged, [this] {
    if (ParentPage().IsOpen()) Refresh();
  });
}

void EventDialog::Refresh() {
  std::vector<Ref<EventItem>> promoted, others;
  bool anyBegun = false;
  for (const Ref<EventItem>& event : EventState::Instance->EventsByTimeRemaining) {
    (event->IsPromoted() ? promoted : others).push_back(event);
    anyBegun |= event->IsRunning() || event->EventData.eventState == EventStates::Finished;
  }
  PromotedEvents = std::move(promoted);
  Events = std::move(others);
  ShowRunningOrFinishedEvents = anyBegun;
  NumberOfRunningEvents = EventState::Instance->NumberOfEventsRunning();
}
