// What the local player asks of the server about alliances, and the pages about them.
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Trim.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/Entities.h"
#include "enums/ErrorTypes.h"
#include "enums/FlagTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "model/player/PlayerState.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/AllianceTrade.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/RefusalMessage.h"

namespace {

// isDone runs when the acknowledgement arrives, not when the request goes out, so it sees whatever
// pushes have changed in the meantime. The handler itself has no owner; the isDone callbacks made
// here bring their own.
AckHandler Tell(const AllianceState::Answered& answered, const Callback<bool()>& isDone) {
  return {kNoOwner,
          [answered, isDone](int, int status) { answered(WithResult(status, isDone())); }};
}

/// Protected now, or soon.
bool HasShield(const Player& player) {
  return player.IsShielded() ||
         player.IsEntrenchmentScheduled(Player::EntrenchmentDisplayTypes::Shield);
}

}  // namespace

// Acts on ALLIANCE_NOT_FOUND alone; after any other status the cached record and the lists stay as
// they are.
void AllianceState::HandleAllianceServerErrors(const std::string& allianceId, int status) {
  if (status == int(ErrorTypes::ALLIANCE_NOT_FOUND)) RemoveCachedAlliance(allianceId);
}

void AllianceState::TellIfRefused(int status) {
  if (status != int(ErrorTypes::ALLIANCE_NOT_FOUND)) return RefusalMessage::ShowIfRefused(status);
  GeneralInfoDialog::ShowAtOnce({Strings::MENU_ALLIANCE, Strings::ALLIANCE_GONE});
}

// Judges success by comparing the player's relation to the alliance before and after. Callers
// build this handler as an argument of Send, so the first look is taken before the request leaves.
// If he is a member, leaves, and the push that removes him is handled before the acknowledgement,
// the two pairs differ and WithResult is told that something changed.
AckHandler AllianceState::AskAbout(const std::string& allianceId, const Answered& answered) {
  const auto relation = [this, allianceId] {
    if (!PlayerState::me) return std::pair(AllianceMemberLevels(), false);
    // Merging leaves the player's own level as it is, so a merge request has to be tracked as a
    // second value beside it.
    const bool hasAskedToMerge = own_ && own_->HasMergeOutRequest(allianceId);
    return std::pair(
        AllianceData::GetAllianceMemberLevel(Find(allianceId), PlayerState::me->PlayerId),
        hasAskedToMerge);
  };
  const AckHandler told{this,
                        [this, allianceId, answered, relation, before = relation()](int, int told) {
                          const int status = WithResult(told, relation() != before);
                          // The cache is cleaned up before the caller hears the status, so a page
                          // that looks the alliance up again in its callback no longer finds it.
                          HandleAllianceServerErrors(allianceId, status);
                          answered(status);
                        }};
  // Joining, accepting an invitation, cancelling a merge and leaving share this one order type for
  // an alliance id, whichever message is really sent. A page that watches it thus covers all of
  // them.
  const auto order = PlayerOrder::Of<Server::RequestJoinAlliance>(allianceId);
  // An alliance that is not cached has no record to tie the order to, so the order then runs on
  // the handler alone.
  const Ref<AllianceData> alliance = Find(allianceId);
  return alliance ? order.UntilAnswered(*alliance, told) : order.UntilAnswered(told);
}

void AllianceState::RequestJoinAlliance(const std::string& allianceId, const std::string& message,
                                        bool instantJoin, const Answered& answered) {
  GameServer4X::Send(
      Server::RequestJoinAlliance{
          .allianceId = allianceId, .message = message, .instantJoin = instantJoin},
      AskAbout(allianceId, answered));
}

void AllianceState::RequestMergeAlliance(const std::string& allianceId, const std::string& message,
                                         const Answered& answered) {
  // A merge goes out as an ordinary join message, but never as an instant join. AskAbout notices
  // it by the merge request that appears in own_.
  RequestJoinAlliance(allianceId, message, false, answered);
}

void AllianceState::AcceptRequest(const std::string& playerId, const Answered& answered) {
  // Accepted means that the player is found in the member list of own_ by the time of the
  // acknowledgement. own_ is checked again because the local player may have left by then.
  const auto isMember = [this, playerId] { return own_ && own_->GetMember(playerId); };
  GameServer4X::Send(Server::AcceptRequestJoinAlliance{.requestPlayerId = playerId},
                     Tell(answered, {this, isMember}));
}

void AllianceState::AcceptInviteToJoin(const std::string& allianceId, const Answered& answered) {
  GameServer4X::Send(Server::AcceptInviteToAlliance{.allianceId = allianceId},
                     AskAbout(allianceId, answered));
}

void AllianceState::CancelMergeRequest(const std::string& allianceId, const Answered& answered) {
  GameServer4X::Send(Server::RemoveMergeAllianceRequest{.allianceId = allianceId},
                     AskAbout(allianceId, answered));
}

void AllianceState::LeaveAlliance(const std::string& allianceId, const Answered& answered) {
  GameServer4X::Send(Server::LeaveAlliance{.allianceId = allianceId},
                     AskAbout(allianceId, answered));
}

void AllianceState::CancelJoinRequest(const std::string& allianceId, const Answered& answered) {
  // The server gets the same message as for leaving. AskAbout compares levels, so it notices the
  // change whether the player was a member or had only a request there.
  LeaveAlliance(allianceId, answered);
}

