/*
 * Turns bookmarks into short JSON texts and back, and takes the player to what they name.
 * FromJSONData wraps a received text in BookmarkFields, Read picks the class for the type, and
 * that class's constructor copies the entries it needs; a text that it refuses ends in
 * std::invalid_argument, which becomes a log line and an empty Ref. The other constructors write
 * jsonData from their own values instead. Either way ViewBookmark later acts on the copied values.
 * Snapshots hold a hash, with which BookmarkState asks the server for the content.
 */
#include "model/map/BookmarkDataType.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/EnumUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/language/Trim.h"
#include "enums/BookmarkTypes.h"
#include "enums/CardTypes.h"
#include "enums/CityTiles.h"
#include "enums/Entities.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/SquadMovementState.h"
#include "model/cards/BattleSkill.h"
#include "model/cards/SkillInfoParameters.h"
#include "model/entities/CityFacts.h"
#include "model/map/BookmarkState.h"
#include "model/map/ChatFacts.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Chat.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiList.h"
#include "ui/pages/MenuSystem.h"

using Json = nlohmann::json;

/// The entries of a text that somebody sent. What they can't be read as is an error.
class BookmarkFields {
 public:
  // A text that doesn't parse gives a discarded value instead of an exception, so IsObject is
  // false and Find has nothing to offer. The readers then see a text without entries, unless
  // Needed turns it down.
  explicit BookmarkFields(const std::string& text)
      : text(text), json_(Json::parse(text, nullptr, /*allow_exceptions=*/false)) {}

  bool IsObject() const { return json_.is_object(); }
  // For constructors that can do nothing without an object. It hands itself on, so it fits into
  // the call of the base constructor and throws before any part of the new bookmark is set up.
  const BookmarkFields& Needed() const {
    return IsObject() ? *this : throw std::invalid_argument("no JSON object");
  }

  /// Nothing for a missing one.
  std::optional<std::string> Text(std::string_view key) const {
    const Json* value = Find(key);
    // Null counts as missing, since Quoted writes null for an absent text; another kind of value,
    // such as a bare 5, throws.
    if (!value || value->is_null()) return {};
    if (!value->is_string()) throw std::invalid_argument(Format("\"{0}\" is no text", key));
    return value->get<std::string>();
  }
  /// Nothing for what is no text, too.
  std::optional<std::string> TextIfAny(std::string_view key) const {
    const Json* value = Find(key);
    return value && value->is_string() ? std::optional(value->get<std::string>()) : std::nullopt;
  }
  /// Numbers are written as texts.
  template <class N>
  N Whole(std::string_view key, N missing) const {
    // The fallback is just for a key that isn't there. "citytile":"7" gives 7, while a bare 7
    // already throws in Text, and a null goes to Parse as an empty text.
    if (!Find(key)) return missing;
    const std::optional<int> number = Parse<int>(Trim(Text(key).value_or("")));
    if (!number) throw std::invalid_argument(Format("\"{0}\" is no number", key));
    return N(*number);
  }
  bool Has(std::string_view key) const { return Find(key); }

  // A reference, not a copy: the string given to the constructor must outlive this object. In
  // FromJSONData it does, as the parameter lives until Read is done.
  const std::string& text;

 private:
  const Json* Find(std::string_view key) const {
    if (!IsObject()) return nullptr;
    auto found = json_.find(key);
    return found == json_.end() ? nullptr : &*found;
  }

  Json json_;
};

