/*
 * Checks that a MonoSingleton keeps its first component as Instance, while a later one is logged
 * and removed, and that destroying the holder's object frees the place for another.
 */
#include "core/MonoSingleton.h"

#include "engine/objects/Members.h"
#include "engine/values/Event.h"
#include "support/EngineTest.h"

namespace {

class Manager : public MonoSingleton<Manager> {
 public:
  int heard = 0;
  static inline Event<> Told;

 protected:
  void OnCreate() override {
    MonoSingleton::OnCreate();
    Told += {this, [this] { ++heard; }};
  }
};

class MonoSingletonTest : public EngineTest {};

TEST_F(MonoSingletonTest, TheFirstStaysAndALaterOneIsReportedAndRemoved) {
  SceneObject& first = SceneObject::New("first");
  SceneObject& second = SceneObject::New("second");
  Manager& manager = first.Add<Manager>();
  second.Add<Manager>();
  EXPECT_EQ(Manager::Instance, &manager);
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("Deleting this one :: second"), std::string::npos);
  // Removal need not be finished when Add returns, so a frame runs before the second object is
  // looked at.
  Frames(1);
  EXPECT_FALSE(second.Get<Manager>());
  Manager::Told();
  EXPECT_EQ(manager.heard, 1);

  first.Destroy();
  EXPECT_FALSE(Manager::Instance);
  Manager& next = second.Add<Manager>();
  EXPECT_EQ(Manager::Instance, &next);
}

}  // namespace
