#pragma once

#include <cstdint>

enum class Strings : std::int32_t;

/// What can go wrong on the way into the game. The loading page tells the player.
enum class ConnectionErrors {
  UnknownError,
  GameServerDown,
  ProtocolIncompatible,
  ConnectionFailure,
  MalformedResponse,
  AuthServerError,
  InvalidClient,
  InvalidGrant,
  InvalidRequest,
  InvalidScope,
  IncompatibleVersion,
  Unauthorized,
  Unverified,
  MultipleLogIns,
  ServerGoingDown,
  TooManyConnections,
  NotAcceptingConnections,
  AccountOverride,
  AccountRemoved,
  AccountBanned,
  ConnectionLost,
  NoAuthList,
  ClientReportedWrongHash,
  ClientHasIncorrectTag,
  ClientNotEnabled,
  UnknownClientBuild,
  GameServerError,
  AssetBundleDownloadFailed,
  DeviceStorageEmpty,
};

/// How players are told of an error.
struct ConnectionErrorInfo {
  Strings message;
  const char* code;        // a word that they can quote to customer service
  bool isInstant = false;  // shown at once, where others may pass by themselves
};
const ConnectionErrorInfo& InfoOf(ConnectionErrors error);
