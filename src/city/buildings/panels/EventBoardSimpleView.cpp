/*
 * Shows the most important event over the board, and expands or contracts the view by how near the
 * board is to the middle of the screen. Refresh supplies the event, while a task of its own
 * measures the distance.
 */
#include "city/buildings/panels/EventBoardSimpleView.h"

#include "model/events/EventState.h"
#include "ui/cameras/GameCamera.h"

MEMBERS(EventBoardSimpleView, IsUnlocked, NoEventsToShow, Event, NumberOfRunningEvents,
        timeBetweenDistanceChecks, maxDistanceFromCentreToExpand, onExpand, onContract)

void EventBoardSimpleView::OnEnable() {
  AdditionalBuildingInfoView::OnEnable();
  Listen(EventState::_eventsChanged, &EventBoardSimpleView::Refresh);
  StartTask(CheckVisibility());
}

void EventBoardSimpleView::Refresh() {
  AdditionalBuildingInfoView::Refresh();
  IsUnlocked = Item() && !Item()->IsLocked();
  const Ref<EventItem> event = EventState::Instance->GetMostImportantEvent();
  // Compares with the event shown so far, so it must come before Event is set; the labels are
  // filled only when the event changes.
  if (event && event != *Event) PopulateLabels(event->Labels);
  Event = event;
  NoEventsToShow = !event;
  NumberOfRunningEvents = EventState::Instance->NumberOfEventsRunning();
}

Task EventBoardSimpleView::CheckVisibility() {
  for (;;) {
    co_await Seconds(timeBetweenDistanceChecks);
    const Handle<GameCamera>& camera = GameCamera::current;
    // Without a camera or an event the view stays as it is until a later check.
    if (!camera || !camera->Camera || NoEventsToShow) continue;
    const Vector3 seen = camera->Camera->WorldToViewport(GetTransform().Position());
    // The middle of the viewport is (0.5, 0.5), so a board at (0.8, 0.9) is 0.5 away.
    const Vector2 fromCentre = seen.XY() - Vector2{0.5f, 0.5f};
    Expand(fromCentre.Length() <= maxDistanceFromCentreToExpand);
  }
}

void EventBoardSimpleView::Expand(bool expand) {
  // Stores the new state and compares it with the old one, so the callbacks run only on a change
  // and not at each check.
  if (expand == std::exchange(isExpanded_, expand)) return;
  expand ? onExpand() : onContract();
}
