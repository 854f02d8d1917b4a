#pragma once

#include <optional>
#include <string>

#include "engine/values/Ref.h"
#include "model/map/IntVector2.h"

class BookmarkFields;
enum class BookmarkTypes : std::int32_t;
enum class CardTypes : std::int32_t;
enum class CityTiles : std::int32_t;
enum class Entities : std::int32_t;
enum class GuiPageIdentifier : std::int32_t;
enum class PageType;

/// What a bookmark leads to. It travels as a short JSON text, which is written in one way only, so
/// that texts can be compared. There is a class for each kind: one constructor makes a new one, the
/// other reads what players or the server have sent.
class BookmarkDataType {
 public:
  virtual ~BookmarkDataType() = default;

  /// None, and a line in the log, for what can't be read or leads nowhere.
  static Ref<BookmarkDataType> FromJSONData(BookmarkTypes type, const std::string& json);

  /// Leads the player there.
  virtual void ViewBookmark() = 0;

  BookmarkTypes type;
  std::string jsonData;
  std::optional<std::string> tharnum;  // the world that it belongs to, where that matters

 protected:
  using Entry = std::pair<std::string_view, std::optional<std::string>>;

  BookmarkDataType(BookmarkTypes type, std::initializer_list<Entry> entries);
  BookmarkDataType(BookmarkTypes type, const BookmarkFields& fields);

  bool IsValidTharnum() const;
  static void InvalidDataError();
  static void InvalidTharnumError();
};

class BookmarkDataTypeAlliance : public BookmarkDataType {
 public:
  explicit BookmarkDataTypeAlliance(const std::string& allianceId);
  explicit BookmarkDataTypeAlliance(const BookmarkFields& fields);
  void ViewBookmark() override;
  std::string allianceId;
};

class BookmarkDataTypeBuilding : public BookmarkDataType {
 public:
  explicit BookmarkDataTypeBuilding(CityTiles cityTile);
  explicit BookmarkDataTypeBuilding(const BookmarkFields& fields);
  void ViewBookmark() override;
  CityTiles CityTile;
};

class BookmarkDataTypeChatRoom : public BookmarkDataType {
 public:
  explicit BookmarkDataTypeChatRoom(const std::string& roomId);
  explicit BookmarkDataTypeChatRoom(const BookmarkFields& fields);
  void ViewBookmark() override;
  std::string RoomId;
};

class BookmarkDataTypeLocation : public BookmarkDataType {
 public:
  BookmarkDataTypeLocation(int x, int y);
  explicit BookmarkDataTypeLocation(const BookmarkFields& fields);
  void ViewBookmark() override;
  IntVector2 location;
};

/// A menu or dialog. Only the server makes them.
class BookmarkDataTypePage : public BookmarkDataType {
 public:
  BookmarkDataTypePage(const BookmarkFields& fields, PageType pageType);
  void ViewBookmark() override;
  GuiPageIdentifier pageId;
  PageType pageType;
};

class BookmarkDataTypePlayer : public BookmarkDataType {
 public:
  explicit BookmarkDataTypePlayer(const std::string& playerId);
  explicit BookmarkDataTypePlayer(const BookmarkFields& fields);
  void ViewBookmark() override;
  std::optional<std::string> playerID;
};

class BookmarkDataTypeSkill : public BookmarkDataType {
 public:
  explicit BookmarkDataTypeSkill(Entities skill);
  explicit BookmarkDataTypeSkill(const BookmarkFields& fields);
  void ViewBookmark() override;
  Entities SkillType;
};

/// Another player's squad on its way over the map.
class BookmarkDataTypeSquadMovement : public BookmarkDataType {
 public:
  explicit BookmarkDataTypeSquadMovement(const std::string& squadId);
  explicit BookmarkDataTypeSquadMovement(const BookmarkFields& fields);
  void ViewBookmark() override;
  std::string SquadID;
};

/// Something as it was at one moment. The server keeps the copy under a hash.
class BookmarkDataTypeSnapshot : public BookmarkDataType {
 public:
  std::string snapshotHash;

 protected:
  BookmarkDataTypeSnapshot(BookmarkTypes type, const std::string& snapshotHash);
  BookmarkDataTypeSnapshot(BookmarkTypes type, const BookmarkFields& fields);
  BookmarkDataTypeSnapshot(BookmarkTypes type, const std::string& snapshotHash, Entry more);
};

class BookmarkDataTypeBattleLog : public BookmarkDataTypeSnapshot {
 public:
  explicit BookmarkDataTypeBattleLog(const std::string& snapshotHash);
  explicit BookmarkDataTypeBattleLog(const BookmarkFields& fields);
  void ViewBookmark() override;
};

class BookmarkDataTypeCard : public BookmarkDataTypeSnapshot {
 public:
  BookmarkDataTypeCard(const std::string& snapshotHash, CardTypes cardType);
  explicit BookmarkDataTypeCard(const BookmarkFields& fields);
  void ViewBookmark() override;
  CardTypes cardType;
};

class BookmarkDataTypeEquipment : public BookmarkDataTypeSnapshot {
 public:
  explicit BookmarkDataTypeEquipment(const std::string& snapshotHash);
  explicit BookmarkDataTypeEquipment(const BookmarkFields& fields);
  void ViewBookmark() override;
};

class BookmarkDataTypeRegion : public BookmarkDataTypeSnapshot {
 public:
  explicit BookmarkDataTypeRegion(const std::string& snapshotHash);
  explicit BookmarkDataTypeRegion(const BookmarkFields& fields);
  void ViewBookmark() override;
};

class BookmarkDataTypeSquad : public BookmarkDataTypeSnapshot {
 public:
  explicit BookmarkDataTypeSquad(const std::string& snapshotHash);
  explicit BookmarkDataTypeSquad(const BookmarkFields& fields);
  void ViewBookmark() override;
};
