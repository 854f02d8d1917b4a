// What the local player asks the server for, and the rules that hold for him.
#include <algorithm>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/RewardDefinitions.h"
#include "enums/Entities.h"
#include "enums/HeroAvatars.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceData.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Account.h"
#include "protocol/Resources.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

namespace {

using Totals = DictionaryWithDefault<Resources, std::int64_t>;

bool IsContainer(const ResourceDefinition& definition) {
  return definition.behaviour == ResourceClasses::LootPack ||
         definition.behaviour == ResourceClasses::Pack;
}

/// Of a pack, its certain contents count; it takes no room itself.
void AddTo(Totals& totals, const ResourceAmount& amount) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[amount.Type];
  // A type without a definition can't be opened, so it is counted as itself.
  if (!definition || !IsContainer(*definition)) {
    totals.Set(amount.Type, totals[amount.Type] + amount.Amount);
    return;
  }
  const Ref<ResourceEffectDefinition> effect = GameDefinitions::ResourceEffects[amount.Type];
  // A pack whose contents aren't defined adds nothing to the totals.
  if (!effect) return;
  using enum ResourceEffectDefinition::Unboxing;
  for (const ResourceAmount& one : effect->Unbox(amount.Amount, Minimum)) {
    totals.Set(one.Type, totals[one.Type] + one.Amount);
  }
}

bool WillOverflow(Resources type, std::int64_t more) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  // Unknown types, soft caps and negative maximums set no hard limit, so they can't overflow.
  if (!definition || definition->softCap || definition->MaxAmount() < 0) return false;
  // Relies on the caller to have made sure that there is a local player.
  const double stock = PlayerState::me->GetResourceCurrentAmountAsDouble(type);
  // Filling up exactly is allowed: with 90 of 100, 10 more fit and 11 don't. The limit passes
  // through float, which can't hold every whole number above 16777216, so a larger limit may be
  // off by a little.
  return stock + double(more) > double(float(definition->MaxAmount()));
}

/// The stock shows already that the item is used. After a lost line that has been told anew.
AckHandler OnceTaken(Resources item, const AckHandler& acknowledged) {
  // The stock is noted when the handler is made, so the cost must be off it by then. With 5
  // reduced to 4 beforehand, a stock of 4 at the answer speaks for success; back at 5, the item
  // was not used.
  return {kNoOwner, [item, left = PlayerState::StockOf(item), acknowledged](int id, int status) {
            acknowledged(id, WithResult(status, PlayerState::StockOf(item) <= left));
          }};
}

/// All of these must run for a buff to run.
std::vector<Resources> PartsOf(Resources buff, bool exactlyThisBuffOnly) {
  const Ref<BuffLimitationDefinition> limits = GameDefinitions::BuffLimitations[buff];
  if (!limits) return {};
  // A virtual buff never runs itself but stands for its children, unless the caller wants exactly
  // this one.
  if (exactlyThisBuffOnly || !limits->isVirtual) return {buff};
  std::vector<Resources> parts;
  for (Resources part : limits->childBuffs) {
    // Repeats must go: GetBuffEndTime compares the number of running buffs with the number of
    // parts, and a part listed twice could never be matched.
    if (std::ranges::count(parts, part) == 0) parts.push_back(part);
  }
  return parts;
}

}  // namespace

void PlayerState::RequestSelectAvatar(HeroAvatars avatar, Callback<void(int status)> answered) {
  // One request at a time, and none without a hero, whose avatar is compared next and written on
  // success.
  if (Status() == StateStatus::Requesting || !me || !me->HeroInfo) return;
  if (me->HeroInfo->HeroAvatar == avatar) return;
  // Held on to until the answer, so the busy mark is taken off the same object that it was put on,
  // even if me has changed.
  const Ref<Player> player = me;
  SetStatus(StateStatus::Requesting);
  player->NetworkBusy = true;
  TellMe(*player);
  GameServer4X::Send(Server::RequestSelectAvatar{.avatarId = avatar},
                     {this, [this, player, avatar, answered = std::move(answered)](int, int told) {
                        const Ref<HeroInfo> hero = me ? me->HeroInfo : nullptr;
                        // The avatar that the current record shows is the evidence for whether the
                        // change went through.
                        const int status = WithResult(told, hero && hero->HeroAvatar == avatar);
                        if (IsHandled(status)) {
                          player->HeroInfo->HeroAvatar = avatar;
                        } else {
                          TellMe(*player);
                        }
                        // Ends only its own state: if the status has become something else in the
                        // meantime, that is left alone.
                        if (Status() == StateStatus::Requesting) SetStatus(StateStatus::Idle);
                        player->NetworkBusy = false;
                        // Called when the status and the busy mark are already reset, so the
                        // caller may start another request from here.
                        answered(status);
                        RefusalMessage::ShowIfRefused(status);
                      }});
}

