#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/Alliance.h"

class AllianceData;
class AllianceMember;

/// The roles that members of an alliance hold, and how the player gives them.
namespace AllianceRoles {

std::string NameOf(AllianceMemberLevels role);
/// All that members can hold, the highest first.
std::vector<AllianceMemberLevels> All();
/// On its way to somebody.
std::optional<Server::AllianceRoleTransferDefinition> RunningTransfer(const AllianceData& alliance,
                                                                      AllianceMemberLevels role);
/// Whether the local player's own role and rights let him give it to anybody.
bool LocalPlayerMayGive(AllianceMemberLevels role);

/// Gives a member of the local player's alliance another role, once he has confirmed it; or tells
/// him why that can't be done.
void Give(const AllianceMember& member, AllianceMemberLevels role);

}  // namespace AllianceRoles
