/*
 * Lists what the members of the alliance wish to be sent, the player's own wishes apart from the
 * others, beside the figures that limit his sending. Changes to the alliance or its members run
 * Refresh, which sets the figures and then calls ShowWishes; that needs the TradeRefreshTime just
 * set as the latest end for its timer. The timer waits for the nearest known change, then
 * RefreshAt requests the trade data and refreshes, which starts the next timer. Hiding the page
 * breaks this chain.
 */
#include <algorithm>

#include "alliance/trade/TradeWish.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// What the members of the player's alliance want of each other, he himself included.
class AllianceTradeMenu : public GuiPageContent {
 public:
  Bindable<bool> InAlliance;
  Bindable<std::vector<TradeWish>> OwnWishes, Wishes;
  Bindable<bool> HasOwnWishes;
  Bindable<int> ArrivingPercent;  // of all that he sends
  Bindable<int> TradesRemaining;
  Bindable<DateTime> TradeRefreshTime;  // when that is counted anew
  Bindable<int> DonationLimit;          // that he can send at once

  /// Who makes more of it arrive.
  void OpenTradeHelp();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void Refresh();
  void ShowWishes();
  Task RefreshAt(DateTime time);

  // The one pending timer: ShowWishes replaces it and OnHide stops it.
  TaskHandle refreshing_;
};

}  // namespace

MEMBERS(AllianceTradeMenu, InAlliance, OwnWishes, Wishes, HasOwnWishes, ArrivingPercent,
        TradesRemaining, TradeRefreshTime, DonationLimit, OpenTradeHelp)

void AllianceTradeMenu::OnEnable() {
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &AllianceTradeMenu::Refresh);
  ListenWhileOpen(AllianceState::OnPlayerAllianceUpdated, &AllianceTradeMenu::Refresh);
  ListenWhileOpen(AllianceState::OnMemberListUpdated, &AllianceTradeMenu::Refresh);
}

void AllianceTradeMenu::OnShow(const GuiPageParameters&) {
  if (AllianceState::me) AllianceState::Instance->EnsureAllianceTradeRequested();
  Refresh();
}

void AllianceTradeMenu::OnHide(const GuiPageParameters&) { refreshing_.Stop(); }

void AllianceTradeMenu::Refresh() {
  InAlliance = bool(AllianceState::me);
  // Rounded down so as not to promise too much: 0.759 shows as 75.
  ArrivingPercent = FloorToInt(PlayerState::me->GetTotalTradeEfficiency() * 100);
  TradesRemaining = TradeWish::TradesRemaining();
  // Who has sent nothing today has no time of his own.
  const DateTime now = ServerTime::CurrentTime(), midnight = (now + TimeSpan::FromDays(1)).Date();
  const DateTime told = AllianceState::me ? AllianceState::me->RefreshTime : DateTime();
  // A time that is unset or already past gives way to the next midnight by the server's clock. At
  // 15:00 on the 3rd, a day more is 15:00 on the 4th, and its date alone is 00:00 on the 4th. The
  // result thus lies in the future.
  TradeRefreshTime = told > now ? told : midnight;
  DonationLimit = GameDefinitions::GlobalSettingAsInt(GlobalSettings::ResourcePerSend);
  ShowWishes();
}

void AllianceTradeMenu::ShowWishes() {
  std::vector<TradeWish> own, others;
  // Gives the timer an end even if there are no members or wishes to supply a nearer one.
  DateTime next = TradeRefreshTime;
  if (AllianceState::me) {
    for (const Ref<AllianceMember>& member : AllianceState::me->Alliance()->GetMemberList()) {
      const bool isMe = member->PlayerId == AllianceState::me->PlayerId;
      // Times already past are left out, or the timer would end at once, refresh and find them
      // again.
      if (member->RefreshTime > ServerTime::CurrentTime())
        next = std::min(next, member->RefreshTime);
      for (const TradeWish& wish : TradeWish::Of(*member)) {
        (isMe ? own : others).push_back(wish);
        // A default time means that the wish has no next donation. It would come before all others
        // and end the timer immediately.
        if (wish.NextDonation != DateTime()) next = std::min(next, wish.NextDonation);
      }
    }
  }
  HasOwnWishes = !own.empty();
  OwnWishes = std::move(own);
  Wishes = std::move(others);
  refreshing_.Stop();
  refreshing_ = StartTask(RefreshAt(next));
}

Task AllianceTradeMenu::RefreshAt(DateTime time) {
  // At the exact moment Refresh and ShowWishes already treat a member's refresh time as past, so
  // the timer that follows doesn't wait for the same one again.
  co_await Until([&] { return ServerTime::CurrentTime() >= time; });
  // The player may have left the alliance during the wait.
  if (AllianceState::me) AllianceState::Instance->EnsureAllianceTradeRequested();
  Refresh();
}

void AllianceTradeMenu::OpenTradeHelp() {
  // The role decides which texts and figures the dialog shows, here those for trade. It needs no
  // resource, so none is given.
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_alliance_trading_help,
       AllianceTradingHelpDialogParameters{.Alliance = PlayerState::me->Alliance(),
                                           .Role = AllianceMemberLevels::Trademaster}});
}
