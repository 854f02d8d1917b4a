/*
 * Sends the player's requests to schedule, start or cancel an entrenchment or shield, and works
 * out prices and times for them. All requests go through Send, which lets one through at a time
 * and compares the plan before and after to learn whether it took effect. The two that start or
 * cancel an entrenchment ask the player first and send only from the dialog's confirmation. The
 * remaining methods only read the player's state, the settings and the server's clock.
 */
#include "model/entities/EntrenchmentState.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/EntrenchmentPhaseTypes.h"
#include "enums/EntrenchmentTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Entrenchment.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(EntrenchmentState, IsBusy)

namespace {

using enum Player::EntrenchmentDisplayTypes;

TimeSpan Setting(GlobalSettings setting) {
  return TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(setting));
}

TimeSpan PreparationTime() {
  return Setting(GlobalSettings::EntrenchmentPreparationDurationSeconds);
}

/// How far it is changes by itself, but not when it begins and ends, and whether it comes back.
auto PlanOf(EntrenchmentTypes type) {
  // The plan stays empty where there is no player or no entrenchment of the type, so one that
  // appears or vanishes also compares as different.
  std::optional<std::tuple<std::int64_t, std::int64_t, bool>> plan;
  if (!PlayerState::me) return plan;
  const auto& all = PlayerState::me->GetEntrenchments();
  const auto found = std::ranges::find(all, type, &Server::Entrenchment::type);
  if (found != all.end()) plan = {found->startTime, found->endTime, found->renew};
  return plan;
}

/// One at a time, whatever it is about: each changes what the others may do.
PlayerOrder Any() { return PlayerOrder::Of<Server::RequestEmergencyEntrench>(); }

}  // namespace

void EntrenchmentState::OnEnable() {
  // IsBusy is refreshed whenever orders change, so it follows the order and is never set by Send
  // itself.
  Listen(PlayerOrder::Changed, [this] { IsBusy = Any().IsOpen(); });
}

void EntrenchmentState::Send(Packet request, EntrenchmentTypes type) {
  // A second request is dropped without a word while the first is unanswered.
  if (IsBusy) return;
  // The plan is captured before sending and read again when the answer is judged. If it was (1000,
  // 4600, true) and renewal is now off, the request counts as done. The type passed in must
  // therefore be the one the request changes, or an unrelated plan would be compared.
  const auto isDone = [type, before = PlanOf(type)] { return PlanOf(type) != before; };
  GameServer4X::Send(std::move(request),
                     Any().UntilAnswered(RefusalMessage::Unless({kNoOwner, isDone})));
}

void EntrenchmentState::ScheduleDaily(DateTime start) {
  Send(Server::RequestScheduledDailyEntrenchment{.startTime = TimeUtils::ToUnixTime(start)},
       EntrenchmentTypes::Daily);
}
void EntrenchmentState::RemoveDaily() {
  Send(Server::RequestRemoveDailyEntrenchmentTime{}, EntrenchmentTypes::Daily);
}

void EntrenchmentState::EntrenchAtOnce(bool purchase) {
  // The question is settled when the dialog opens; it doesn't change if the shield's state does
  // while the dialog is showing.
  const Strings question = WouldCancelShield()
                               ? Strings::FORTIFY_INSTANT_FORTIFY_CANCELS_SHIELD_WARNING
                               : Strings::FORTIFY_INSTANT_FORTIFY_PURCHASE_WARNING;
  // Captured by value, because the dialog is answered after this method has returned.
  const auto send = [this, purchase] {
    Send(Server::RequestEmergencyEntrench{.purchaseResources = purchase},
         EntrenchmentTypes::Emergency);
  };
  ConfirmationDialog::ShowConfirm({.headingText = Strings::FORTIFY_INSTANT_FORTIFY,
                                   .infoText = question,
                                   .okAction = {this, send},
                                   .okText = Strings::FORTIFY_INSTANT_FORTIFY,
                                   .cancelText = Strings::BUTTON_LATER});
}