void AllianceState::InvitePlayerToAlliance(const Ref<Player>& player, const Ref<Player>& inviter,
                                           const std::string& message, const Answered& answered) {
  // A refusal here is answered at once, before this method returns, and nothing is sent. Past this
  // check the player is known to be non-null, which the lines below rely on.
  if (!CanInvitePlayerToAlliance(player, inviter)) {
    return answered(int(ErrorTypes::ALLIANCE_CANNOT_INVITE_PLAYER));
  }
  const auto isInvited = [this, id = player->PlayerId] { return own_ && own_->HasJoinRequest(id); };
  GameServer4X::Send(Server::InviteToAlliance{.playerId = player->PlayerId, .message = message},
                     Tell(answered, {this, isInvited}));
}

void AllianceState::CreateAlliance(const std::string& allianceName, const Answered& answered) {
  // The new alliance has no id yet, so the order carries none. It counts as done when own_ is set,
  // which OnCreateAllianceResult does through UpdatePlayerAllianceState.
  GameServer4X::Send(Server::CreateAllianceRequest{.allianceName = std::string(Trim(allianceName))},
                     PlayerOrder::Of<Server::CreateAllianceRequest>().UntilAnswered(
                         Tell(answered, {this, [this] { return bool(own_); }})));
}

bool AllianceState::IsTradeCountedAnew() const {
  const DateTime now = ServerTime::CurrentTime();
  return own_ && std::ranges::any_of(own_->GetMemberList(), [&](const auto& member) {
           // With a request at 10:00 and a member's RefreshTime of 10:30, this is false at 10:20
           // and true at 10:31. Asking again at 10:31 moves tradeRequestedAt_ past 10:30, so it
           // turns false until a later RefreshTime is reached.
           return member->RefreshTime > tradeRequestedAt_ && member->RefreshTime <= now;
         });
}

void AllianceState::EnsureAllianceTradeRequested() {
  if (hasRequestedTradeData_ && !IsTradeCountedAnew()) return;
  // Set before sending, so that further calls while the answer is on its way do not send again.
  hasRequestedTradeData_ = true;
  tradeRequestedAt_ = ServerTime::CurrentTime();
  // A lost connection takes the mark back and asks once more, but only if the player is still a
  // member by then.
  GameServer4X::Send(Server::RequestAllianceTrade(), IfCutOff({this, [this] {
                                                                 hasRequestedTradeData_ = false;
                                                                 if (me)
                                                                   EnsureAllianceTradeRequested();
                                                               }}));
}

bool AllianceState::CanInvitePlayerToAlliance(const Ref<Player>& player,
                                              const Ref<Player>& inviter) {
  if (!player || !inviter || player->PlayerId == inviter->PlayerId) return false;
  if (!player->AllianceId.empty()) return false;
  const Ref<AllianceData> alliance = inviter->Alliance();
  // Only a Viewer can be invited, which keeps out a player whose level there is already Request.
  // The permission is read from the local member, not from inviter.
  return alliance &&
         AllianceData::GetAllianceMemberLevel(alliance, player->PlayerId) ==
             AllianceMemberLevels::Viewer &&
         (!me || me->MemberPermissions[AlliancePermissions::ManageRecruitment]);
}

bool AllianceState::ValidatelocalPlayerMeetsJoinRequirements(const AllianceData& alliance) {
  for (const Server::Prerequisite& one : alliance.JoinPrerequisites) {
    const Ref<AllianceJoinPrerequisiteDefinition> kind =
        GameDefinitions::AllianceJoinPrerequisites[AllianceJoinPrerequisites(one.prerequisiteType)];
    // Kinds without a definition or an entity, and levels below 1, demand nothing and are passed
    // over. An alliance with no prerequisites is therefore open to everyone.
    if (!kind || kind->entityType == Entities() || one.level < 1) continue;
    // The alliance's own kind of prerequisite is turned into a plain EntityLevel one: a kind that
    // names some entity, with level 5, asks for that entity at level 5.
    if (!PrerequisiteProgress::IsMet(
            Server::Prerequisite{.prerequisiteType = PrerequisiteTypes::EntityLevel,
                                 .entityType = kind->entityType,
                                 .level = one.level})) {
      return false;
    }
  }
  return true;
}

bool AllianceState::PlayerIsBlockedFromTransferToRole(const Ref<Player>& player,
                                                      AllianceMemberLevels role) {
  const Ref<AllianceMemberLevelDefinition> definition = GameDefinitions::AllianceMemberLevels[role];
  if (!player) return true;
  // Shields matter only for roles with RequiredToSubjugate; other roles pass freely.
  if (!definition || !definition->Flags[FlagTypes::RequiredToSubjugate]) return false;
  const bool isOwnRole = me && me->MemberLevel == role;
  // The giver's shield blocks even a role with IgnoresShield, since that flag is looked at only
  // for the receiving player below.
  if (isOwnRole && PlayerState::me && HasShield(*PlayerState::me)) return true;
  return !definition->Flags[FlagTypes::IgnoresShield] && HasShield(*player);
}

void AllianceState::ShowAllianceProfilePage(const Ref<AllianceData>& alliance) {
  if (!alliance) return;
  if (PlayerState::me && PlayerState::me->AllianceId == alliance->AllianceId) {
    DialogSystem::CloseAllPages();
    OpenAlliance::OpenAllianceMenu();
  } else {
    DialogSystem::ShowPage(
        {GuiPageIdentifier::s_dialog_alliance_summary, AlliancePageParameters{alliance}});
  }
}

void AllianceState::ShowAllianceProfilePage(const std::string& allianceId) {
  // An unknown id usually yields a fresh record that is still being asked for, so the page opens
  // at once and fills in later. An empty id yields none, and no page opens.
  ShowAllianceProfilePage(GetAlliance(allianceId, true));
}

void AllianceState::ShowPowerBreakdown(const std::string& allianceId) {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_power_breakdown,
                          PowerBreakdownDialogParameters{.AllianceId = allianceId}});
}
