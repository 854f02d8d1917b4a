/*
 * Holds the player's events by id and passes server messages on to them. A list update adds,
 * refreshes or removes entries, then rebuilds the list sorted by end and tells listeners. Details
 * and points go straight to the event concerned, which announces the change itself, so neither
 * sorts again nor fires _eventsChanged.
 */
#include "model/events/EventState.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/EventStates.h"
#include "net/GameServer4X.h"

MEMBERS(EventState)

Global<Event<>> EventState::_eventsChanged;

namespace {

bool IsOver(const Server::Event& record) {
  return record.eventState == EventStates::Closed || record.eventState == EventStates::Cancelled;
}

}  // namespace

void EventState::OnEnable() {
  Listen(GameServer4X::_onUpdateEvents, &EventState::OnUpdateEvents);
  Listen(GameServer4X::_onEventDetails, &EventState::OnEventDetails);
  Listen(GameServer4X::_onUpdateEventParticipation, [this](const auto& update) {
    for (const auto& one : update.participations) UpdateEventParticipation(one);
  });
  Listen(GameServer4X::_onUpdateEventMilestone, [this](const auto& update) {
    if (update.participation) UpdateEventParticipation(*update.participation);
  });
}

void EventState::ResetState() {
  AreTold = false;
  Events.Clear();
  EventsByTimeRemaining.clear();
  _eventsChanged();
}

void EventState::OnUpdateEvents(const Server::UpdateEvents& update) {
  AreTold = true;
  // Events that the update doesn't mention stay as they are; only a closed or cancelled state
  // takes one out.
  for (const Server::Event& record : update.events) {
    const std::string id = record.eventId.value_or("");
    if (IsOver(record)) {
      Events.Remove(id);
    } else {
      AddOrRefresh(Events, id, record);
    }
  }
  // Must follow the loop, since the sorted list is a copy of the map's values and a refresh may
  // have moved an end date.
  SortEvents();
  _eventsChanged();
}

void EventState::OnEventDetails(const Server::EventDetails& details) {
  const Ref<EventItem> event = Events[details.eventId.value_or("")];
  if (!event) return VNOutput::LogError("Got details for an event which is not in the event list");
  event->RefreshDetails(details);
  event->NetworkUpdateReceived();
}

void EventState::UpdateEventParticipation(const Server::EventParticipation& participation) {
  const Ref<EventItem> event = Events[participation.eventId];
  // Points for an event that isn't in the list are dropped silently, whereas details for one are
  // logged as an error.
  if (!event) return;
  event->EventParticipationData = participation;
  event->NetworkUpdateReceived();
}

void EventState::SortEvents() {
  EventsByTimeRemaining = GetValues(Events);
  StableSort(EventsByTimeRemaining, [](const Ref<EventItem>& a, const Ref<EventItem>& b) -> bool {
    return a->EndDate < b->EndDate;
  });
}

Ref<EventItem> EventState::GetMostImportantEvent() const {
  Ref<EventItem> best;
  for (const Ref<EventItem>& event : EventsByTimeRemaining) {
    if (!event->IsRunning()) continue;
    // The list runs from the earliest end, so the first promoted event that runs wins at once;
    // otherwise the first running one does. If A ends in 1 hour and promoted B in 5, B is
    // returned.
    if (event->IsPromoted()) return event;
    if (!best) best = event;
  }
  return best;
}

int EventState::NumberOfEventsRunning() const {
  return int(std::ranges::count_if(Events, [](const auto& one) { return one.value->IsRunning(); }));
}
