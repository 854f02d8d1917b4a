#pragma once

#include "engine/values/Trackable.h"

/// Listens for a view to what it shows at the moment. Made anew with every item, it hears nothing
/// more of the former one.
///
///   void RoomView::OnItemChanged() {
///     ear_.emplace();
///     Item()->_onNewMessage += {&*ear_, [this] { Refresh(); }};
///   }
struct Ear : Trackable {};
