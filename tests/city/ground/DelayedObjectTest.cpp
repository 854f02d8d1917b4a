/*
 * Queues signs at three places under a camera and checks when the population manager lets them
 * appear. A sign's callback appends the number of its place to `heard`, so that string holds the
 * order of appearance. The tests count frames: the manager waits before the first sign, then shows
 * one a frame, and sets "done" active once its queue is worked off.
 */
#include "city/ground/CityDelayedPopulationManager.h"

#include "engine/world/Camera.h"
#include "net/SessionEvents.h"
#include "support/WidgetTest.h"
#include "ui/cameras/GameCamera.h"
#include "views/context/ContextUIManager.h"

namespace {

/// A camera over three places of the ground, the first of which it looks at.
class DelayedObjectTest : public WidgetTest {
 protected:
  DelayedObjectTest() {
    Show(R"({"name": "manager", "rect": {}, "components": {"ContextUIManager": {},
        "CityDelayedPopulationManager": {"InitialDelaySeconds": 0.1,
          "OnProcessedQueueComplete": [{"call": "done:SetActive", "with": true}]}}},
      {"name": "done", "rect": {}, "active": false}, {"name": "sign", "rect": {}})");
    SceneObject& eye = SceneObject::New("eye");
    eye.GetTransform().SetPosition({0, 10, 0});
    eye.GetTransform().SetRotation(Quaternion::Euler({90, 0, 0}));
    eye.Add<Camera>().orthographic = true;
    eye.Add<GameCamera>();
    for (int i = 0; i < 3; ++i) {
      places[i] = SceneObject::New("place").GetTransform();
      places[i]->SetPosition({float(i), 0, 0});
    }
  }
  void Queue(int place, bool highPriority = true) {
    signs[place].Queue(Named("sign"), places[place],
                       {&The<ContextUIManager>("manager"),
                        [this, place](SceneObject&) { heard += std::to_string(place); }},
                       highPriority);
  }

  Handle<Transform> places[3];
  DelayedObject signs[3];
};

// The places lie 0, 1 and 2 units from the point the camera looks at. Place 1 overtakes place 2
// because it is nearer, though it was queued later. Place 0 is nearest of all but has no high
// priority, so it comes last: "120".
TEST_F(DelayedObjectTest, WhatIsInTheMiddleOfTheScreenComesFirstAndOneThingAFrame) {
  Queue(0, false);  // can wait
  Queue(2);
  Queue(1);
  Frames(2);
  EXPECT_EQ(heard, "") << "the first waits for a while";
  Frames(2);
  EXPECT_EQ(heard, "1");
  Frames(1);
  EXPECT_EQ(heard, "12");
  Frames(2);
  EXPECT_EQ(heard, "120");
  EXPECT_TRUE(Named("done").ActiveSelf());
}

TEST_F(DelayedObjectTest, WhatIsNoLongerWantedNeverAppears) {
  Queue(0);
  Queue(1);
  Queue(2);
  // There are two ways to drop out, withdrawing the sign or destroying the place where it would
  // stand. The queue must still count as complete afterwards.
  signs[0].Remove();
  places[1]->Object().Destroy();
  Frames(10);
  EXPECT_EQ(heard, "2");
  EXPECT_TRUE(Named("done").ActiveSelf());
  EXPECT_FALSE(signs[0] || signs[1]);
  // A withdrawn sign can be queued again. It appears within two frames, since the wait at the
  // start isn't repeated.
  Queue(0);
  Frames(2);
  EXPECT_EQ(heard, "20");
}

TEST_F(DelayedObjectTest, ATutorialKeepsTheCityBareUntilTheSessionEnds) {
  Queue(0);
  // The stop holds back what is already queued as well as what is queued later, and loses neither.
  CityDelayedPopulationManager::CanProcessQueue(false);
  Queue(1);
  Frames(10);
  EXPECT_EQ(heard, "");
  SessionEvents::_onShutdown();
  Frames(10);
  EXPECT_EQ(heard, "01");
}

TEST_F(DelayedObjectTest, AnErrorKeepsNothingElseFromAppearing) {
  signs[0].Queue(Named("sign"), places[0],
                 {kNoOwner, [](SceneObject&) { throw std::runtime_error("broken"); }});
  Queue(1);
  Frames(10);
  EXPECT_EQ(heard, "1");
  // The exception leaves the callback halfway, yet selection must not stay suppressed after it.
  EXPECT_FALSE(ContextUIManager::Instance->SelectionSuppressed);
}

}  // namespace
