#pragma once

#include "engine/objects/Component.h"
#include "model/map/MapFacts.h"
#include "model/map/Tile.h"

namespace Server {
struct MapDataForQuestResponse;
}

/// Finds tiles of a kind near the player's city, for MapFacts: what a quest asks for, first among
/// those that are shown, then with the server's help.
class NearestTile : public Component {
 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Tile> Find(const MapFacts::TileTest& fits, int distance);
  Ref<Tile> FindForQuest(const MapFacts::TileTest& fits, Quests quest,
                         const Callback<void(bool found)>& found);
  void AskServer(Quests quest, const Callback<void(bool found)>& found);
  void OnQuestPlaces(const Server::MapDataForQuestResponse& response);
};
