/*
 * Decides which alliance roles can be given, words the question about it, and sends the change.
 * Give gathers everything into a Change, lets ReasonAgainst refuse it, and otherwise asks with the
 * text from QuestionAbout. Only after consent does Send build the request with RequestFor and
 * compare the roles before and after the answer. Some roles pass over with a delay, so a running
 * transfer to somebody else changes both the question and the request. The other functions answer
 * lookups about names, order and rights from the game definitions and the local player's
 * membership.
 */
#include "alliance/members/AllianceRoles.h"

#include <algorithm>

#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/FlagTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/RefusalMessage.h"
#include "views/alliance/MyAlliance.h"
#include "views/players/NameOfPlayer.h"

namespace {

using enum AllianceMemberLevels;
using Role = Ref<AllianceMemberLevelDefinition>;
using Transfer = Server::AllianceRoleTransferDefinition;

// Can be null for a role without a definition. Give checks both the old and the new role first, so
// the helpers that work on a Change dereference the result without a check.
Role DefinitionOf(AllianceMemberLevels role) { return GameDefinitions::AllianceMemberLevels[role]; }

bool DecidesWars(const Role& role) { return role->Flags[FlagTypes::RequiredToSubjugate]; }

/// What the player wants, as it was when he asked for it.
struct Change {
  // Copies rather than references, because the Change lives on in the confirmation dialog after
  // Give has returned.
  std::string playerId, playerName;
  AllianceMemberLevels from{}, to{};
  std::string transferringTo;        // the role that is on its way to him
  std::optional<Transfer> existing;  // of the new role, to anybody
};

// The first reason that applies wins, and nullopt means that the change may be asked about.
std::optional<Strings> ReasonAgainst(const Change& change, const AllianceData& alliance) {
  // A leader can't step down by taking another role. Leader to Leader passes, since that is how he
  // keeps a role that is on its way to somebody else.
  if (change.from == Leader && change.to != Leader) return Strings::ALLIANCE_LEADER_LEAVE_ERROR;
  if (change.existing && change.existing->playerId == change.playerId) {
    return Strings::ALLIANCE_LEADERSHIP_TRANSFER_ALREADY_TRANSFERRING;
  }
  // Either side counts: while the alliance has a subjugator, such a role can be neither given nor
  // given up.
  const bool isOfWar =
      DecidesWars(DefinitionOf(change.from)) || DecidesWars(DefinitionOf(change.to));
  if (alliance.Subjugator && isOfWar) return Strings::ALLIANCE_RANKED_ROLE_TRANSFER_BLOCKED_BY_SUB;
  const Ref<Player> player = PlayerState::GetPlayer(change.playerId, false);
  if (AllianceState::PlayerIsBlockedFromTransferToRole(player, change.to)) {
    return Strings::ALLIANCE_RANKED_ROLE_TRANSFER_BLOCKED_BY_SHIELD;
  }
  return std::nullopt;
}

OptionallyLocalisedString QuestionAboutTransfer(const Change& change) {
  using enum Strings;
  const std::string other = NameOfPlayer(change.existing->playerId.value_or(""));
  // The same role before and after means that the holder wants to keep it, so the question is
  // about cancelling. Otherwise a new receiver takes the place of the one who was waiting.
  const Strings question = change.from == change.to
                               ? ALLIANCE_LEADERSHIP_CHANGE_ROLE_TRANSFERRING_CANCEL
                               : ALLIANCE_LEADERSHIP_CHANGE_ROLE_TRANSFERRING_OVERRIDE;
  return {
      question,
      {other.empty() ? StringTable::GetString(ALLIANCE_MEMBER_OTHER) : other, change.playerName}};
}

OptionallyLocalisedString QuestionAbout(const Change& change) {
  using enum Strings;
  // The order of the cases matters: a running transfer of the wanted role comes first, then a
  // different role that is already on its way to this member, and only then the plain questions.
  if (change.existing) return QuestionAboutTransfer(change);
  const std::string role = AllianceRoles::NameOf(change.to);
  if (change.to != Leader && !change.transferringTo.empty()) {
    return {ALLIANCE_LEADERSHIP_CHANGE_ROLE_TRANSFERRING,
            {change.playerName, role, change.transferringTo}};
  }
  // Roles without the war flag are asked about without a duration; for the others the text names
  // the transfer time from the global settings.
  if (!DecidesWars(DefinitionOf(change.to))) {
    if (change.to == Leader) return {ALLIANCE_LEADERSHIP_TRANSFER_CONFIRM, {change.playerName}};
    return {ALLIANCE_LEADERSHIP_CHANGE_ROLE, {change.playerName, role}};
  }
  const std::string duration = TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AllianceRankedRoleTransferTimeSeconds)));
  if (change.to == Leader) {
    return {ALLIANCE_LEADERSHIP_TRANSFER_CONFIRM_TIMED, {change.playerName, duration}};
  }
  return {ALLIANCE_LEADERSHIP_CHANGE_ROLE_TIMED, {change.playerName, role, duration}};
}

