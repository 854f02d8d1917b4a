#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;
namespace Server {
struct RequestAlliancePowerBreakdownResult;
struct RequestPlayerPowerBreakdownResult;
}  // namespace Server

/// What the power of a player or of an alliance is made of.
class PowerBreakdownDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<bool> IsAlliance;
  Bindable<std::string> Name;  ///< as far as it is known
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

  std::string playerId_, allianceId_;
};
