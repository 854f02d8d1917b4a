#include "core/MonoSingleton.h"

#include "core/CoroutineUtils.h"
#include "core/TimeDelta.h"
#include "engine/objects/Event.h"
#include "engine/objects/Members.h"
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
  Frames(1);
  EXPECT_FALSE(second.Get<Manager>());
  Manager::Told();
  EXPECT_EQ(manager.heard, 1);

  first.Destroy();
  EXPECT_FALSE(Manager::Instance);
  Manager& next = second.Add<Manager>();
  EXPECT_EQ(Manager::Instance, &next);
}

TEST_F(MonoSingletonTest, ActionsRunWhenTheirTimeComes) {
  SceneObject& runner = SceneObject::New("runner");
  runner.Add<CoroutineUtils>();
  std::string steps;
  int frames = 0;
  auto add = [&](char c) { return CoroutineUtils::Action{kNoOwner, [&steps, c] { steps += c; }}; };
  CoroutineUtils::OnPredicateActive(add('p'), {kNoOwner, [] { return true; }});
  CoroutineUtils::OnPredicateActive(add('q'), {kNoOwner, [&] { return frames == 1; }});
  CoroutineUtils::Predicate(add('w'), {kNoOwner, [&] { return frames < 2; }});
  SceneObject& owner = SceneObject::New("owner");
  CoroutineUtils::OnPredicateActive(add('!'), {&owner, [] { return false; }});
  owner.Destroy();
  CoroutineUtils::Delay(add('d'), 0.05);
  CoroutineUtils::StopUtilCoroutine(CoroutineUtils::Delay(add('x'), 0));
  CoroutineUtils::OnNextFrame(add('n'));
  CoroutineUtils::OnFrameEnd(add('e'));
  EXPECT_EQ(std::exchange(steps, ""), "pw");
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "wne");
  frames = 1;
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "qwd");
  CoroutineUtils::OnNextFrame(add('n'));
  runner.SetActive(false);
  frames = 2;
  Frames(2);
  EXPECT_EQ(steps, "");
}

TEST_F(MonoSingletonTest, TheIndependentStepIgnoresTheTimeScaleAndLongPauses) {
  Clock::timeScale = 0;
  Frames(1, 0.016);
  EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.016f);
  Frames(1, 2);
  EXPECT_FLOAT_EQ(TimeDelta::Independent(), 0.1f);
}

}  // namespace
