#include "events/timed/EventDetailsDialog.h"

#include "core/TimeUtils.h"
#include "engine/objects/Members.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"

MEMBERS(EventDetailsDialog, content, tabs, Event, ExpirationTime, ExpirationTimeValid,
        ExpiredBeforeTimeout)

void EventDetailsDialog::OnEnable() {
  Listen(EventState::_eventsChanged, &EventDetailsDialog::ReCheckEventState);
}

void EventDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EventDetailsDialogParameters>();
  if (!shown) return;
  const Ref<EventItem> event = shown->Event;
  Event = event;
  ExpirationTime = event ? event->EndDate : TimeUtils::FromUnixTime(0);
  ExpirationTimeValid = TimeUtils::ToUnixTime(ExpirationTime) > 0;
  ReCheckEventState();
  tabs->Show(shown->StartingTab);
  if (event) {
    content->Ask({this, [event](const AckHandler& answered) { event->RequestDetails(answered); }});
  }
}

void EventDetailsDialog::ReCheckEventState() {
  const Ref<EventItem> known =
      *Event ? EventState::Instance->Events[Event->get()->EventId] : nullptr;
  ExpiredBeforeTimeout = !known || !known->IsRunning();
}
