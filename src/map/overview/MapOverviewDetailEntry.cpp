/*
 * Makes the entries of the lists and the marks on the overview's picture from squads, bases,
 * monuments, bookmarks and tiles. An entry is shared and constant: what must differ, such as its
 * index, goes into a copy. It keeps the location from when it was made, but asks its base or
 * squad, if it has one, for the present place.
 */
#include "map/overview/MapOverviewDetailEntry.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/drawing/Colour8.h"
#include "engine/language/Format.h"
#include "enums/Entities.h"
#include "enums/LabelTypes.h"
#include "enums/Strings.h"
#include "model/bases/Base.h"
#include "model/bases/Monument.h"
#include "model/map/BookmarkData.h"
#include "model/map/BookmarkDataType.h"
#include "model/map/Tile.h"
#include "model/player/PlayerState.h"
#include "model/squads/Squad.h"
#include "texts/StringTable.h"

using Entry = MapOverviewDetailEntry;

Entry::Place Entry::Of(const Ref<::Squad>& squad) {
  return New<const Entry>(Entry{.Type = EntryType::Unit,
                                .Name = squad->SquadOrCommanderName(),
                                .Location = squad->LiveLocation(),
                                .SquadData = squad});
}

Entry::Place Entry::Of(const ::BookmarkData& bookmark) {
  const auto target = RefCast<BookmarkDataTypeLocation>(
      BookmarkDataType::FromJSONData(bookmark.type, bookmark.data));
  // A bookmark whose data give no location has no entry, so callers must expect null here.
  if (!target) return {};
  return New<const Entry>(Entry{
      .Type = EntryType::Bookmark, .Name = bookmark.bookmarkName, .Location = target->location});
}

Entry::Place Entry::Of(const Ref<::Base>& base) {
  return New<const Entry>(Entry{.Type = base->IsArk() ? EntryType::Ark : EntryType::Base,
                                .Name = base->GetName(false),
                                .Location = base->LiveLocation(),
                                .BaseData = base});
}

Entry::Place Entry::Of(const ::Monument& monument) {
  // The monument gets a base of its own made from the definition, so that its level and picture
  // are found like those of other bases. Without a location the base keeps the one it was made
  // with.
  const auto base = New<::Base>(GameDefinitions::Entities[Entities::Monument]);
  if (monument.Location) base->Location = *monument.Location;
  return New<const Entry>(Entry{.Type = EntryType::Monument,
                                .Name = StringTable::GetString(Strings::MENU_MONUMENT),
                                .Location = base->Location,
                                .BaseData = base});
}

Entry::Place Entry::OfObjective(const Ref<::Tile>& tile) {
  return New<const Entry>(Entry{.Type = EntryType::Objective,
                                .Name = ::Base(*tile).GetName(false),
                                .Location = tile->Location,
                                .TileData = New<::Tile>(*tile)});
}

Entry::Place Entry::OfLand(const Ref<::Tile>& tile) {
  const Ref<TerrainDefinition>& terrain = GameDefinitions::Terrains[tile->Terrain];
  return New<const Entry>(
      Entry{.Type = EntryType::Tile,
            .Name = terrain ? definitions::GetString(terrain->Labels, LabelTypes::Name) : "",
            .Location = tile->Location,
            .TileData = New<::Tile>(*tile)});
}

Entry::Place Entry::OfCity() {
  // This reads the player without asking, so he must be known by then.
  return New<const Entry>(
      Entry{.Type = EntryType::City, .Location = PlayerState::me->CityLocation});
}

Entry::Place Entry::OfDestination(const ::Base& ark) {
  const std::string name = StringTable::GetString(Strings::ARK_DESTINATION);
  // The ark is not kept as base data: LiveLocation would then give the place of the ark and not
  // its destination.
  return New<const Entry>(Entry{.Type = EntryType::ArkDestination,
                                .Name = Format(name, ark.GetName(false)),
                                .Location = ark.EndLocation()});
}

bool Entry::IsSameThing(const Entry& other) const {
  // Entries without a squad pass this test too, as both are null.
  if (Type != other.Type || SquadData != other.SquadData) return false;
  // Two bases are compared as such and not by their place, since an ark may have moved between the
  // making of the two entries.
  if (BaseData && other.BaseData) return BaseData->IsSameThing(*other.BaseData);
  return SquadData || Location == other.Location;  // squads may be on their way
}

Entry::Place Entry::WithIndex(int index) const {
  Entry same = *this;
  same.Index = index;
  return New<const Entry>(std::move(same));
}

Vector2 Entry::LiveLocation() const {
  return BaseData ? BaseData->LiveLocation() : SquadData ? SquadData->LiveLocation() : Location;
}

float Entry::DistanceFromCity() const {
  // Without the root it still orders places rightly: 3 and 4 cells away give 25, which is less
  // than 6 and 0 with 36.
  const Vector2 way = LiveLocation() - PlayerState::me->CityLocation;
  return way.x * way.x + way.y * way.y;
}

int Entry::Level() const {
  if (BaseData) return BaseData->UpgradeLevel;
  if (!TileData) return 0;
  // An objective counts by its building and land by itself.
  return Type == EntryType::Objective ? TileData->BuildingLevel : TileData->LandLevel();
}

Colour Entry::Tint() const {
  constexpr auto kStanding = Colour(Colour8(0x1c, 0x6f, 0x73));
  constexpr auto kMoving = Colour(Colour8(0xad, 0x3b, 0x2d));
  constexpr auto kElsewhere = Colour(Colour8(0x6d, 0x3f, 0x86));
  // An ark and its destination share one colour, so the two marks can be seen to belong together.
  if (IsMoveable() || Type == EntryType::ArkDestination) return kMoving;
  // What is left besides objectives and bookmarks, the monument among them, gets the standing
  // colour.
  const bool isPlayers = Type != EntryType::Objective && Type != EntryType::Bookmark;
  return isPlayers ? kStanding : kElsewhere;
}
