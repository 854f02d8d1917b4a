/*
 * Shows what the power of one player or one alliance is made of, asking the server when the page
 * is shown or reset. OnShow keeps the wanted id, hides old figures and lets the content widget
 * send the matching request. Answers come back through events, not through the request, so each
 * handler first drops those that don't carry the kept id. A handler fills in the figures before it
 * sets its flag and uncovers the content.
 */
#include "diagnostics/VNOutput.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Rankings.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/widgets/ServerContent.h"

namespace {

/// What the power of a player or of an alliance is made of.
class PowerBreakdownDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<bool> IsOfPlayer, IsOfAlliance;  ///< once the server has told
  Bindable<std::string> Name;               ///< as far as it is known
  Bindable<std::int64_t> PowerCity, PowerHero, PowerMap, PowerMonsters, PowerResearch;
  Bindable<std::int64_t> PowerPlayerTotal;                          ///< of these
  Bindable<std::int64_t> PowerTotal, PowerDominion, PowerCombined;  ///< of an alliance

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void OnPlayerResult(const Server::RequestPlayerPowerBreakdownResult& result);
  void OnAllianceResult(const Server::RequestAlliancePowerBreakdownResult& result);

  // A request goes out only if exactly one of them is filled. The handlers take an empty id as the
  // sign that the page shows the other kind.
  std::string playerId_, allianceId_;
};

}  // namespace

MEMBERS(PowerBreakdownDialog, content, IsOfPlayer, IsOfAlliance, Name, PowerCity, PowerHero,
        PowerMap, PowerMonsters, PowerResearch, PowerPlayerTotal, PowerTotal, PowerDominion,
        PowerCombined)

void PowerBreakdownDialog::OnEnable() {
  using Server4X = GameServer4X;
  Listen(Server4X::_onRequestPlayerPowerBreakdownResult, &PowerBreakdownDialog::OnPlayerResult);
  Listen(Server4X::_onRequestAlliancePowerBreakdownResult, &PowerBreakdownDialog::OnAllianceResult);
}

void PowerBreakdownDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* wanted = parameters.As<PowerBreakdownDialogParameters>();
  playerId_ = wanted ? wanted->PlayerId : "";
  allianceId_ = wanted ? wanted->AllianceId : "";
  Name = "";
  // Equal means both are empty or both are filled. Player p1 without an alliance gives false and
  // true, and the page goes on; missing parameters give true twice and end here.
  if (playerId_.empty() == allianceId_.empty()) {
    return VNOutput::LogError("The power breakdown needs the id of a player or of an alliance.");
  }
  // Hides the figures of the last one shown until the new answer is in.
  IsOfPlayer = IsOfAlliance = false;
  content->Empty = true;
  // The ids are read when the request is sent, not copied now, so a repeated request would ask for
  // whoever is wanted then.
  content->Ask({this, [this](const AckHandler& answered) {
                  if (!allianceId_.empty()) {
                    GameServer4X::Send(
                        Server::RequestAlliancePowerBreakdown{.allianceId = allianceId_}, answered);
                  } else {
                    GameServer4X::Send(Server::RequestPlayerPowerBreakdown{.playerId = playerId_},
                                       answered);
                  }
                }});
}

void PowerBreakdownDialog::OnPlayerResult(const Server::RequestPlayerPowerBreakdownResult& result) {
  // Drops late answers for somebody shown earlier.
  if (playerId_.empty() || result.playerId != playerId_) return;
  const auto power = result.power ? *result.power : Server::PlayerPowerBreakdown();
  PowerCity = power.city;
  PowerHero = power.hero;
  PowerMap = power.map;
  PowerMonsters = power.monsters;
  PowerResearch = power.research;
  // The total is added up here from the five parts: 500, 200, 100, 50 and 150 give 1000.
  PowerPlayerTotal = power.city + power.hero + power.map + power.monsters + power.research;
  const Ref<Player> player = PlayerState::GetPlayer(playerId_, false);
  // If the player isn't known here, the name stays empty and the figures are shown all the same.
  if (player) Name = player->Name();
  IsOfPlayer = true;
  content->Empty = false;
}

void PowerBreakdownDialog::OnAllianceResult(
    const Server::RequestAlliancePowerBreakdownResult& result) {
  if (allianceId_.empty() || result.allianceId != allianceId_) return;
  // An answer without power shows a default one instead of leaving the page waiting. The combined
  // figure is taken as it was sent, not added up.
  const auto power = result.power ? *result.power : Server::AlliancePower();
  PowerTotal = power.total;
  PowerDominion = power.dominion;
  PowerCombined = power.combined;
  const Ref<AllianceData> alliance = AllianceState::GetAlliance(allianceId_, false);
  if (alliance) Name = alliance->AllianceName;
  IsOfAlliance = true;
  content->Empty = false;
}
