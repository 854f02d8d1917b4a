#pragma once

#include "net/AckHandler.h"

/// Whether the line broke before the answer. A message that never went out belonged to a session
/// that is over.
inline bool IsCutOff(int messageId, int status) { return IsLost(status) && messageId != -1; }

/// What a question is sent with, to ask it again when the line breaks before the answer.
inline AckHandler IfCutOff(Callback<void()> ask, AckHandler acknowledged = {}) {
  return {kNoOwner, [ask = std::move(ask), acknowledged = std::move(acknowledged)](int messageId,
                                                                                   int status) {
            acknowledged(messageId, status);
            if (IsCutOff(messageId, status)) ask();
          }};
}
