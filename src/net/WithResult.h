#pragma once

#include "net/AckStatus.h"

/// The status of an order whose result the client would know by now: what was done counts as
/// handled, though the answer was lost with the line.
inline int WithResult(int status, bool isDone) { return IsLost(status) && isDone ? 0 : status; }
