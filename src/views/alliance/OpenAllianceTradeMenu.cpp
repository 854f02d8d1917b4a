/*
 * Puts two checks before alliance trading: first that the player is in an alliance, then that he
 * has a trading post above level 0. The trading page opens only when both hold; a failed check
 * leads to the alliance menu or to a dialog.
 */
#include "views/alliance/OpenAllianceTradeMenu.h"

#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/OpenAlliance.h"
#include "model/entities/EntityState.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(OpenAllianceTradeMenu, replaceCurrent)

void OpenAllianceTradeMenu::AttemptOpenTradingPage(bool replaceCurrent) {
  if (!AllianceState::me) return OpenAlliance::OpenAllianceMenu();
  AttemptTradingAction({kNoOwner, [=] {
                          MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_trading},
                                                 {.replaceCurrent = replaceCurrent});
                        }});
}

// Checks the post alone; membership is up to the caller.
void OpenAllianceTradeMenu::AttemptTradingAction(const Callback<void()>& action) {
  const Ref<Entity> post = EntityState::Instance->EntitiesByType[Entities::TradingPost];
  // A post at level 0 counts as missing.
  if (post && post->Level != 0) return action();
  GeneralInfoDialog::ShowDialog(
      {Strings::ALLIANCE_TRADING_TITLE, Strings::ALLIANCE_TRADE_TRADING_POST_NEEDED});
}
