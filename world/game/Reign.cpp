// The player's land binds some of his reign, and so does what stands on it.
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "world/game/Land.h"
#include "world/game/Players.h"
#include "world/game/Stock.h"

namespace {

// Keeps the amount of Reign in stock equal to what the player's tiles and the bases on them bind.
// It is counted afresh when the land calls its changed callback.
class Reign {
 public:
  explicit Reign(LocalWorld& world)
      : game_(world.game),
        land_(world.Shared<Land>()),
        stock_(world.Shared<Stock>()),
        me_(world.Shared<Players>().Me()) {
    for (const auto& kind : world.Read<Server::UpdateGameDefinitions>("definitions").entities) {
      for (const Server::MapBuildingDefinition& level : kind.mapBuildings) {
        costs_[{kind.type, level.level}] = level.reignCost;
      }
    }
    // Sets the amount at the start, without telling clients of it.
    Count();
  }

  void Update() {
    if (Count()) game_.Tell(stock_.Changes());
  }

 private:
  /// Whether it is another amount now.
  bool Count() {
    std::int32_t bound = 0;
    for (const auto& [cell, tile] : land_.Tiles()) {
      if (land_.OwnerOf(tile) != me_.playerId) continue;
      bound += Land::kReignCost;
      for (const Server::BaseTileData& base : tile.bases) {
        const auto cost = costs_.find({base.baseType, base.baseLevel});
        // A kind and level without a map building adds nothing to the cost of the tile.
        if (cost != costs_.end()) bound += cost->second;
      }
    }
    // Only the difference is given, which may be negative: with 50 in stock, 70 bound give 20 and
    // 40 bound give -10.
    const std::int32_t more = bound - stock_.AmountOf(Resources::Reign);
    if (more != 0) stock_.Give({{.type = Resources::Reign, .amount = more}});
    return more != 0;
  }

  PacketServer& game_;
  Land& land_;
  Stock& stock_;
  const Server::Player& me_;
  std::map<std::pair<Entities, std::int32_t>, std::int32_t> costs_;  // by kind and level
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  const auto reign = std::make_shared<Reign>(world);
  // The callback shares ownership and so keeps the object alive.
  world.Shared<Land>().changed = [reign] { reign->Update(); };
});

}  // namespace
