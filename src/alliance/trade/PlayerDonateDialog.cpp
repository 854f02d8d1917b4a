/*
 * Lets the player choose how much of a resource to send to a fellow member, and sends it. OnShow
 * stores the member and the resource; Refresh then rereads stock, need, efficiency and limits, and
 * does so again when the player's resources or the alliance change. SetDonationAmount turns the
 * slider's part into amounts, and ShowWhetherHeCan decides whether Donate may send. A handled
 * answer closes the dialog if it still shows the same gift.
 */
#include "alliance/trade/PlayerDonateDialog.h"

#include <algorithm>
#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Slider.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/AllianceTrade.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"

namespace {

/// With what waits for him.
std::int64_t ReceivedBy(const std::string& playerId, Resources resource) {
  const Ref<AllianceData> alliance = PlayerState::me->Alliance();
  const Ref<AllianceMember> member = alliance ? alliance->GetMember(playerId) : nullptr;
  if (!member) return 0;
  const AllianceResourceRequestDefinition wanted = member->RequestedResources[resource];
  // Widened before the addition, so that the sum is made in 64 bits.
  return std::int64_t(wanted.Queued) + wanted.Received;
}

// The key joins member and resource, so an open gift does not block another resource or another
// member. The dialog asks for the order and sends it under this same key.
PlayerOrder GiftTo(const std::string& playerId, Resources resource) {
  return PlayerOrder::Of<Server::DonateToPlayer>(Format("{0} {1}", playerId, resource));
}

}  // namespace

MEMBERS(PlayerDonateDialog, slider, PlayerID, Labels, Images, DonationAmount, ReceivedAmount,
        MemberReceivedAmount, MemberRequestAmount, Sending, CanDonate, DonationAmountIsMax,
        LimitTooltip, SetDonationAmount, Donate)

void PlayerDonateDialog::OnEnable() {
  ListenWhileOpen(PlayerOrder::Changed, &PlayerDonateDialog::ShowWhetherHeCan);
  ListenWhileOpen(PlayerState::_onUpdatePlayerResources, &PlayerDonateDialog::Refresh);
  ListenWhileOpen(AllianceState::OnAllianceUpdated, &PlayerDonateDialog::Refresh);
  ListenWhileOpen(AllianceState::OnMemberListUpdated, &PlayerDonateDialog::Refresh);
}

void PlayerDonateDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* shown = parameters.As<PlayerDonateDialogParameters>()) {
    PlayerID = shown->PlayerID;
    resource_ = shown->Resource;
    // Begins with the most that can be sent. Without parameters of this type, the former member,
    // resource and slider stay.
    slider->value = 1;
  }
  Refresh();
}

void PlayerDonateDialog::Refresh() {
  const Ref<AllianceData> alliance = PlayerState::me->Alliance();
  const Ref<AllianceMember> member = alliance ? alliance->GetMember(*PlayerID) : nullptr;
  // He or the player may have left the alliance while the dialog was open.
  if (!member) {
    return DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_player_donate);
  }
  had_ = ReceivedBy(PlayerID, resource_);
  MemberRequestAmount = member->RequestedResources[resource_].Requested;
  most_ = GameDefinitions::GlobalSettingAsInt(GlobalSettings::ResourcePerSend);
  TotalTradeEfficiency = PlayerState::me->GetTotalTradeEfficiency();
  // Comes before FindLimit and SetDonationAmount, which need ResourceOwned and the resource's
  // name.
  ShowResource();
  LimitTooltip = FindLimit();
  // Keeps the slider's part, not the amount: at half, a most of 500 that grows to 600 turns 250
  // into 300.
  SetDonationAmount(slider->value);
}

void PlayerDonateDialog::ShowResource() {
  ResourceOwned = PlayerState::StockOf(resource_);
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  if (const Ref<ResourceDefinition> resource = GameDefinitions::Resources[resource_]) {
    BindingUtils::PopulateStrings(Labels, resource->Labels);
    BindingUtils::PopulateImages(Images, resource->Images);
  }
}

// Reckons back from what must arrive: 1000 wanted and 400 there leave 600, which takes 800 at an
// efficiency of 0.75. An efficiency of 0 gives 0 instead of a division by zero.
float PlayerDonateDialog::NeededAmount() const {
  const std::int64_t needed = std::max<std::int64_t>(MemberRequestAmount - had_, 0);
  return TotalTradeEfficiency > 0 ? float(needed) / TotalTradeEfficiency : 0;
}

std::string PlayerDonateDialog::FindLimit() {
  const auto needed = ToInt<std::int64_t>(NeededAmount());
  // Stock or send limit is named only where it is strictly the smallest of the three. Otherwise,
  // as when the need is smallest, the last text is taken.
  if (ResourceOwned < most_ && ResourceOwned < needed) {
    return Format(StringTable::GetString(Strings::TRADE_RESOURCE_OWNED_LIMIT_REACHED),
                  Labels[LabelTypes::Name].Value());
  }
  return StringTable::GetString(most_ < ResourceOwned && most_ < needed
                                    ? Strings::TRADE_DONATION_LIMIT_REACHED
                                    : Strings::TRADE_SEND_LIMIT_REACHED);
}

void PlayerDonateDialog::SetDonationAmount(float part) {
  const std::int64_t most =
      std::min<std::int64_t>({ResourceOwned, most_, ToInt<std::int64_t>(NeededAmount())});
  const float chosen = std::clamp(part, 0.0f, 1.0f) * float(most);
  // With a most of 500 and the slider at half, 250 go, and at 0.75 the 187.5 that arrive are
  // rounded up to 188. The min keeps a large amount, which float holds only roughly, from passing
  // the most.
  DonationAmount = std::min(most, ToInt<std::int64_t>(RoundAwayFromZero(chosen)));
  DonationAmountIsMax = DonationAmount == most;
  ReceivedAmount = ToInt<std::int64_t>(std::ceil(float(DonationAmount) * TotalTradeEfficiency));
  MemberReceivedAmount = had_ + ReceivedAmount;
  ShowWhetherHeCan();
}

void PlayerDonateDialog::ShowWhetherHeCan() {
  Sending = GiftTo(PlayerID, resource_).IsOpen();
  CanDonate = DonationAmount > 0 && !Sending;
}

void PlayerDonateDialog::Donate() {
  if (!CanDonate) return;
  const PlayerDonateDialogParameters gift{PlayerID, resource_};
  // had_ moves on with each Refresh, so its value from before sending is kept to tell whether the
  // gift has arrived.
  const auto answered = [this, gift, before = had_](int, int told) {
    const int status = WithResult(told, ReceivedBy(gift.PlayerID, gift.Resource) > before);
    RefusalMessage::ShowIfRefused(status);
    // By now the dialog may show another member or resource, and must then stay open. A refusal is
    // shown in either case.
    const bool isShown = gift == PlayerDonateDialogParameters{PlayerID, resource_};
    if (!IsHandled(status) || !isShown) return;
    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_player_donate);
  };
  GameServer4X::Send(
      Server::DonateToPlayer{.playerId = PlayerID,
                             .resources = {{.type = resource_, .amount = DonationAmount}}},
      GiftTo(PlayerID, resource_).UntilAnswered({this, answered}));
}
