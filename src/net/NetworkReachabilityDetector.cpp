/*
 * Polls for a network in a task that runs while the component is enabled, and raises the event
 * only when the result flips.
 */
#include "net/NetworkReachabilityDetector.h"

#include "core/NetworkUtils.h"
#include "engine/objects/Members.h"

MEMBERS(NetworkReachabilityDetector, networkReachabilityPoll)

Global<Event<bool>> NetworkReachabilityDetector::_onSocketConnectivityChanged;
Global<float> NetworkReachabilityDetector::NetworkUnreachableTime;

void NetworkReachabilityDetector::OnEnable() { StartTask(UpdateNetworkReachability()); }

Task NetworkReachabilityDetector::UpdateNetworkReachability() {
  for (bool reachable = NetworkUtils::NetworkAvailable();;) {
    co_await RealSeconds(networkReachabilityPoll);
    bool wasReachable = std::exchange(reachable, NetworkUtils::NetworkAvailable());
    if (reachable != wasReachable) _onSocketConnectivityChanged(reachable);
    // The poll that first finds the network gone still gives 0; at one poll a second, the next
    // give 1, 2, 3.
    NetworkUnreachableTime =
        reachable || wasReachable ? 0 : NetworkUnreachableTime + networkReachabilityPoll;
  }
}
