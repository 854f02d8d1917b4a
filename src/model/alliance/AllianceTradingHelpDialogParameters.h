#pragma once

#include <cstdint>

#include "engine/values/Ref.h"

class AllianceData;
enum class AllianceMemberLevels : std::int32_t;
enum class Resources : std::int32_t;

/// For s_dialog_alliance_trading_help: what the member with a role does for all others.
struct AllianceTradingHelpDialogParameters {
  Ref<AllianceData> Alliance;
  AllianceMemberLevels Role{};
  Resources ResourceType{};  ///< whose harvest it is about; 0 for all that the role gives
  bool operator==(const AllianceTradingHelpDialogParameters&) const = default;
};
