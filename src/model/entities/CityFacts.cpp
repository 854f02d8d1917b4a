#include "model/entities/CityFacts.h"

Global<Callback<bool(CityTiles, Entities)>> CityFacts::SelectTile;
Global<Callback<std::vector<CityTiles>(EntityPlacementTypes)>> CityFacts::FreeTiles;
Global<Callback<std::vector<CityTiles>(Entities)>> CityFacts::TilesOf;
Global<Event<>> CityFacts::OnFirstCityVisit;
