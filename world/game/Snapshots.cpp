// Cards and squads as they were when the player shared them.
#include "protocol/Snapshots.h"
#include <algorithm>

#include "enums/CardTypes.h"
#include "enums/Stats.h"
#include "world/game/Cards.h"
#include "world/game/SquadRoster.h"

namespace {

using Client = PacketServer::Client;

// The hash handed out is just a key into the maps here. Copies are made by value, so later changes
// to a card or squad do not reach them, and they last as long as this object.
class Snapshots {
 public:
  explicit Snapshots(LocalWorld& world)
      : cards_(world.Shared<Cards>()), squads_(world.Shared<SquadRoster>()) {}

  void TakeCard(Client& client, const Server::SnapshotCard& request) {
    // The count serves as the next number, card0 and then card1, and stays unique because nothing
    // is removed from the map.
    const std::string hash = "card" + std::to_string(cardCopies_.size());
    const bool isCommander = cards_.At(request.cardId).isCommander;
    cardCopies_[hash] = {.battleCard = Copy({.inventoryId = request.cardId}),
                         .cardType = isCommander ? CardTypes::Commander : CardTypes::Monster};
    client.Push(Server::SnapshotCardResult{.cardSnapshotHash = hash});
  }
  void ShowCard(Client& client, const Server::RequestCardSnapshot& request) {
    // value() and at() throw for a missing or unknown hash, so no empty copy is sent.
    client.Push(cardCopies_.at(request.snapshotHash.value()));
  }

  void TakeSquad(Client& client, const Server::SnapshotSquad& request) {
    const std::string hash = "squad" + std::to_string(squadCopies_.size());
    const Server::Squad& squad = squads_.At(request.squadId);
    Server::BattleSquad copy{.playerId = squad.playerId};
    for (const Server::SquadSlot& slot : squad.cards) copy.cards.push_back(Copy(slot));
    squadCopies_[hash] = std::move(copy);
    client.Push(Server::SnapshotSquadResult{.squadSnapshotHash = hash});
  }
  void ShowSquad(Client& client, const Server::RequestSquadSnapshot& request) {
    client.Push(Server::RequestSquadSnapshotResult{
        .battleSquad = squadCopies_.at(request.snapshotHash.value())});
  }

 private:
  /// With all that makes it what it is. Its siege is worked out from its level.
  Server::BattleSquadSlot Copy(const Server::SquadSlot& slot) const {
    const Server::Card& card = cards_.At(slot.inventoryId);
    Server::BattleSquadSlot copy = cards_.InBattle(slot);
    // A commander goes as InBattle gives him; the skills and stats below are added for monsters
    // only.
    if (card.isCommander) return copy;
    copy.skills = cards_.SkillsOf(card);
    for (const Stats stat : {Stats::Attack, Stats::Defence, Stats::Intelligence, Stats::Speed}) {
      // A stat that InBattle has already given keeps its value; a second entry would leave two for
      // one type.
      if (std::ranges::count(copy.stats, stat, &Server::Stat::type) > 0) continue;
      copy.stats.push_back(
          {stat, cards_.StatOf(cards_.DefinitionOf(card), stat, float(card.statLevel))});
    }
    return copy;
  }

  const Cards& cards_;
  // Not const, as At gives out squads that can be changed; nothing is changed here.
  SquadRoster& squads_;
  std::map<std::string, Server::RequestCardSnapshotResult> cardCopies_;
  std::map<std::string, Server::BattleSquad> squadCopies_;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  // One object for all four handlers, so that a request to show finds what was taken before.
  const auto snapshots = std::make_shared<Snapshots>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, snapshots); };
  world.game.On<Server::SnapshotCard>(answer(&Snapshots::TakeCard));
  world.game.On<Server::RequestCardSnapshot>(answer(&Snapshots::ShowCard));
  world.game.On<Server::SnapshotSquad>(answer(&Snapshots::TakeSquad));
  world.game.On<Server::RequestSquadSnapshot>(answer(&Snapshots::ShowSquad));
});

}  // namespace
