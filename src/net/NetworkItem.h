#pragma once

#include "engine/objects/Bindable.h"

/// Base of the model objects that mirror something on the game server. Whoever sends a request
/// about one says so here, and says when the answer is applied, whatever it was: the object's views
/// refresh both times.
class NetworkItem : public Trackable {
 public:
  /// A request about the object is on its way.
  Bindable<bool> NetworkBusy;

  void NetworkUpdateRequested() { SetBusy(true); }
  void NetworkUpdateReceived() { SetBusy(false); }

 private:
  /// Tells the listeners exactly once.
  void SetBusy(bool busy) {
    if (NetworkBusy == busy) {
      NetworkBusy.MarkChanged();
    } else {
      NetworkBusy = busy;
    }
  }
};
