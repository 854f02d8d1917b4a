#pragma once

/// What an acknowledgement says became of a message. Every status but two is a refusal: it may be
/// the hash of an ErrorTypes member, and half of these are negative.
inline bool IsHandled(int status) { return status == 0; }

/// The connection ended before the answer came: the server may have heard the message or not.
inline bool IsLost(int status) { return status == -1; }

inline bool IsRefused(int status) { return !IsHandled(status) && !IsLost(status); }

/// The status of an order whose result the client would know by now: what was done counts as
/// handled, though the answer was lost with the line.
inline int WithResult(int status, bool isDone) { return IsLost(status) && isDone ? 0 : status; }
