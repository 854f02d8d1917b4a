/*
 * Searches around the player's city for the first tile that passes a test, and offers this through
 * two MapFacts callbacks while it is enabled. When a quest's search finds nothing among the shown
 * tiles, the server is asked; its answer arrives in OnQuestPlaces, which moves the view to the
 * first place named and selects the tile there.
 */
#include "map/land/NearestTile.h"

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "map/land/MapView.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Map.h"
#include "ui/pages/GlobalSpinner.h"

MEMBERS(NearestTile)

void NearestTile::OnEnable() {
  MapFacts::GetNearestToPlayer = {this, &NearestTile::Find};
  MapFacts::GetNearestForQuest = {this, &NearestTile::FindForQuest};
  Listen(GameServer4X::_onMapDataForQuestResponse, &NearestTile::OnQuestPlaces);
}

void NearestTile::OnDisable() {
  MapFacts::GetNearestToPlayer = {};
  MapFacts::GetNearestForQuest = {};
}

/// Ring by ring around the city, each clockwise from its upper left corner.
Ref<Tile> NearestTile::Find(const MapFacts::TileTest& fits, int distance) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return {};
  const Grid::Region shown = MapView::Instance->VisibleArea();
  // Zero means half the larger side of what is shown: 21 by 15 cells give 10 rings.
  if (distance == 0) distance = std::max(shown.Width() / 2, shown.Height() / 2);
  const IntVector2 city = IntVector2::FromVector2(me->CityLocation);
  constexpr IntVector2 kWays[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}};
  for (int ring = 1; ring <= distance; ++ring) {
    IntVector2 cell = city + IntVector2{-ring, ring};
    for (const IntVector2 way : kWays) {
      // Each side leaves its last corner to the next one, so no cell is tested twice. Ring 1
      // starts at -1, 1 from the city and takes 2 steps each way, 8 cells in all. The city's own
      // cell is not among them.
      for (int step = 0; step < 2 * ring; ++step, cell = cell + way) {
        const Ref<Tile> tile = MapFacts::GetTile(cell.x, cell.y);
        if (tile && fits(*tile)) return tile;
      }
    }
  }
  return {};
}

Ref<Tile> NearestTile::FindForQuest(const MapFacts::TileTest& fits, Quests quest,
                                    const Callback<void(bool)>& found) {
  const int distance =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::MaximumMapQuestBaseDistance);
  if (Ref<Tile> tile = Find(fits, distance)) {
    // Told before the tile is returned; after AskServer it is told when the status arrives.
    found(true);
    return tile;
  }
  AskServer(quest, found);
  return {};
}

/// Whoever has left the map while the line was broken isn't led back there.
void NearestTile::AskServer(Quests quest, const Callback<void(bool)>& found) {
  GameServer4X::Send(Server::MapDataForQuestRequest{.questId = quest},
                     IfCutOff({this,
                               [this, quest, found] {
                                 if (ActiveAndEnabled()) AskServer(quest, found);
                               }},
                              {kNoOwner, [found, wait = std::make_shared<AnswerSpinner>()](
                                             int messageId, int status) {
                                 // A lost connection is left to the other callback, which asks
                                 // again, so found isn't told of a failure that may yet turn out
                                 // well.
                                 if (!IsCutOff(messageId, status)) found(IsHandled(status));
                               }}));
}

void NearestTile::OnQuestPlaces(const Server::MapDataForQuestResponse& response) {
  if (response.locations.empty()) return;
  const Server::Coord& place = response.locations.front();
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = IntVector2{place.x, place.y}, .SelectTile = true});
}
