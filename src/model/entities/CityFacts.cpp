/*
 * Gives the static callbacks and the event of the city's screen their one definition, so that
 * whoever fills them and whoever calls them share it.
 */
#include "model/entities/CityFacts.h"

Global<Callback<bool(CityTiles, Entities)>> CityFacts::SelectTile;
Global<Callback<std::vector<CityTiles>(EntityPlacementTypes)>> CityFacts::FreeTiles;
Global<Callback<std::vector<CityTiles>(EntityPlacementTypes)>> CityFacts::OccupiedTiles;
Global<Callback<std::vector<CityTiles>(Entities)>> CityFacts::TilesOf;
Global<Callback<bool(CityTiles)>> CityFacts::IsLocked;
Global<Callback<bool(CityTiles)>> CityFacts::IsInView;
Global<Event<>> CityFacts::OnFirstCityVisit;
