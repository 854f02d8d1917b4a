/*
 * Runs the scene helpers against small scenes built in code: tree walks, screen rectangles, a
 * component pool, named events, an animator handler and a slider's starting value. The fixture
 * joins object names into one string, so that a single comparison checks both the members and
 * their order. Work that the engine puts off, such as destruction or animation, is observed by
 * letting Frames pass between an action and its check.
 */
#include <gmock/gmock.h>

#include "core/scenes/AnimatorHandler.h"
#include "core/scenes/EventListener.h"
#include "core/scenes/EventTrigger.h"
#include "core/scenes/GameObjectPool.h"
#include "core/scenes/ObjectUtils.h"
#include "core/scenes/SliderStartingValue.h"
#include "core/scenes/TransformUtils.h"
#include "engine/content/Assets.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/RectTransform.h"
#include "engine/widgets/Slider.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "support/EngineTest.h"

namespace {

using testing::ElementsAre;

class SceneHelpersTest : public EngineTest {
 protected:
  static std::string Names(const std::vector<Transform*>& all) {
    std::string names;
    for (Transform* one : all) names += one->Name();
    return names;
  }
  static std::string Children(const SceneObject& object) {
    std::string names;
    for (int i = 0; i < object.GetTransform().ChildCount(); ++i) {
      names += object.GetTransform().Child(i).Name();
    }
    return names;
  }
  /// "r" with "c", "a" and "b" below; "d" is below "a", which is inactive, and "e" below "b".
  SceneObject& Tree() {
    SceneObject& root = SceneObject::New("r");
    SceneObject::New("c", root.GetTransform());
    SceneObject& a = SceneObject::New("a", root.GetTransform());
    SceneObject& b = SceneObject::New("b", root.GetTransform());
    SceneObject::New("d", a.GetTransform());
    SceneObject::New("e", b.GetTransform());
    a.SetActive(false);
    return root;
  }
};

TEST_F(SceneHelpersTest, WalksAndSortsWhatIsBelow) {
  SceneObject& root = Tree();
  std::vector<Transform*> below;
  ObjectUtils::GetAllChildren_LeafFirst(root.GetTransform(), below);
  // What is below an object comes before the object itself: c has nothing below, then d before a,
  // and e before b. The inactive a does not stop this walk.
  EXPECT_EQ(Names(below), "cdaeb");
  std::string seen;
  auto see = [&](SceneObject& object) { seen += object.name; };
  ObjectUtils::ActionForEachChildAtDepth(root.GetTransform(), 0, see);
  ObjectUtils::ActionForEachChildAtDepth(root.GetTransform(), 1, see);
  // Depth 0 adds "cab" and depth 1 adds just "e". The inactive a is visited itself, but the walk
  // does not go down through it to d.
  EXPECT_EQ(seen, "cabe");

  ObjectUtils::SortChildrenByName(root.GetTransform());
  EXPECT_EQ(Children(root), "abc");
  ObjectUtils::SetLayerRecursively(root, 5);
  // Unlike the walk by depth, setting the layer does reach d below the inactive a.
  EXPECT_EQ(root.Find("d")->layer, 5);
  ObjectUtils::SetChildrenActive(root, false);
  EXPECT_FALSE(root.Find("b")->ActiveSelf());
  // Just the direct children are switched. The object e keeps its own flag, although its parent b
  // is now off.
  EXPECT_TRUE(root.Find("e")->ActiveSelf());
  ObjectUtils::DestroyChildren(root);
  // Destroyed children stay listed until the frame ends, so code that counts them right after the
  // call still finds three.
  EXPECT_EQ(Children(root), "abc");
  Frames(1);
  EXPECT_EQ(Children(root), "");
}

TEST_F(SceneHelpersTest, TellsWhereAWidgetIsOnTheScreen) {
  Screen::size = Vector2{200, 100};
  Camera& camera = SceneObject::New("camera").Add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 50;
  SceneObject& widget = SceneObject::NewRect("widget");
  static_cast<RectTransform&>(widget.GetTransform()).SetSize({20, 10});
  TransformUtils::ResetTransformToIdentity(widget.GetTransform());
  // The view is 2 * 50 = 100 units high on a screen of 100 pixels, so one unit is one pixel. The
  // widget is centred at (100, 50), and taking off half of 20 by 10 gives the corner (90, 45).
  EXPECT_EQ(TransformUtils::CalculateScreenRect(widget.GetTransform(), camera),
            (Rect{90, 45, 20, 10}));
  // A transform that is no RectTransform has no size to project and gives an empty rectangle.
  EXPECT_EQ(TransformUtils::CalculateScreenRect(camera.GetTransform(), camera), Rect{});
}

class Spark : public Component {};
MEMBERS(Spark)

TEST_F(SceneHelpersTest, APoolHandsOutWhatCameBackLast) {
  SceneObject& holder = SceneObject::New("pool");
  SceneObject& elsewhere = SceneObject::New("elsewhere");
  Spark& prefab = SceneObject::New("spark").Add<Spark>();
  // Two objects are made in advance. The third one taken below finds the pool empty and makes it
  // grow to three.
  ComponentPool<Spark> pool("sparks", holder.GetTransform(), prefab, 2);
  auto counts = [&] { return std::pair(pool.CountCreated(), pool.CountInUse()); };
  EXPECT_EQ(counts(), std::pair(2, 0));

  Spark& first = pool.TakeFromPool();
  pool.TakeFromPool();
  Spark& third = pool.TakeFromPool();
  EXPECT_EQ(third.Name(), "spark");
  EXPECT_EQ(counts(), std::pair(3, 3));
  first.GetTransform().SetParent(elsewhere.GetTransform());
  pool.ReturnToPool(third);
  pool.ReturnToPool(first);
  EXPECT_EQ(counts(), std::pair(3, 1));
  // The last one returned is the first one handed out, even though it had been moved below another
  // parent while in use.
  EXPECT_EQ(&pool.TakeFromPool(), &first);

  pool.ReturnToPool(first);
  // The second return is logged and otherwise ignored. If it were stored again, the next two takes
  // would hand the same object to two users.
  pool.ReturnToPool(first);
  EXPECT_EQ(counts(), std::pair(3, 1));
  EXPECT_EQ(&pool.TakeFromPool(), &first);
  EXPECT_EQ(&pool.TakeFromPool(), &third) << "nobody shares an object";
  pool.ReturnToPool(third);
  pool.ReturnToPool(first);
  // Moving a pooled object away from the holder marks it as used by somebody. The next take logs
  // this, skips it and goes on to the third.
  first.GetTransform().SetParent(elsewhere.GetTransform());
  EXPECT_EQ(&pool.TakeFromPool(), &third);
  EXPECT_THAT(logged, ElementsAre(testing::HasSubstr("came back to its pool twice"),
                                  testing::HasSubstr("object already in use!")));

  pool.ReturnToPool(third);
  pool.CleanPool();
  // Cleaning drops the one free object, the third, from the created count: 3 - 1 = 2. The two left
  // are the second, still in use, and the first, which was taken away by hand.
  EXPECT_EQ(counts(), std::pair(2, 2));
  Frames(1);
  EXPECT_EQ(Children(holder), "spark");
}

TEST_F(SceneHelpersTest, EventsReachTheirListenersByName) {
  SceneObject& object = SceneObject::New("object");
  auto& listener = object.Add<EventListener>();
  int heard = 0;
  listener.onEvent += {kNoOwner, [&] { ++heard; }};
  // The name is changed while the listener is off, so what counts is the name it has when it is
  // turned on again.
  listener.SetEnabled(false);
  listener.EventName = "opened";
  listener.SetEnabled(true);

  auto& trigger = object.Add<EventBoolTrigger>();
  trigger.EventTrueName = "opened";
  // No event is named for false, so nothing is sent. The next line shows that event names are
  // matched by case.
  trigger.Invoke(false);
  EventManager::TriggerEvent("Opened");
  EXPECT_EQ(heard, 0);
  trigger.Invoke(true);
  EXPECT_EQ(heard, 1);
  object.SetActive(false);
  trigger.Invoke(true);
  EXPECT_EQ(heard, 1);
}

TEST_F(SceneHelpersTest, AnAnimatorRestsAtTheEndOfItsState) {
  WriteContent("animations/door.json", R"({"states": {
      "closed": {"length": 1}, "open": {"length": 1}}})");
  SceneObject& door = SceneObject::New("door");
  auto& animator = door.Add<Animator>();
  animator.controller = Assets::Find<AnimatorController>("door");
  auto& handler = door.Add<AnimatorHandler>();
  handler.animator = &animator;

  handler.PlayAnimationState("open");
  Frames(5, 0.1);
  EXPECT_TRUE(animator.Enabled());
  Frames(10, 0.1);
  EXPECT_FALSE(animator.Enabled());
  // The animator already rests at the end of "open", so asking for that state again does not wake
  // it.
  handler.PlayAnimationState("open");
  EXPECT_FALSE(animator.Enabled());
  handler.PlayAnimationId(CRCUtils::GenerateInt("CLOSED"));
  EXPECT_TRUE(animator.Enabled());
  // This request comes before a frame has passed, and it must win over the one for the other
  // state.
  handler.PlayAnimationState("open");  // after all
  Frames(15, 0.1);
  EXPECT_FALSE(animator.Enabled());
  EXPECT_EQ(animator.State().name, "open");
}

TEST_F(SceneHelpersTest, ASliderStartsWhereTheSceneWantsIt) {
  SceneObject& object = SceneObject::NewRect("slider");
  auto& slider = object.Add<Slider>();
  slider.minimum = 10;
  slider.maximum = 30;
  std::vector<float> heard;
  slider.onValueChanged += {kNoOwner, [&](float value) { heard.push_back(value); }};
  // The object is off while the component is added, so both fields are set before it is first
  // enabled.
  object.SetActive(false);
  auto& start = object.Add<SliderStartingValue>();
  start.onEnable = true;
  start.normalisedValue = 0.25f;
  object.SetActive(true);
  heard.clear();
  Frames(1);
  // A quarter of the way from 10 to 30 is 10 + 0.25 * 20 = 15. Listeners hear that value twice
  // during the frame, after the calls made on activation were cleared.
  EXPECT_EQ(*slider.value, 15);
  EXPECT_THAT(heard, ElementsAre(15, 15));
}

}  // namespace
