#pragma once

#include "net/AckHandler.h"

/// What a question is sent with, to ask it again when the line breaks before the answer. One that
/// never went out belonged to a session that is over.
inline AckHandler IfCutOff(Callback<void()> ask, AckHandler acknowledged = {}) {
  return {kNoOwner, [ask = std::move(ask), acknowledged = std::move(acknowledged)](int messageId,
                                                                                   int status) {
            acknowledged(messageId, status);
            if (IsLost(status) && messageId != -1) ask();
          }};
}