namespace {

constexpr std::string_view kSnapshot = "snapshotId", kWorld = "THARNUM";

std::string Quoted(const std::optional<std::string>& text) {
  return text ? Json(*text).dump(-1, ' ', true, Json::error_handler_t::replace) : "null";
}

std::string WorldName() { return GameServer4X::ServerName.Value(); }

// Enums travel as a number in a text, "7" rather than 7, because Whole reads texts. Renumbering a
// member therefore changes where bookmarks made earlier lead.
template <class E>
std::string NumberOf(E member) {
  return ToText(std::int32_t(member));
}

/// The pages on the way into the game: nobody gets away from them who has not come that way.
constexpr GuiPageIdentifier kPagesOfTheSession[] = {
    GuiPageIdentifier::s_menu_loading_page, GuiPageIdentifier::s_menu_login_page,
    GuiPageIdentifier::s_menu_landing_page, GuiPageIdentifier::s_menu_initial_player_info};

// Makes the scene name from the kind and the sent name, so "city_map" as a menu is looked up as
// s_menu_city_map. A missing name, an unknown page and one from kPagesOfTheSession come out as
// None.
GuiPageIdentifier PageNamed(const std::optional<std::string>& name, PageType type) {
  if (!name) return GuiPageIdentifier::None;
  const std::string_view kind = type == PageType::Menu ? "menu" : "dialog";
  const GuiPageIdentifier page = GuiList::SceneNameToIdentifier(Format("s_{0}_{1}", kind, *name));
  const bool exists = EnumUtils::InfoOf<GuiPageIdentifier>().Find(std::int64_t(page));
  const bool isOfTheGame = std::ranges::count(kPagesOfTheSession, page) == 0;
  return exists && isOfTheGame ? page : GuiPageIdentifier::None;
}

// The type comes from outside the text, which doesn't name it. Kinds without a class end in the
// default branch, so a new kind needs its case here before it can be viewed.
Ref<BookmarkDataType> Read(BookmarkTypes type, const BookmarkFields& fields) {
  switch (type) {
    case BookmarkTypes::MapTileLink:
      return New<BookmarkDataTypeLocation>(fields);
    case BookmarkTypes::SkillLink:
      return New<BookmarkDataTypeSkill>(fields);
    case BookmarkTypes::BuildingLink:
      return New<BookmarkDataTypeBuilding>(fields);
    case BookmarkTypes::ChatRoomLink:
      return New<BookmarkDataTypeChatRoom>(fields);
    case BookmarkTypes::AllianceLink:
      return New<BookmarkDataTypeAlliance>(fields);
    case BookmarkTypes::PlayerLink:
      return New<BookmarkDataTypePlayer>(fields);
    case BookmarkTypes::BattleLogSnapshot:
      return New<BookmarkDataTypeBattleLog>(fields);
    case BookmarkTypes::UnitConfigSnapshot:
      return New<BookmarkDataTypeSquad>(fields);
    case BookmarkTypes::MapSnapshot:
      return New<BookmarkDataTypeRegion>(fields);
    case BookmarkTypes::CustomMonsterSnapshot:
      return New<BookmarkDataTypeCard>(fields);
    case BookmarkTypes::MenuLink:
      return New<BookmarkDataTypePage>(fields, PageType::Menu);
    case BookmarkTypes::DialogLink:
      return New<BookmarkDataTypePage>(fields, PageType::Dialog);
    case BookmarkTypes::SquadMovementLink:
      return New<BookmarkDataTypeSquadMovement>(fields);
    case BookmarkTypes::EquipmentSnapshot:
      return New<BookmarkDataTypeEquipment>(fields);
    default:
      throw std::invalid_argument("nothing to view");
  }
}

}  // namespace

Ref<BookmarkDataType> BookmarkDataType::FromJSONData(BookmarkTypes type, const std::string& json) {
  try {
    // The BookmarkFields is a temporary that is gone after this statement, so the constructors
    // must copy what they keep from it.
    return Read(type, BookmarkFields(json));
  } catch (const std::invalid_argument& error) {
    // Just std::invalid_argument is caught, so a reader that refuses a text has to throw that type
    // to end up here.
    VNOutput::LogError(Format("Attempted to view unsupported bookmark type - {0}: {1}",
                              EnumName(type), error.what()));
    return {};
  }
}

BookmarkDataType::BookmarkDataType(BookmarkTypes type, std::initializer_list<Entry> entries)
    : type(type) {
  // The place 3, 4 becomes {"X":"3", "Y":"4", "THARNUM":...}. The opening brace comes with the
  // first entry, so the list must not be empty. Order and spacing are part of the format, since
  // BookmarkState finds a bookmark by comparing whole texts; after a change here, older ones would
  // no longer match.
  for (const auto& [key, value] : entries) {
    jsonData += Format("{0}\"{1}\":{2}", jsonData.empty() ? "{" : ", ", key, Quoted(value));
  }
  jsonData += "}";
}

