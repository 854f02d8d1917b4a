/*
 * Defines the callbacks, which hold nothing until somebody assigns them.
 */
#include "session/SessionFacts.h"

#include "net/ServerConnection.h"

SessionFacts::Asked<Handle<ServerConnection>()> SessionFacts::ChatConnection;
SessionFacts::Asked<void()> SessionFacts::ClearChatState;
