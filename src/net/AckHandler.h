#pragma once

#include "engine/values/Callback.h"
#include "net/AckStatus.h"

/// Hears what became of a message, by a status that `IsHandled` and its kin explain. A message that
/// was never sent has the id -1.
using AckHandler = Callback<void(int messageId, int status)>;
