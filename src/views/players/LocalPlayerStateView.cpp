/*
 * Mirrors the local player's state into bindables for the widgets. Most come from Refresh, which
 * reads everything anew on each update of the player, his resources, his alliance or the monument.
 * The gold split takes another path: RequestPurchasedGoldSplit sets a flag and sends, and the
 * amounts arrive as a separate event in PurchaseGoldSplitResult, which accepts them only while the
 * flag is set.
 */
#include "views/players/LocalPlayerStateView.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/MonumentState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "net/ServerTime.h"
#include "protocol/Store.h"

MEMBERS(LocalPlayerStateView, Player, PlayerId, Alliance, HasMonument, IsSubjugated, ReignRemaining,
        SubjugationSelfProtectionEndTime, SubjugationAlliesProtectionEndTime,
        SacrificeCaptureStartTime, TeleportCooldownTimeValid, IsOnAllianceJoinCooldown,
        TeleportCooldown, AllianceCooldownEndTime, PurchasedGold, FreeGold, RequestingGoldSplit,
        Refresh, ShowPowerBreakdown, RequestPurchasedGoldSplit)

void LocalPlayerStateView::OnEnable() {
  Listen(PlayerState::_onUpdateMe, &LocalPlayerStateView::Refresh);
  Listen(PlayerState::_onUpdatePlayerResources, &LocalPlayerStateView::Refresh);
  Listen(AllianceState::OnPlayerAllianceUpdated, &LocalPlayerStateView::Refresh);
  Listen(AllianceState::OnPlayerLeftAlliance, &LocalPlayerStateView::Refresh);
  Listen(MonumentState::_onMonumentUpdate, &LocalPlayerStateView::Refresh);
  Listen(GameServer4X::_onPurchasedGoldUpdate, &LocalPlayerStateView::PurchaseGoldSplitResult);
  // The events tell only of later changes, so the present state is read once here.
  Refresh();
}

void LocalPlayerStateView::OnDisable() {
  // Clearing the flag also makes a late answer be ignored and stops the repeat after a lost
  // connection.
  RequestingGoldSplit = false;
  PurchasedGold = 0;
  FreeGold = 0;
}

void LocalPlayerStateView::Refresh() {
  // Until the player is loaded, the bindables keep their last values.
  if (!PlayerState::me) return;
  const ::Player& me = *PlayerState::me;
  Player = PlayerState::me;
  PlayerId = me.PlayerId;
  Alliance = me.Alliance();
  const Ref<const Monument>& monument = MonumentState::Instance->Monument;
  // Uses the Alliance set just above. A monument counts only while the player has an alliance and
  // it really exists.
  HasMonument = *Alliance && monument && monument->Exists;
  IsSubjugated = me.IsSubjugated();
  const Ref<ResourceDefinition> reign = GameDefinitions::Resources[Resources::Reign];
  // With a maximum of 100 and 30 in hand, 70 remain.
  ReignRemaining = (reign ? reign->MaxAmount() : 0) - me.GetResourceCurrentAmount(Resources::Reign);
  SubjugationSelfProtectionEndTime = me.SubjugationSelfProtectionEndTime;
  SubjugationAlliesProtectionEndTime = me.SubjugationAlliesProtectionEndTime;
  SacrificeCaptureStartTime = me.SacrificeCaptureStartTime;
  // The wait matters only to a player without an alliance; a member is never shown it.
  IsOnAllianceJoinCooldown = me.AllianceId.empty() && me.IsOnAllianceJoinCooldown();
  AllianceCooldownEndTime = me.AllianceCooldownEndTime();
  const DateTime now = ServerTime::CurrentTime();
  // Without teleporting info the end is set to now, and as the comparison below is strict, no
  // cooldown is shown. An end 60 seconds ahead makes it valid. The flag is worked out only here,
  // so it doesn't turn false by itself when the time runs out.
  TeleportCooldown =
      me.TeleportingInfo ? TimeUtils::FromUnixTime(me.TeleportingInfo->cooldownEndTime) : now;
  TeleportCooldownTimeValid = now < *TeleportCooldown;
}

void LocalPlayerStateView::ShowPowerBreakdown() {
  PlayerState::Instance->ShowPowerBreakdown(PlayerId);
}

void LocalPlayerStateView::RequestPurchasedGoldSplit() {
  RequestingGoldSplit = true;
  GameServer4X::Send(Server::PurchasedGoldRequest(), IfCutOff({this,
                                                               [this] {
                                                                 // Asks again only if the split is still awaited.
                                                                 if (RequestingGoldSplit)
                                                                   RequestPurchasedGoldSplit();
                                                               }},
                                                              {this, [this](int, int status) {
                                                                 // Only a refusal ends the wait here. On success the
                                                                 // flag has to stay set, or PurchaseGoldSplitResult
                                                                 // would drop the amounts.
                                                                 if (IsRefused(status))
                                                                   RequestingGoldSplit = false;
                                                               }}));
}

void LocalPlayerStateView::PurchaseGoldSplitResult(const Server::PurchasedGoldUpdate& split) {
  // Updates that this view didn't ask for are ignored.
  if (!RequestingGoldSplit) return;
  PurchasedGold = split.goldPurchased;
  FreeGold = split.goldFree;
  RequestingGoldSplit = false;
}