// Three cases: no competing transfer gives the plain request; a new receiver also cancels the
// running transfer; a holder who keeps his role turns the request round to the other player.
Server::ChangeAllianceMemberLevel RequestFor(const Change& change) {
  Server::ChangeAllianceMemberLevel request{.changePlayerId = change.playerId,
                                            .memberLevel = change.to};
  if (!change.existing || change.existing->playerId == change.playerId) return request;
  if (change.from != change.to) {
    request.cancelExistingTransfers = true;
    return request;
  }
  // He keeps the role: the other one is given again what he has now, which ends the transfer.
  const std::string other = change.existing->playerId.value_or("");
  const Ref<AllianceData> alliance = MyAlliance();
  const Ref<AllianceMember> member = alliance ? alliance->GetMember(other) : nullptr;
  // If A holds the role and it is on its way to B, the request names B with the role B has now. If
  // B is no longer a member, the plain request for A remains.
  if (member) request = {.changePlayerId = other, .memberLevel = member->MemberLevel};
  return request;
}

void Send(const Change& change) {
  // Looks the data up afresh on each call, so the same function gives the state before sending and
  // after the answer.
  const auto roles = [id = change.playerId] {
    const Ref<AllianceData> alliance = MyAlliance();
    const Ref<AllianceMember> member = alliance ? alliance->GetMember(id) : nullptr;
    return std::pair(member ? member->MemberLevel : AllianceMemberLevels(),
                     alliance ? alliance->Transfers : std::vector<Transfer>());
  };
  // The snapshot is taken here, before the request goes out. Transfers are compared too, because a
  // delayed change starts a transfer while the member's own role stays the same.
  const auto isDone = [roles, before = roles(), wait = std::make_shared<AnswerSpinner>()] {
    return roles() != before;
  };
  GameServer4X::Send(RequestFor(change), RefusalMessage::Unless({kNoOwner, isDone}));
}

}  // namespace

std::optional<Transfer> AllianceRoles::RunningTransfer(const AllianceData& alliance,
                                                       AllianceMemberLevels role) {
  const std::vector<Transfer> all = alliance.GetRoleTransfers(role);
  const auto running = std::ranges::find_if(
      all, [](const Transfer& one) { return one.endTime > ServerTime::CurrentTimeMS(); });
  // Returned as a copy, since the list it was found in ends with this function. A transfer whose
  // end time has been reached no longer counts as running.
  return running == all.end() ? std::nullopt : std::optional(*running);
}

std::string AllianceRoles::NameOf(AllianceMemberLevels role) {
  const Role definition = DefinitionOf(role);
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
}

std::vector<AllianceMemberLevels> AllianceRoles::All() {
  std::vector<Role> definitions;
  for (const auto& [role, definition] : GameDefinitions::AllianceMemberLevels) {
    // Request and Viewer are skipped as not being roles that a member holds, and so are
    // definitions without a name, which couldn't be shown in a list.
    const bool isHeld = role != Request && role != Viewer;
    if (isHeld && definition->Labels.ContainsKey(LabelTypes::Name)) {
      definitions.push_back(definition);
    }
  }
  std::ranges::stable_sort(definitions, {}, [](const Role& one) { return one->sortOrder; });
  std::vector<AllianceMemberLevels> roles;
  for (const Role& one : definitions) roles.push_back(one->type);
  return roles;
}

// Needs a defined and unlocked role, one of the two assigning permissions, and a role below the
// player's own.
bool AllianceRoles::LocalPlayerMayGive(AllianceMemberLevels role) {
  const Ref<AllianceMember>& me = AllianceState::me;
  const Role wanted = DefinitionOf(role), own = me ? DefinitionOf(me->MemberLevel) : nullptr;
  if (!wanted || !own || !wanted->unlocked) return false;
  const bool mayGiveRoles = me->MemberPermissions[AlliancePermissions::AssignGeneralRoles] ||
                            me->MemberPermissions[AlliancePermissions::AssignMasterRoles];
  if (!mayGiveRoles) return false;
  // A larger sortOrder is a lower role: with an own value of 2 he may give 3, but not 2 or 1.
  // Leadership is the exception, as a leader may pass on his own role.
  return (role == Leader && me->MemberLevel == Leader) || wanted->sortOrder > own->sortOrder;
}

void AllianceRoles::Give(const AllianceMember& member, AllianceMemberLevels role) {
  const Ref<AllianceData> alliance = member.Alliance();
  if (!alliance || !DefinitionOf(member.MemberLevel) || !DefinitionOf(role)) return;
  // Points to the alliance's own data and is used only within this call; the Change keeps just the
  // name of the role.
  const Transfer* own = alliance->GetRoleTransfer(member.PlayerId);
  const Change change{.playerId = member.PlayerId,
                      .playerName = NameOfPlayer(member.PlayerId),
                      .from = member.MemberLevel,
                      .to = role,
                      .transferringTo = own ? NameOf(own->targetRole) : "",
                      .existing = RunningTransfer(*alliance, role)};
  if (const auto reason = ReasonAgainst(change, *alliance)) {
    return GeneralInfoDialog::ShowAtOnce(
        {Strings::ALLIANCE_LEADERSHIP_HEADER, {*reason, {change.transferringTo}}});
  }
  // With a transfer pending, choosing the present role is still a real change and has to be asked
  // about.
  if (!own && change.from == change.to && !change.existing) return;  // he has it
  ConfirmationDialog::ShowConfirm({.headingText = Strings::ALLIANCE_LEADERSHIP_HEADER,
                                   .infoText = QuestionAbout(change),
                                   .okAction = {kNoOwner, [change] { Send(change); }},
                                   .okText = Strings::BUTTON_CHANGE,
                                   .cancelText = Strings::BUTTON_LATER});
}
