/*
 * Lists the error types for EnumName, so that an exception can carry its type's name as text.
 */
#include "net/websocket/WebSocketException.h"

#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(WebSocketException::ErrorType, InitialConnect, SllHandshake, HandshakeWrite,
             BadHTTPStatus, NotSupported, BadHTTPHeader, BadFrame, CantWrite)

WebSocketException::WebSocketException(ErrorType type)
    : std::runtime_error(EnumName(type)), type(type) {}
