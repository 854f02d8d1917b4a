#pragma once

#include <stdexcept>

/// Why a WebSocket connection failed.
class WebSocketException : public std::runtime_error {
 public:
  enum class ErrorType {
    InitialConnect,
    SllHandshake,
    HandshakeWrite,
    BadHTTPStatus,
    NotSupported,
    BadHTTPHeader,
    BadFrame,
    CantWrite,
  };

  /// The message is the type's name.
  explicit WebSocketException(ErrorType type);

  ErrorType type;
};
