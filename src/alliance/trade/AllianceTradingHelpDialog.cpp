/*
 * Explains what the alliance's master of alchemy, harvest or trade is good for, with the player's
 * own figure and what the master adds. OnShow does it all: the role from the parameters picks the
 * texts through TextsOf and the numbers through FiguresOf, and the two are then formatted
 * together. Both must treat a role alike, because the value text gives the numbers their unit.
 * Nothing is listened to, so the figures stay as they were on opening.
 */
#include "alliance/trade/AllianceTradingHelpDialog.h"

#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceTradingHelpDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceRates.h"
#include "texts/StringTable.h"

MEMBERS(AllianceTradingHelpDialog, StrHeader, StrBody, HasMaster, MasterPlayerId, StrMasterLabel,
        StrMasterNotSet, StrYourEfficiency, FormattedMyEfficiency, StrMasterEfficiency,
        FormattedMasterBonus)

using enum Strings;

namespace {

// The constants below fill these by position, so a change of order here must be made in all three.
struct Texts {
  Strings header, body, master, noMaster, own, bonus, value;
};
constexpr Texts kAlchemy{HELP_ALLIANCE_ALCHEMY,        HELP_ALLIANCE_ALCHEMY_DESC,
                         HELP_ALLIANCE_ALCHEMY_MASTER, HELP_ALLIANCE_ALCHEMY_MASTER_NONE,
                         ALCHEMY_YOUR_EFFICIENCY,      HELP_ALLIANCE_ALCHEMY_MASTER_BONUS,
                         HELP_ALLIANCE_VALUE_PERCENT};
constexpr Texts kHarvest{HELP_ALLIANCE_HARVEST,        HELP_ALLIANCE_HARVEST_DESC,
                         HELP_ALLIANCE_HARVEST_MASTER, HELP_ALLIANCE_HARVEST_MASTER_NONE,
                         HARVEST_YOUR_EFFICIENCY,      HELP_ALLIANCE_HARVEST_MASTER_BONUS,
                         HELP_ALLIANCE_VALUE_PER_HOUR};
constexpr Texts kTrade{HELP_ALLIANCE_TRADING,           HELP_ALLIANCE_TRADING_MAIN_BODY,
                       HELP_ALLIANCE_TRADE_TRADEMASTER, HELP_ALLIANCE_TRADE_TRADEMASTER_NONE,
                       TRADE_YOUR_EFFICIENCY,           HELP_ALLIANCE_TRADE_TRADEMASTER_BONUS,
                       HELP_ALLIANCE_VALUE_PERCENT};

struct Figures {
  int own = 0;      // without the master
  float bonus = 0;  // what he adds to that
};

/// The master saves a part of what would be lost.
Figures Share(int own, int masterBonus) {
  // With 70 percent of his own and a master's bonus of 20, a fifth of the missing 30 is saved,
  // which adds 6. At 100 nothing is lost and the master adds 0.
  return {own, float(ToInt(float(100 - own) * (float(masterBonus) / 100)))};
}

Figures FiguresOf(const AllianceTradingHelpDialogParameters& shown) {
  // May be null: the bonus is then 0, while the player's own figure still shows.
  const AllianceData* alliance = shown.Alliance.get();
  switch (shown.Role) {
    case AllianceMemberLevels::AlchemyMaster:
      return Share(RoundToInt(ResourceRates::ManaConversionBaseRate() * 100),
                   alliance ? RoundToInt(alliance->AlchemyEfficiencyBonus * 100) : 0);
    case AllianceMemberLevels::HarvestMaster: {
      const Ref<ResourceDefinition> resource = GameDefinitions::Resources[shown.ResourceType];
      // The bonus is cut to a whole number before it is scaled: 12.7 becomes 12, and a scaling of
      // 1.5 makes that 18. One below 1 adds nothing.
      const int bonus =
          alliance ? FloorToInt(alliance->HarvestEfficiencyBonuses[shown.ResourceType]) : 0;
      return {resource ? ResourceRates::HourlyResourceRate(*resource) : 0,
              float(bonus) * GameDefinitions::GlobalSettingAsFloat(
                                 GlobalSettings::AllianceHarvestBonusScaling)};
    }
    case AllianceMemberLevels::Trademaster:
      // Takes the player's own efficiency and not the total that the trade menu shows, since this
      // figure is meant to be without the master.
      return Share(FloorToInt(PlayerState::me->GetOwnTradeEfficiency() * 100),
                   alliance ? FloorToInt(alliance->TradeEfficiencyBonus * 100) : 0);
    default:
      // Other roles get zeros, though TextsOf gives them the texts for trade.
      return {};
  }
}

const Texts& TextsOf(AllianceMemberLevels role) {
  if (role == AllianceMemberLevels::AlchemyMaster) return kAlchemy;
  return role == AllianceMemberLevels::HarvestMaster ? kHarvest : kTrade;
}

std::string NameOf(Resources type) {
  const Ref<ResourceDefinition> resource = GameDefinitions::Resources[type];
  // An unknown resource has an empty name, which still goes into the header.
  return resource ? StringTable::GetString(resource->Labels[LabelTypes::Name]) : "";
}

}  // namespace

void AllianceTradingHelpDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* shown = parameters.As<AllianceTradingHelpDialogParameters>();
  // Parameters of another type leave the dialog's fields as they were.
  if (!shown) return;
  // No alliance and no member in that role come to the same: HasMaster is false and the id is
  // empty.
  const Ref<AllianceMember> master =
      shown->Alliance ? shown->Alliance->GetMemberByRole(shown->Role) : nullptr;
  HasMaster = bool(master);
  MasterPlayerId = master ? master->PlayerId : "";

  const Texts& texts = TextsOf(shown->Role);
  // The header alone takes the resource's name.
  StrHeader = Format(StringTable::GetString(texts.header), NameOf(shown->ResourceType));
  StrBody = StringTable::GetString(texts.body);
  StrMasterLabel = StringTable::GetString(texts.master);
  StrMasterNotSet = StringTable::GetString(texts.noMaster);
  StrYourEfficiency = StringTable::GetString(texts.own);
  StrMasterEfficiency = StringTable::GetString(texts.bonus);

  const Figures figures = FiguresOf(*shown);
  const std::string value = StringTable::GetString(texts.value);
  FormattedMyEfficiency = Format(value, figures.own);
  // Formatted twice: the number first gets its unit, then the finished text goes into the one for
  // a gain.
  FormattedMasterBonus =
      Format(StringTable::GetString(HELP_ALLIANCE_VALUE_DELTA), Format(value, figures.bonus));
}