// Keeps the received text as it came instead of writing it anew, so its spacing and any further
// entries survive.
BookmarkDataType::BookmarkDataType(BookmarkTypes type, const BookmarkFields& fields)
    : type(type), jsonData(fields.text) {}

// A bookmark without a world passes in any world. The name is compared at the moment of viewing,
// not when the bookmark is read.
bool BookmarkDataType::IsValidTharnum() const { return !tharnum || *tharnum == WorldName(); }

void BookmarkDataType::InvalidDataError() {
  GeneralInfoDialog::ShowAtOnce(
      {Strings::ERROR_BOOKMARK_INVALID_TITLE, Strings::ERROR_BOOKMARK_INVALID});
}
void BookmarkDataType::InvalidTharnumError() {
  GeneralInfoDialog::ShowAtOnce(
      {Strings::ERROR_BOOKMARK_INVALID_TITLE, Strings::ERROR_BOOKMARK_OTHER_THARNUM});
}

// Alliances

BookmarkDataTypeAlliance::BookmarkDataTypeAlliance(const std::string& allianceId)
    : BookmarkDataType(BookmarkTypes::AllianceLink, {{"allianceId", allianceId}}),
      allianceId(allianceId) {}
// An object without the entry is still accepted, with an empty id; an id that is no text throws.
BookmarkDataTypeAlliance::BookmarkDataTypeAlliance(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::AllianceLink, fields.Needed()),
      allianceId(fields.Text("allianceId").value_or("")) {}
void BookmarkDataTypeAlliance::ViewBookmark() {
  AllianceState::Instance->ShowAllianceProfilePage(allianceId);
}

// Building slots of the city

BookmarkDataTypeBuilding::BookmarkDataTypeBuilding(CityTiles cityTile)
    : BookmarkDataType(BookmarkTypes::BuildingLink, {{"citytile", NumberOf(cityTile)}}),
      CityTile(cityTile) {}
// Without Needed, a text that is no object isn't refused but leads to the castle, like an object
// that names no slot.
BookmarkDataTypeBuilding::BookmarkDataTypeBuilding(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::BuildingLink, fields),
      CityTile(fields.Whole("citytile", CityTiles::Castle)) {}
void BookmarkDataTypeBuilding::ViewBookmark() {
  if (MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_city_map) {
    CityFacts::SelectTile(CityTile, Entities::None);
  } else {
    MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_city_map, CityPageParameters{CityTile}},
                           {.flattenStack = true});
  }
}

// Chat rooms

BookmarkDataTypeChatRoom::BookmarkDataTypeChatRoom(const std::string& roomId)
    : BookmarkDataType(BookmarkTypes::ChatRoomLink, {{"roomId", roomId}}), RoomId(roomId) {}
BookmarkDataTypeChatRoom::BookmarkDataTypeChatRoom(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::ChatRoomLink, fields.Needed()),
      RoomId(fields.Text("roomId").value_or("")) {}
void BookmarkDataTypeChatRoom::ViewBookmark() {
  // Joining comes before the check of the page, so it isn't skipped when the messenger is already
  // open.
  ChatFacts::JoinRoom(RoomId);
  if (MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_chat_messenger) return;
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_chat_messenger});
}

// Places on the map

BookmarkDataTypeLocation::BookmarkDataTypeLocation(int x, int y)
    : BookmarkDataType(BookmarkTypes::MapTileLink,
                       {{"X", ToText(x)}, {"Y", ToText(y)}, {kWorld, WorldName()}}),
      location{x, y} {
  // Set in the body because tharnum is a member of the base class, which a derived constructor
  // can't initialize in its list.
  tharnum = WorldName();
}
BookmarkDataTypeLocation::BookmarkDataTypeLocation(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::MapTileLink, fields),
      location{fields.Whole("X", 0), fields.Whole("Y", 0)} {
  // A world that is no text counts as none, and then IsValidTharnum lets the place pass.
  tharnum = fields.TextIfAny(kWorld);
}
void BookmarkDataTypeLocation::ViewBookmark() {
  if (!IsValidTharnum()) return InvalidTharnumError();
  MapFacts::ViewCoordinates({.DesiredFocusPoint = location, .SelectTile = true});
}

