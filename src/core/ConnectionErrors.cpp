/*
 * Turns a connection error into what the player is told: a message, a word to quote and whether it
 * is shown at once. InfoOf uses the error's own value as an index into a constant table, so the
 * enumeration and the rows must stay in the same order. The result refers to static storage and
 * stays valid for the whole run.
 */
#include "core/ConnectionErrors.h"

#include <iterator>

#include "engine/values/EnumInfo.h"
#include "enums/Strings.h"

// A new member goes into the header, into this list and, at the position of its value, into
// kInfos.
ENUM_MEMBERS(ConnectionErrors, UnknownError, GameServerDown, ProtocolIncompatible,
             ConnectionFailure, MalformedResponse, AuthServerError, InvalidClient, InvalidGrant,
             InvalidRequest, InvalidScope, IncompatibleVersion, Unauthorized, Unverified,
             MultipleLogIns, ServerGoingDown, TooManyConnections, NotAcceptingConnections,
             AccountOverride, AccountRemoved, AccountBanned, ConnectionLost, NoAuthList,
             ClientReportedWrongHash, ClientHasIncorrectTag, ClientNotEnabled, UnknownClientBuild,
             GameServerError, AssetBundleDownloadFailed, DeviceStorageEmpty)

const ConnectionErrorInfo& InfoOf(ConnectionErrors error) {
  using enum Strings;
  // Row n belongs to the member with value n: MultipleLogIns is 13, so the fourteenth row,
  // "Ghoul", is its own. Several errors share a message such as ACCOUNT_CONNECTION_FAILURE; the
  // code word still tells them apart. Rows without a third value keep isInstant false.
  static constexpr ConnectionErrorInfo kInfos[] = {{ACCOUNT_CONNECTION_FAILURE, "Goblin", true},
                                                   {LOGIN_GAME_SERVER_DOWN, "Dragon", true},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "Beast", true},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Orc"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Worm"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Bat"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Crawler"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Dodo"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Mammoth"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Cyclops"},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "Troll", true},
                                                   {LOGIN_AUTHORISATION_FAILED, "Demon", true},
                                                   {LOGIN_UNVERIFIED_ACCOUNT, "Crystal", true},
                                                   {LOGIN_MULTIPLE_LOGINS, "Ghoul", true},
                                                   {LOGIN_SERVER_GOING_DOWN, "Onyx", true},
                                                   {LOGIN_TOO_MANY_CONNECTIONS, "Wood"},
                                                   {LOGIN_NOT_ACCEPTING_CONNECTIONS, "Stone", true},
                                                   {ACCOUNT_OVERRIDE_ACTIVE, "Iron", true},
                                                   {LOGIN_UNVERIFIED_ACCOUNT, "Griffin", true},
                                                   {ACCOUNT_BANNED_GENERIC, "Mana", true},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Undead"},
                                                   {ACCOUNT_CONNECTION_FAILURE, "Zombie"},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "Vampire", true},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "River", true},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "Horse", true},
                                                   {LOGIN_SERVER_INCOMPATIBLE, "King", true},
                                                   {GENERIC_SERVER_ERROR_MESSAGE, "Warrior"},
                                                   {DOWNLOAD_FAILED, "Spider", true},
                                                   {ERROR_STORAGE_SPACE, "Shelob", true}};
  // Stops the build when there is a row too few or too many, but not when two are swapped. It
  // counts up to DeviceStorageEmpty, so a member added behind that one must take its place here.
  static_assert(std::size(kInfos) == std::size_t(ConnectionErrors::DeviceStorageEmpty) + 1);
  std::size_t index = std::size_t(error);
  // A value outside the enumeration gets row 0, UnknownError. A negative one becomes a huge index
  // through the unsigned cast and ends there too.
  return kInfos[index < std::size(kInfos) ? index : 0];
}
