/*
 * Checks how the loss of the network is timed and announced, and when a server counts as reachable
 * without one. The device's network is set by hand and the detector notices it as frames pass.
 */
#include "net/NetworkReachabilityDetector.h"

#include "core/NetworkUtils.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Device.h"
#include "support/EngineTest.h"

namespace {

class NetworkReachabilityDetectorTest : public EngineTest {};

TEST_F(NetworkReachabilityDetectorTest, CountsTheTimeWithoutANetwork) {
  Device::facts.network = Reachability::Carrier;
  std::string heard;
  NetworkReachabilityDetector::_onSocketConnectivityChanged +=
      {kNoOwner, [&](bool reachable) { heard += reachable ? "back " : "gone "; }};
  SceneObject::New("detector").Add<NetworkReachabilityDetector>();
  auto secondsAfter = [&](Reachability network, int polls) {
    Device::facts.network = network;
    // Two frames of half a second make one second for each poll.
    Frames(polls * 2, 0.5);
    return float(NetworkReachabilityDetector::NetworkUnreachableTime);
  };
  EXPECT_EQ(secondsAfter(Reachability::Local, 2), 0);
  EXPECT_EQ(heard, "");
  EXPECT_EQ(secondsAfter(Reachability::None, 1), 0);
  // The poll that first finds no network counts as zero, and four more make four seconds. Going
  // from Carrier to Local was no loss, so nothing had been heard before.
  EXPECT_EQ(secondsAfter(Reachability::None, 4), 4);
  EXPECT_EQ(secondsAfter(Reachability::Local, 1), 0);
  EXPECT_EQ(heard, "gone back ");
}

TEST_F(NetworkReachabilityDetectorTest, ServersOnTheDeviceNeedNoNetwork) {
  for (bool isHere : {false, true}) {
    Restart();  // settings are read once
    Device::facts.network = Reachability::None;
    std::string host = isHere ? "127.0.0.1" : "example.com";
    WriteContent("settings.json",
                 R"({"authentication_ServerList": "https://)" + host + R"(/list"})");
    EXPECT_EQ(NetworkUtils::NetworkAvailable(), isHere);
  }
}

}  // namespace
