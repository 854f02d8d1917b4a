/*
 * Shows one event's details and follows whether it still runs. OnShow takes the event from the
 * parameters, sets the state flags, picks the tab and asks for the details through content. The
 * flags are worked out again when the events change while the dialog is open, and on return to it,
 * when the details are asked for again too.
 */
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/Ref.h"
#include "enums/EventStates.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"

namespace {

/// What gives points in an event, and what there is to win. Opened with
/// EventDetailsDialogParameters; closes itself where there is no event to show.
class EventDetailsDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Handle<SubPages> tabs;  ///< in the order of EventDetailTab

  Bindable<Ref<EventItem>> Event;
  Bindable<bool> ExpiredBeforeTimeout;  // it does not run, whatever its time says
  Bindable<bool> IsComing, IsOver;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ReCheckEventState();
};

}  // namespace

MEMBERS(EventDetailsDialog, content, tabs, Event, ExpiredBeforeTimeout, IsComing, IsOver)

void EventDetailsDialog::OnEnable() {
  ListenWhileOpen(EventState::_eventsChanged, &EventDetailsDialog::ReCheckEventState);
}

void EventDetailsDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EventDetailsDialogParameters>();
  if (!shown || !shown->Event) {
    return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  }
  const Ref<EventItem> event = shown->Event;
  // Must be set before ReCheckEventState, which reads the event from here.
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
  // Events may change while none has been set here.
  if (!*Event) return;
  // Judges by the entry that EventState now has under this id, not by the object the dialog was
  // opened with. A missing entry counts as not running.
  const Ref<EventItem> known = EventState::Instance->Events[Event->get()->EventId];
  ExpiredBeforeTimeout = !known || !known->IsRunning();
  IsComing = known && known->EventData.eventState == EventStates::Preparing;
  // An event in Preparing that does not run also sets ExpiredBeforeTimeout, so IsComing has to be
  // taken out here. One that is no longer known gives true, false and true for the three flags.
  IsOver = ExpiredBeforeTimeout && !IsComing;
}
