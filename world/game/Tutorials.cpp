#include "world/game/Tutorials.h"

#include <algorithm>

#include "enums/Entities.h"
#include "enums/FTUEPhaseTypes.h"
#include "protocol/Definitions.h"
#include "protocol/TutorialProgress.h"
#include "world/game/Holdings.h"
#include "world/game/Players.h"

using Server::FTUEPhaseDefinition;
using Server::FTUETutorialDefinition;

Tutorials::Tutorials(LocalWorld& world)
    : all_(world.Read<Server::UpdateGameDefinitions>("definitions").ftueTutorials),
      me_(world.Shared<Players>().Me()),
      holdings_(world.Shared<Holdings>().all) {}

void Tutorials::Begin() {
  const auto first = std::ranges::find(all_, true, &FTUETutorialDefinition::enforced);
  if (first == all_.end()) return;
  me_.ftuePhaseType = first->phases.front().type;
  me_.ftueTypesCompleted.clear();
  for (Server::Entity& building : holdings_) {
    if (building.type == Entities::EventBoard) building.level = 0;  // he opens it himself
  }
}

void Tutorials::GoTo(PacketServer::Client& client, FTUEPhaseTypes phase) {
  const auto tutorial = std::ranges::find_if(all_, [=](const FTUETutorialDefinition& one) {
    return std::ranges::count(one.phases, phase, &FTUEPhaseDefinition::type) > 0;
  });
  if (tutorial == all_.end()) throw std::runtime_error("no such phase");
  me_.ftuePhaseType = phase;
  client.Push(Server::UpdatePlayerData{.players = {me_}});
  if (phase != tutorial->phases.back().type) return;
  me_.ftuePhaseType = FTUEPhaseTypes::None;
  me_.ftueTypesCompleted.push_back(tutorial->type);
  client.Push(Server::UpdatePlayerData{.players = {me_}});
}

namespace {

const LocalWorld::Answers answers([](LocalWorld& world) {
  auto& tutorials = world.Shared<Tutorials>();
  world.game.On<Server::RequestFTUETransitionTo>(
      [&tutorials](auto& client, const Server::RequestFTUETransitionTo& request) {
        tutorials.GoTo(client, request.ftuePhaseType);
      });
  // For statistics, which this world does not keep.
  world.game.On<Server::FTUEStepIncremented>([](auto&, const auto&) {});
});

}  // namespace
