/*
 * Starts a small scene on a series of made-up devices and checks the class each one is given,
 * along with the map view feature and the particle density that follow from it. A known model
 * decides first; memory, cores and shader level count for the others.
 */
#include "core/device/FeatureSupport.h"

#include <gtest/gtest.h>

#include "engine/particles/ParticleSystem.h"
#include "engine/platform/Device.h"
#include "support/ContentFolder.h"
#include "support/EngineTest.h"

namespace {

class FeatureSupportTest : public EngineTest {};

TEST_F(FeatureSupportTest, GoesByTheKnownModelsThenByTheMachine) {
  std::filesystem::create_symlink(ContentFolder() / "templates", folder / "templates");
  WriteContent("scenes/start.json", R"({"objects": [{"template": "device"}]})");
  using enum SupportedDevices::Type;
  struct Case {
    DeviceFacts device;
    SupportedDevices::Type type;
  };
  // The first two models are known, so 8 cores and 4096 MB don't lift the second above Low. For
  // the unknown "x", 1536 MB is still Low and 1537 MB is enough for more. Two cores then lower Hi
  // to Mid, and shader level 20 gives Low despite ample memory.
  const Case cases[] = {
      {{.model = "SM-N9005", .memoryMegabytes = 1024}, AndroidMid},
      {{.model = "GT-N7100", .memoryMegabytes = 4096, .cores = 8}, AndroidLow},
      {{.model = "x", .memoryMegabytes = 299, .cores = 8}, AndroidUltraLow},
      {{.model = "x", .memoryMegabytes = 1536, .cores = 8, .shaderLevel = 30}, AndroidLow},
      {{.model = "x", .memoryMegabytes = 1537, .cores = 4, .shaderLevel = 30}, AndroidHi},
      {{.model = "x", .memoryMegabytes = 1537, .cores = 2, .shaderLevel = 30}, AndroidMid},
      {{.model = "x", .memoryMegabytes = 4096, .cores = 8, .shaderLevel = 20}, AndroidLow}};
  for (const Case& one : cases) {
    // The folder and the device facts are set after the reset and before the scene loads, since
    // loading decides the class.
    ResetProcess();
    Folders::content = folder;
    Device::facts = one.device;
    ASSERT_EQ(Load("start"), "");
    EXPECT_EQ(SupportedDevices::Instance->CurrentDeviceType(), one.type)
        << one.device.model << " with " << one.device.memoryMegabytes;
    EXPECT_EQ(FeatureSupport::IsFeatureSupported(FeatureSupport::FeatureType::HighEndMapView),
              one.type == AndroidHi);
    const float particles = one.type == AndroidHi ? 1 : one.type == AndroidMid ? 0.6f : 0.3f;
    EXPECT_EQ(float(ParticleSystem::density), particles) << one.device.model;
  }
}

}  // namespace
