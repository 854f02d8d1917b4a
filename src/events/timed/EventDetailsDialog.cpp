#include "events/timed/EventDetailsDialog.h"

#include "engine/objects/Members.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"

MEMBERS(EventDetailsDialog, content, tabs, Event, ExpiredBeforeTimeout)

void EventDetailsDialog::OnEnable() {
  Listen(EventState::_eventsChanged, &EventDetailsDialog::ReCheckEventState);
}

void EventDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EventDetailsDialogParameters>();
  if (!shown || !shown->Event) {
    return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  }
  const Ref<EventItem> event = shown->Event;
  Event = event;
  ReCheckEventState();
  tabs->Show(shown->StartingTab);
  content->Ask({this, [event](const AckHandler& answered) { event->RequestDetails(answered); }});
}

void EventDetailsDialog::OnReturn(const GuiPageParameters&) {
  ReCheckEventState();
  content->AskAgain();
}

void EventDetailsDialog::ReCheckEventState() {
  if (!*Event) return;
  const Ref<EventItem> known = EventState::Instance->Events[Event->get()->EventId];
  ExpiredBeforeTimeout = !known || !known->IsRunning();
}