// Pages. Anybody can send one, so it may name what does not exist.

BookmarkDataTypePage::BookmarkDataTypePage(const BookmarkFields& fields, PageType pageType)
    : BookmarkDataType(
          pageType == PageType::Menu ? BookmarkTypes::MenuLink : BookmarkTypes::DialogLink,
          fields.Needed()),
      pageId(PageNamed(fields.Text("pageName"), pageType)),
      pageType(pageType) {}
void BookmarkDataTypePage::ViewBookmark() {
  // The constructor lets None through, so a bad name ends in a message to the player and not just
  // in the log.
  if (pageId == GuiPageIdentifier::None) return InvalidDataError();
  if (pageType == PageType::Menu) {
    MenuSystem::MoveToPage({pageId});
  } else {
    DialogSystem::ShowPage({pageId});
  }
}

// Players

BookmarkDataTypePlayer::BookmarkDataTypePlayer(const std::string& playerId)
    : BookmarkDataType(BookmarkTypes::PlayerLink, {{kWorld, WorldName()}, {"playerId", playerId}}),
      playerID(playerId) {
  tharnum = WorldName();
}
BookmarkDataTypePlayer::BookmarkDataTypePlayer(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::PlayerLink, fields), playerID(fields.Text("playerId")) {
  tharnum = fields.TextIfAny(kWorld);
}
void BookmarkDataTypePlayer::ViewBookmark() {
  // Unlike an alliance's id, a missing player id stays distinct from an empty one, and it is
  // reported before the world is looked at.
  if (!playerID) return InvalidDataError();
  if (!IsValidTharnum()) return InvalidTharnumError();
  PlayerState::Instance->ShowPlayerProfile(*playerID, false);
}

// Skills

BookmarkDataTypeSkill::BookmarkDataTypeSkill(Entities skill)
    : BookmarkDataType(BookmarkTypes::SkillLink, {{"battleSkill", NumberOf(skill)}}),
      SkillType(skill) {}
BookmarkDataTypeSkill::BookmarkDataTypeSkill(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::SkillLink, fields),
      SkillType(fields.Whole("battleSkill", Entities())) {
  // Whole can't tell a missing entry from a skill whose number equals Entities(), hence the extra
  // look at the key. A text that is no object isn't refused by this, and keeps Entities().
  if (fields.IsObject() && !fields.Has("battleSkill")) throw std::invalid_argument("no skill");
}

void BookmarkDataTypeSkill::ViewBookmark() {
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_skill_info,
                          SkillInfoParameters{New<BattleSkill>(SkillType, 1, 0, 0, true)}});
}

// Squads on their way

BookmarkDataTypeSquadMovement::BookmarkDataTypeSquadMovement(const std::string& squadId)
    : BookmarkDataType(BookmarkTypes::SquadMovementLink, {{"squadId", squadId}}),
      SquadID(squadId) {}
BookmarkDataTypeSquadMovement::BookmarkDataTypeSquadMovement(const BookmarkFields& fields)
    : BookmarkDataType(BookmarkTypes::SquadMovementLink, fields),
      SquadID(fields.TextIfAny("squadId").value_or("")) {}
void BookmarkDataTypeSquadMovement::ViewBookmark() {
  // The bookmark holds just the id, so the movement is looked up anew at each view. Where it isn't
  // found, nothing happens and the player gets no message.
  const Ref<SquadMovement>* movement = SquadMovementState::Instance->SquadMovements.Find(SquadID);
  if (!movement) return;
  MapFacts::ViewCoordinates(
      {.DesiredFocusPoint = (*movement)->LiveLocation(), .RoundToInt = false});
}

// Snapshots

BookmarkDataTypeSnapshot::BookmarkDataTypeSnapshot(BookmarkTypes type,
                                                   const std::string& snapshotHash)
    : BookmarkDataType(type, {{kSnapshot, snapshotHash}}), snapshotHash(snapshotHash) {}
