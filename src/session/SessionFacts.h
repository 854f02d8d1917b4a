#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Handle.h"

class ServerConnection;

/// What the session asks of the chat, which fills it in.
struct SessionFacts {
  template <class Fact>
  using Asked = Global<Callback<Fact>>;

  static Asked<Handle<ServerConnection>()> ChatConnection;
  /// The player leaves, and the next may be another: nothing that was said stays.
  static Asked<void()> ClearChatState;
};
