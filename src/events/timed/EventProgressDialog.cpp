#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Ref.h"
#include "engine/widgets/Slider.h"
#include "enums/GuiPageIdentifier.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventItem.h"
#include "net/IfCutOff.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// The player has won a medal in an event, or the event is over: how far he came, and the best that
/// he gets for it. Opened with EventProgressDialogParameters.
class EventProgressDialog : public GuiPageContent {
 public:
  // The scene sets these.
  Handle<Slider> bar;
  float completeEventFullBarAnimLength = 2;  ///< seconds in which all of the bar fills
  Handle<Animator> medals;                   ///< has a state for each, such as "Gold"

  Bindable<Ref<EventItem>> Event;
  Bindable<int> LeaderboardRank;  // 0: none
  Bindable<Ref<EventReward>> BestReward;

  /// They come after this dialog.
  void ShowEventDetails();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void AskForRewards();
  void ShowReward();
  void ShowProgress();

  std::int64_t score_ = 0;
};

}  // namespace

MEMBERS(EventProgressDialog, bar, completeEventFullBarAnimLength, medals, Event, LeaderboardRank,
        BestReward, ShowEventDetails)

void EventProgressDialog::OnEnable() {
  Listen(EventItem::_onEventDetailsRefreshed, [this](const std::string& id) {
    if (*Event && Event->get()->EventId == id) ShowReward();
  });
}

void EventProgressDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<EventProgressDialogParameters>();
  if (!shown || !shown->Event) {
    return DialogSystem::CloseCurrentPage(ParentPage().Identifier());
  }
  LeaderboardRank = std::max(shown->LeaderboardRank, 0);
  Event = shown->Event;
  score_ = shown->Score.value_or(shown->Event->EventParticipationData.score);
  ShowReward();
  AskForRewards();
  ShowProgress();
}

void EventProgressDialog::AskForRewards() {
  Event->get()->RequestDetails(IfCutOff({this, &EventProgressDialog::AskForRewards}));
}

void EventProgressDialog::ShowReward() {
  const Ref<EventItem>& event = *Event;
  BestReward = LeaderboardRank == 0 ? event->GetHighestReward(score_)
                                    : event->GetLeaderboardRewardForRank(LeaderboardRank);
}

/// The bar already has its value, and now runs there.
void EventProgressDialog::ShowProgress() {
  const float reached = bar->value;
  bar->runsFor = 0;
  bar->value = 0;
  bar->runsFor = completeEventFullBarAnimLength * reached;
  bar->value = reached;
  const EventItem& event = **Event;
  if (event.IsRunning()) medals->Play(EnumName(event.MedalFor(score_)));
}

void EventProgressDialog::ShowEventDetails() {
  DialogSystem::EnqueuePageAfterCurrent(
      {GuiPageIdentifier::s_dialog_event_details,
       EventDetailsDialogParameters{*Event, EventDetailTab::Rewards}});
}
