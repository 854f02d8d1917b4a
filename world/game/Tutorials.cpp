/*
 * Moves the player through the phases of the tutorials that the game definitions list. Begin puts
 * a new player into the first enforced tutorial and prepares his holdings and first squad for it.
 * After that, GoTo sets the phase that a client's request names and sends the player's data back.
 * The current phase is kept in the shared player record, where SecondsOfMarches looks it up again.
 */
#include "world/game/Tutorials.h"

#include <algorithm>

#include "enums/Entities.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/SquadGridTypes.h"
#include "protocol/Definitions.h"
#include "protocol/TutorialProgress.h"
#include "world/game/Cards.h"
#include "world/game/Holdings.h"
#include "world/game/Players.h"
#include "world/game/SquadRoster.h"

using Server::FTUEPhaseDefinition;
using Server::FTUETutorialDefinition;

// The roster must already hold a squad, since front() of an empty one is undefined.
Tutorials::Tutorials(LocalWorld& world)
    : all_(world.Read<Server::UpdateGameDefinitions>("definitions").ftueTutorials),
      me_(world.Shared<Players>().Me()),
      holdings_(world.Shared<Holdings>().all),
      firstSquad_(world.Shared<SquadRoster>().all.front()),
      cards_(world.Shared<Cards>()) {}

void Tutorials::Begin() {
  const auto first = std::ranges::find(all_, true, &FTUETutorialDefinition::enforced);
  if (first == all_.end()) return;
  me_.ftuePhaseType = first->phases.front().type;
  me_.ftueTypesCompleted.clear();
  for (Server::Entity& building : holdings_) {
    if (building.type == Entities::EventBoard) building.level = 0;  // he opens it himself
  }
  // And he fills this place.
  const auto place = std::ranges::find(firstSquad_.cards, SquadGridTypes::BackMiddle,
                                       &Server::SquadSlot::squadGridType);
  if (place == firstSquad_.cards.end()) return;
  // Card and squad both record the placing, so both are undone. The card comes first, because
  // erase invalidates the iterator that names it.
  cards_.Change(place->inventoryId).squadId.clear();
  firstSquad_.cards.erase(place);
}

void Tutorials::GoTo(PacketServer::Client& client, FTUEPhaseTypes phase) {
  const auto tutorial = std::ranges::find_if(all_, [=](const FTUETutorialDefinition& one) {
    return std::ranges::count(one.phases, phase, &FTUEPhaseDefinition::type) > 0;
  });
  if (tutorial == all_.end()) throw std::runtime_error("no such phase");
  me_.ftuePhaseType = phase;
  client.Push(Server::UpdatePlayerData{.players = {me_}});
  // The last phase goes out twice: with phases A, B and C, GoTo(C) sends C, then None with the
  // tutorial's type among the completed ones.
  if (phase != tutorial->phases.back().type) return;
  me_.ftuePhaseType = FTUEPhaseTypes::None;
  me_.ftueTypesCompleted.push_back(tutorial->type);
  client.Push(Server::UpdatePlayerData{.players = {me_}});
}

float Tutorials::SecondsOfMarches() const {
  for (const FTUETutorialDefinition& tutorial : all_) {
    const auto phase =
        std::ranges::find(tutorial.phases, me_.ftuePhaseType, &FTUEPhaseDefinition::type);
    if (phase != tutorial.phases.end()) return phase->squadTravelDurationSeconds;
  }
  return 0;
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