void EntrenchmentState::Cancel(bool daily) {
  using enum Strings;
  Strings question = daily ? ENTRENCHMENT_CANCEL_ACTIVE : ENTRENCHMENT_CANCEL_ACTIVE_INSTANT;
  // Just the daily one has a question of its own for the preparation phase.
  if (daily && PlayerState::me->IsEntrenchmentPhaseActive(Player::EntrenchmentDisplayTypes::Daily,
                                                          EntrenchmentPhaseTypes::Preparation)) {
    question = ENTRENCHMENT_CANCEL_PREPARATION;
  }
  const auto send = [this, daily] {
    // The same flag chooses what the server cancels and which plan Send watches, so the two can't
    // drift apart.
    Send(Server::RequestCancelEntrenchment{.daily = daily},
         daily ? EntrenchmentTypes::Daily : EntrenchmentTypes::Emergency);
  };
  ConfirmationDialog::ShowConfirm({.headingText = MENU_ARE_YOU_SURE,
                                   .infoText = question,
                                   .okAction = {this, send},
                                   .okText = FORTIFY_END,
                                   .cancelText = BUTTON_KEEP});
}

void EntrenchmentState::ScheduleShield(Resources shield, DateTime start, bool completesTutorial) {
  Send(Server::RequestScheduledHolidayShield{.startTime = TimeUtils::ToUnixTime(start),
                                             .resourceType = shield,
                                             .completesTutorial = completesTutorial},
       EntrenchmentTypes::Holiday);
}
void EntrenchmentState::CancelShield() {
  Send(Server::RequestCancelHolidayShield{}, EntrenchmentTypes::Holiday);
}

ResourceAmount EntrenchmentState::PriceAtOnce() {
  const Ref<ResourceDefinition> item = GameDefinitions::Resources[Resources::InstantFortify];
  if (!item) return ResourceAmount::Gold(0);
  // The price is the multiplier raised to the exponent: 10 and 2 give 100. Without a definition it
  // is 0 gold.
  return {item->premiumCurrency,
          ToInt(std::pow(item->premiumCostMultiplier, item->premiumCostExponent))};
}

DateTime EntrenchmentState::NextEndAtOnce() {
  const DateTime now = ServerTime::CurrentTime();
  if (PlayerState::me) {
    const DateTime recovered =
        PlayerState::me->GetEntrenchmentPhaseEndTime(Instant, EntrenchmentPhaseTypes::Recovery);
    // A recovery that is still running sets the end; otherwise it is counted from now. With a
    // duration of one hour at 12:00 the answer is 13:00, but 12:20 if recovery ends then.
    if (recovered > now) return recovered;
  }
  return now + Setting(GlobalSettings::EntrenchmentEmergencyDurationSeconds);
}

bool EntrenchmentState::WouldCancelShield() {
  const Ref<Player>& me = PlayerState::me;
  const Server::Entrenchment* shield = me ? me->GetEntrenchment(Shield, true) : nullptr;
  // A shield that is already cooling down has nothing left to cancel.
  if (!shield || me->IsEntrenchmentPhaseActive(Shield, EntrenchmentPhaseTypes::Cooldown)) {
    return false;
  }
  const DateTime now = ServerTime::CurrentTime();
  // The shield's span is taken to begin with its preparation, not with its start.
  const DateTime prepared = TimeUtils::FromUnixTime(shield->startTime) - PreparationTime();
  // Two spans overlap when each ends no earlier than the other begins. At 10:00 with a duration of
  // 4 hours, a shield starting at 15:00 with 2 hours of preparation begins at 13:00, before 14:00,
  // so it would be cancelled. With half an hour of preparation it begins at 14:30 and would not.
  // Spans that merely touch count as overlapping.
  return now + Setting(GlobalSettings::EntrenchmentDurationSeconds) >= prepared &&
         prepared + me->GetEntrenchmentResourceDuration(Shield) >= now;
}

EntrenchmentState::ShieldStart EntrenchmentState::CheckShieldStart(DateTime start) {
  const DateTime now = ServerTime::CurrentTime();
  // The past is tested first, since such a start would also fail the next test. With one hour of
  // preparation at 12:00, 11:59 is in the past, 12:30 is too early, and 13:00 is just valid.
  if (start < now) return ShieldStart::InThePast;
  return start - PreparationTime() < now ? ShieldStart::TooEarly : ShieldStart::Valid;
}
