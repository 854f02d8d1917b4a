/*
 * Copies an event's state, thresholds, scores, times and texts into bindable values, and works out
 * how far the player is on the medal bar. ShowEventDetails opens the details dialog for the same
 * item.
 */
#include "events/timed/LightweightEventView.h"

#include <algorithm>

#include "core/TimeUtils.h"
#include "enums/EventStates.h"
#include "enums/GuiPageIdentifier.h"
#include "model/events/EventDialogParameters.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(LightweightEventView, IsPromoted, HasNotStarted, IsRunning, HasFinished, HasMedals,
        BronzeProgress, SilverProgress, GoldProgress, PlayerProgress, GroupProgress,
        NormalisedPlayerProgress, EndDate, TimeRemaining, EndTime, Points, ShowEventDetails)

namespace {

/// Groups may have more points than the medals can count.
int Capped(std::int64_t score) { return int(std::min<std::int64_t>(score, INT32_MAX)); }

}  // namespace

void LightweightEventView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return;
  const EventItem& event = *Item();
  const Server::Event& data = event.EventData;
  IsPromoted = event.IsPromoted();
  HasNotStarted = data.eventState == EventStates::Preparing;
  IsRunning = event.IsRunning();
  HasFinished = data.eventState == EventStates::Finished;
  HasMedals = event.HasMedals();
  BronzeProgress = data.bronzeProgress;
  SilverProgress = data.silverProgress;
  GoldProgress = data.goldProgress;
  PlayerProgress = Capped(event.EventParticipationData.score);
  GroupProgress = Capped(event.EventParticipationData.scoreGroup);
  // Has to come after the three thresholds and PlayerProgress, because GetNormalisedProgress reads
  // the thresholds from the fields, not from the event.
  NormalisedPlayerProgress = GetNormalisedProgress(PlayerProgress);
  EndDate = event.EndDate;
  TimeRemaining = data.timeRemaining;
  EndTime = TimeUtils::FromUnixTime(data.timeRemaining);
  PopulateLabels(event.Labels);
  PopulateImages(event.Images);
  Points = event.Points;
}

float LightweightEventView::GetNormalisedProgress(int points) const {
  const auto bronze = float(BronzeProgress), silver = float(SilverProgress);
  const auto gold = float(GoldProgress), at = float(points);
  if (points >= GoldProgress) return 1;
  // With thresholds of 100, 200 and 400, 50 points give 1/6, 150 give 1/2, 200 give 2/3 and 300
  // give 5/6. The checks before each division also keep its divisor above zero: here the points
  // lie above silver and below gold.
  if (points > SilverProgress) return ((at - silver) / (gold - silver) + 2) / 3;
  if (points > BronzeProgress) return ((at - bronze) / (silver - bronze) + 1) / 3;
  // Where bronze takes no points its third is full from the start, which also avoids dividing by
  // zero.
  return bronze > 0 ? at / bronze / 3 : 1.0f / 3;
}

void LightweightEventView::ShowEventDetails() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_event_details, EventDetailsDialogParameters{Item()}});
}
