#pragma once

#include "engine/values/Callback.h"

/// Hears what became of a message: status 0 when the server has handled it, 1 when it failed, -1
/// when no answer will come because the connection was lost. A message that was never sent has the
/// id -1.
using AckHandler = Callback<void(int messageId, int status)>;