// Two events, because some listeners follow the local player and others follow a player by id.
void PlayerState::TellMe(const Player& player) {
  _onUpdateMe();
  _onUpdatePlayerState(player.PlayerId);
}

void PlayerState::RequestResurrectHero() {
  const auto state = [] { return me && me->HeroInfo ? me->HeroInfo->HeroState : HeroStates(); };
  const auto order = PlayerOrder::Of<Server::RequestResurrectHero>();
  // While an earlier request is open, another call does nothing.
  if (order.IsOpen()) return;
  // The hero's state at the time of the call is kept as the yardstick; any other state at the
  // answer counts as done. A missing hero reads as the default state.
  const auto isDone = [state, before = state()] { return state() != before; };
  GameServer4X::Send(Server::RequestResurrectHero(),
                     order.UntilAnswered(RefusalMessage::Unless({kNoOwner, isDone})));
}

void PlayerState::RequestVipTimeExtension(Resources item, int amount,
                                          const AckHandler& acknowledged) {
  const Server::VipTimeExtension extension{.type = item, .amount = amount};
  GameServer4X::Send(Server::RequestVipTimeExtension{.extension = extension},
                     OnceTaken(item, acknowledged));
}

void PlayerState::RequestVipXpIncrease(Resources item, int amount, const AckHandler& acknowledged) {
  const Server::VipXpIncrease increase{.type = item, .amount = amount};
  GameServer4X::Send(Server::RequestVipXpIncrease{.increase = increase},
                     OnceTaken(item, acknowledged));
}

void PlayerState::RequestVipRewardsCollect(int upToLevel, const AckHandler& acknowledged) {
  GameServer4X::Send(Server::RequestVipRewardsCollect{.upToLevel = upToLevel}, acknowledged);
}

void PlayerState::RequestConsumeResources(std::span<const ResourceAmount> resources,
                                          AckHandler acknowledged) {
  Server::RequestConsumeResources request;
  for (const ResourceAmount& one : resources) {
    request.resources.push_back({.type = one.Type, .amount = one.Amount});
  }
  // The handler keeps this very player, so the mark is cleared where it was set, even if me is
  // another object by then.
  const Ref<Player> player = me;
  if (player) player->NetworkBusy = true;
  GameServer4X::Send(request, {kNoOwner, [player, acknowledged = std::move(acknowledged)](
                                             int messageId, int status) {
                                 // Otherwise the next push of resources ends it.
                                 if (player && !IsHandled(status)) player->NetworkBusy = false;
                                 acknowledged(messageId, status);
                               }});
}

void PlayerState::ValidatePlayerName(const std::string& name, Callback<void(bool)> answered) {
  // True only for a request that was handled; every other outcome is reported as an invalid name.
  GameServer4X::Send(Server::RequestValidatePlayerName{.name = name},
                     {kNoOwner, [answered = std::move(answered)](int, int status) {
                        answered(IsHandled(status));
                      }});
}

void PlayerState::RenameLocalPlayer(const std::string& newName, Callback<void(bool)> answered) {
  GameServer4X::Send(Server::RequestRenameHero{.newName = newName},
                     {kNoOwner, [newName, answered = std::move(answered)](int, int told) {
                        // Compares the original name, because Name() gives the imposed one while
                        // there is one and would hide a rename that succeeded.
                        const int status = WithResult(told, me && me->OriginalName() == newName);
                        answered(IsHandled(status));
                        RefusalMessage::ShowIfRefused(status);
                      }});
}

void PlayerState::ShamePlayer(const std::string& playerId, const std::string& newName) {
  GameServer4X::Send(Server::RequestShameHero{.playerId = playerId, .newName = newName},
                     RefusalMessage::OnAnswered);
}

bool PlayerState::HasReignFor(int cost) {
  const Ref<ResourceDefinition>& reign = GameDefinitions::Resources[Resources::Reign];
  // The cost must fit between the stock and the maximum: with 70 of 100, a cost of 30 passes and
  // 31 doesn't. Without a definition there is no limit to check.
  return !reign || reign->MaxAmount() - StockOf(Resources::Reign) >= cost;
}

bool PlayerState::HasPlayerSelectedAvatar() {
  return me && me->HeroInfo && me->HeroInfo->HeroAvatar != HeroAvatars::Default;
}

