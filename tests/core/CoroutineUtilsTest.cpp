/*
 * Starts one coroutine of each kind and records in `steps` which letters were added, frame by
 * frame. The actions run on the active "runner" object, and the `frames` counter, set by hand,
 * switches the predicates.
 */
#include "core/CoroutineUtils.h"

#include "engine/objects/SceneObject.h"
#include "support/EngineTest.h"

namespace {

class CoroutineUtilsTest : public EngineTest {};

TEST_F(CoroutineUtilsTest, ActionsRunWhenTheirTimeComes) {
  SceneObject& runner = SceneObject::New("runner");
  runner.Add<CoroutineUtils>();
  std::string steps;
  int frames = 0;
  auto add = [&](char c) { return CoroutineUtils::Action{kNoOwner, [&steps, c] { steps += c; }}; };
  CoroutineUtils::OnPredicateActive(add('p'), {kNoOwner, [] { return true; }});
  CoroutineUtils::OnPredicateActive(add('q'), {kNoOwner, [&] { return frames == 1; }});
  CoroutineUtils::Predicate(add('w'), {kNoOwner, [&] { return frames < 2; }});
  SceneObject& owner = SceneObject::New("owner");
  // '!' must not appear: its predicate is false, and losing its owner must not count as
  // fulfilment.
  CoroutineUtils::OnPredicateActive(add('!'), {&owner, [] { return false; }});
  owner.Destroy();
  CoroutineUtils::Delay(add('d'), 0.05);
  CoroutineUtils::StopUtilCoroutine(CoroutineUtils::Delay(add('x'), 0));
  CoroutineUtils::OnNextFrame(add('n'));
  CoroutineUtils::OnFrameEnd(add('e'));
  // 'p' and 'w' run at once, as their predicates already hold.
  EXPECT_EQ(std::exchange(steps, ""), "pw");
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "wne");
  frames = 1;
  Frames(1);
  EXPECT_EQ(std::exchange(steps, ""), "qwd");
  CoroutineUtils::OnNextFrame(add('n'));
  // Actions rest with their inactive runner, so the pending 'n' isn't run.
  runner.SetActive(false);
  frames = 2;
  Frames(2);
  EXPECT_EQ(steps, "");
}

}  // namespace
