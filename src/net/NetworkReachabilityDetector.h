#pragma once

#include "engine/objects/Component.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// Watches whether the device has a network at all. One of them runs while the game does.
class NetworkReachabilityDetector : public Component {
 public:
  float networkReachabilityPoll = 1;  // seconds between two looks

  static Global<Event<bool /*reachable*/>> _onSocketConnectivityChanged;
  /// In seconds; 0 while there is a network.
  static Global<float> NetworkUnreachableTime;

 protected:
  void OnEnable() override;
  void OnDisable() override { StopAllTasks(); }

 private:
  Task UpdateNetworkReachability();
};