Strings PlayerState::WhatKeepsSquadsHome() {
  // The shield is asked first, so its message is the one given when both hold.
  if (me && me->IsShielded()) return Strings::ERROR_DEPLOYMENT_DURING_SHIELD;
  if (me && me->IsEntrenched()) return Strings::ERROR_DEPLOYMENT_DURING_ENTRENCHMENT;
  return Strings::NONE;
}

bool PlayerState::ShowDeploymentDisabledWarning() {
  const Strings why = WhatKeepsSquadsHome();
  // The result tells the caller whether to stop: true means that the dialog is shown and nothing
  // may be deployed.
  if (why == Strings::NONE) return false;
  GeneralInfoDialog::ShowAtOnce({Strings::GENERIC_SERVER_WARNING_TITLE, why});
  return true;
}

std::int32_t PlayerState::StockOf(Resources type) {
  return me ? me->GetResourceCurrentAmount(type) : 0;
}

bool PlayerState::ResourcesWillCauseOverflow(std::span<const ResourceAmount> resources) const {
  if (!me) return false;
  Totals totals;
  // Everything is summed before it is checked, as amounts may fit one by one but not together:
  // with 90 of 100, two rewards of 6 pass singly and overflow at 102.
  for (const ResourceAmount& amount : resources) AddTo(totals, amount);
  return std::ranges::any_of(
      totals, [](const auto& total) { return WillOverflow(total.key, total.value); });
}

DateTime PlayerState::GetBuffEndTime(Resources buff, bool exactlyThisBuffOnly) const {
  const std::vector<Resources> parts = PartsOf(buff, exactlyThisBuffOnly);
  // The default DateTime means not running, and lies before any present time.
  if (!me || parts.empty()) return {};
  std::size_t running = 0;
  DateTime earliest = DateTime::Max;
  for (const Server::ActiveBuff& active : me->ActiveBuffs) {
    if (std::ranges::count(parts, active.type) == 0) continue;
    ++running;
    // Starts from the largest date, so the first match always replaces it.
    earliest = std::min(earliest, TimeUtils::FromUnixTime(active.endTime));
  }
  // All parts have to run, so the first to end decides: with ends at 500 and 300 the result is
  // 300, and with one part missing it is the default.
  return running < parts.size() ? DateTime() : earliest;
}

std::vector<Resources> PlayerState::GetBlockingBuffs(Resources buff) const {
  const Ref<BuffLimitationDefinition> limits = GameDefinitions::BuffLimitations[buff];
  if (!limits) return {};
  std::vector<Resources> blocking = limits->blockedBy;
  const DateTime now = ServerTime::CurrentTime();
  // A buff that isn't running has the default end time and drops out here, as does one that has
  // ended but is still listed. Passing true keeps a virtual buff from being replaced by its
  // children.
  std::erase_if(blocking, [&](Resources other) { return GetBuffEndTime(other, true) <= now; });
  return blocking;
}

int PlayerState::GetCurrentBuffBonus(GlobalSettings setting) {
  int bonus = 0;
  // The check of me is part of the loop condition, so without a local player the bonus is 0.
  for (std::size_t i = 0; me && i < me->ActiveBuffs.size(); ++i) {
    const Ref<ResourceDefinition> buff = GameDefinitions::Resources[me->ActiveBuffs[i].type];
    if (!buff) continue;
    for (const EffectDefinition& effect : buff->Buffs) {
      // Every matching effect counts, also several of one buff: 10 and -3 give 7.
      if (effect.settingType == setting) bonus += effect.delta;
    }
  }
  return bonus;
}

bool PlayerState::IsAllied(std::string_view playerId, std::string_view allianceId) {
  if (!me) return false;
  // Empty ids never match, or all players without an alliance would be allied to each other.
  return (!playerId.empty() && playerId == me->PlayerId) ||
         (!allianceId.empty() && allianceId == me->AllianceId);
}

bool PlayerState::CanDonateTo(std::string_view playerId) const {
  if (!me || playerId.empty() || playerId == me->PlayerId) return false;
  const Ref<AllianceData> alliance = me->Alliance();
  if (!alliance) return false;
  // This is asked of the local player's own city: a TradingPost of at least level 1.
  const Server::Prerequisite tradingPost{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                                         .entityType = Entities::TradingPost,
                                         .level = 1};
  const Ref<AllianceMember> member = alliance->GetMember(playerId);
  // The receiver must be a member of the local player's alliance who can trade, and the local
  // player must meet the condition above.
  return member && member->CanTrade && PrerequisiteProgress::IsMet(tradingPost);
}
