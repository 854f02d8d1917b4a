#include "map/overview/MapOverviewDetailEntry.h"

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Format.h"
#include "enums/Entities.h"
#include "enums/Strings.h"
#include "model/bases/Base.h"
#include "model/bases/Monument.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"
#include "texts/StringTable.h"

using Entry = MapOverviewDetailEntry;

Ref<const Entry> Entry::Of(const Ref<::Base>& base) {
  return New<const Entry>(Entry{.Type = base->IsArk() ? EntryType::Ark : EntryType::Base,
                                .Name = base->GetName(false),
                                .Location = base->LiveLocation(),
                                .BaseData = base});
}

Ref<const Entry> Entry::Of(const ::Monument& monument) {
  const auto base = New<::Base>(GameDefinitions::Entities[Entities::Monument]);
  if (monument.Location) base->Location = *monument.Location;
  return New<const Entry>(Entry{.Type = EntryType::Monument,
                                .Name = StringTable::GetString(Strings::MENU_MONUMENT),
                                .Location = base->Location,
                                .BaseData = base});
}

Ref<const Entry> Entry::OfObjective(const Ref<::Tile>& tile) {
  return New<const Entry>(Entry{.Type = EntryType::Objective,
                                .Name = ::Base(*tile).GetName(false),
                                .Location = tile->Location,
                                .TileData = tile});
}

Ref<const Entry> Entry::OfDestination(const ::Base& ark) {
  const std::string name = StringTable::GetString(Strings::ARK_DESTINATION);
  return New<const Entry>(Entry{.Type = EntryType::ArkDestination,
                                .Name = Format(name, ark.GetName(false)),
                                .Location = ark.EndLocation()});
}

Vector2 Entry::LiveLocation() const { return BaseData ? BaseData->LiveLocation() : Location; }

float Entry::DistanceFromCity() const {
  const Vector2 way = LiveLocation() - PlayerState::me->CityLocation;
  return way.x * way.x + way.y * way.y;
}