// The further entry is written after the hash: a card with the hash abc and a type numbered 2
// gives {"snapshotId":"abc", "cardType":"2"}.
BookmarkDataTypeSnapshot::BookmarkDataTypeSnapshot(BookmarkTypes type,
                                                   const std::string& snapshotHash, Entry more)
    : BookmarkDataType(type, {{kSnapshot, snapshotHash}, std::move(more)}),
      snapshotHash(snapshotHash) {}
BookmarkDataTypeSnapshot::BookmarkDataTypeSnapshot(BookmarkTypes type, const BookmarkFields& fields)
    : BookmarkDataType(type, fields.Needed()), snapshotHash(fields.Text(kSnapshot).value_or("")) {}

BookmarkDataTypeBattleLog::BookmarkDataTypeBattleLog(const std::string& snapshotHash)
    : BookmarkDataTypeSnapshot(BookmarkTypes::BattleLogSnapshot, snapshotHash) {}
BookmarkDataTypeBattleLog::BookmarkDataTypeBattleLog(const BookmarkFields& fields)
    : BookmarkDataTypeSnapshot(BookmarkTypes::BattleLogSnapshot, fields) {}
void BookmarkDataTypeBattleLog::ViewBookmark() {
  // Viewing a snapshot just sends a request, so this returns before there is anything to show. The
  // same goes for the other kinds below.
  BookmarkState::Instance->RequestBattleLogSnapshot(snapshotHash);
}

BookmarkDataTypeCard::BookmarkDataTypeCard(const std::string& snapshotHash, CardTypes cardType)
    : BookmarkDataTypeSnapshot(BookmarkTypes::CustomMonsterSnapshot, snapshotHash,
                               {"cardType", NumberOf(cardType)}),
      cardType(cardType) {}
BookmarkDataTypeCard::BookmarkDataTypeCard(const BookmarkFields& fields)
    : BookmarkDataTypeSnapshot(BookmarkTypes::CustomMonsterSnapshot, fields),
      cardType(fields.Whole("cardType", CardTypes())) {}
void BookmarkDataTypeCard::ViewBookmark() {
  // The server is asked with the card type as well as the hash, which is why this snapshot carries
  // a second entry.
  BookmarkState::Instance->RequestCardSnapshot(snapshotHash, cardType);
}

BookmarkDataTypeEquipment::BookmarkDataTypeEquipment(const std::string& snapshotHash)
    : BookmarkDataTypeSnapshot(BookmarkTypes::EquipmentSnapshot, snapshotHash) {}
BookmarkDataTypeEquipment::BookmarkDataTypeEquipment(const BookmarkFields& fields)
    : BookmarkDataTypeSnapshot(BookmarkTypes::EquipmentSnapshot, fields) {}
void BookmarkDataTypeEquipment::ViewBookmark() {
  BookmarkState::Instance->RequestEquipmentSnapshot(snapshotHash);
}

BookmarkDataTypeRegion::BookmarkDataTypeRegion(const std::string& snapshotHash)
    : BookmarkDataTypeSnapshot(BookmarkTypes::MapSnapshot, snapshotHash) {}
BookmarkDataTypeRegion::BookmarkDataTypeRegion(const BookmarkFields& fields)
    : BookmarkDataTypeSnapshot(BookmarkTypes::MapSnapshot, fields) {}
void BookmarkDataTypeRegion::ViewBookmark() {
  BookmarkState::Instance->RequestRegionSnapshot(snapshotHash);
}

BookmarkDataTypeSquad::BookmarkDataTypeSquad(const std::string& snapshotHash)
    : BookmarkDataTypeSnapshot(BookmarkTypes::UnitConfigSnapshot, snapshotHash) {}
BookmarkDataTypeSquad::BookmarkDataTypeSquad(const BookmarkFields& fields)
    : BookmarkDataTypeSnapshot(BookmarkTypes::UnitConfigSnapshot, fields) {}
void BookmarkDataTypeSquad::ViewBookmark() {
  BookmarkState::Instance->RequestSquadSnapshot(snapshotHash);
}
