/*
 * Checks the life of components: when their hooks run, what they hear while enabled, how they end,
 * and how scenes, templates and clones fill them in. Witness writes its hooks and calls into one
 * shared text, which Calls returns and empties, so a test compares just what happened since it
 * last asked. Creating, enabling and disabling happen inside the call that causes them, whereas
 * starting, updating and the last hooks of what was destroyed need Frames. Errors thrown in hooks
 * are expected in the log, not in the test.
 */
#include "engine/objects/Component.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Ref.h"
#include "support/EngineTest.h"

namespace {

// Shared by all witnesses, so that the order between different objects can be seen. The fixture
// empties it before a test.
std::string calls;

/// Writes down its hooks.
class Witness : public Component {
 public:
  std::string label;
  int order = 0;
  Handle<Witness> friendly;
  SceneEvent<int> onCount;

  void Count(int number) { calls += label + std::to_string(number) + " "; }
  void Boom() { throw std::runtime_error("boom"); }

 protected:
  void OnCreate() override { calls += "create-" + label + " "; }
  void OnEnable() override { calls += "enable-" + label + " "; }
  void OnStart() override { calls += "start-" + label + " "; }
  void OnUpdate() override { calls += "update-" + label + " "; }
  void OnDisable() override { calls += "disable-" + label + " "; }
  void OnDestroy() override { calls += "destroy-" + label + " "; }
  int Order() const override { return order; }
};
// Publishes these members by name. Scene files, wired events, clones and ClassInfo::Find reach
// them that way.
MEMBERS(Witness, label, order, friendly, onCount, Count, Boom)

class Derived : public Witness {
 public:
  float speed = 1;
};
// Names only what is new here; label, Count and the rest are found through the base.
MEMBERS(Derived, speed)

class ComponentTest : public EngineTest {
 protected:
  ComponentTest() { calls.clear(); }

  std::string Calls() { return std::exchange(calls, ""); }
  Witness& Add(SceneObject& object, std::string label) {
    auto& witness = object.Add<Witness>();
    witness.label = label;
    return witness;
  }
};

TEST_F(ComponentTest, HooksRunInTheirOrderAndInsideTheCallThatCausesThem) {
  SceneObject& root = SceneObject::New("root");
  root.SetActive(false);
  Witness& first = Add(root, "a");
  Add(SceneObject::New("child", root.GetTransform()), "b");
  // An object that isn't active runs no hooks at all, not even OnCreate.
  EXPECT_EQ(Calls(), "");
  root.SetActive(true);
  // The whole tree is created before any of it is enabled, so OnEnable can count on the components
  // below having been created.
  EXPECT_EQ(Calls(), "create-a create-b enable-a enable-b ");
  Frames(2);
  EXPECT_EQ(Calls(), "start-a start-b update-a update-b update-a update-b ");
  first.SetEnabled(false);
  root.SetActive(false);
  root.SetActive(true);
  // Component a was disabled by itself, so switching the root off and on reaches only b. OnStart
  // doesn't run a second time.
  EXPECT_EQ(Calls(), "disable-a disable-b enable-b ");
  Handle<Witness> handle = first;
  root.Destroy();
  // The handle is empty at once, but the last hooks wait for the next frame, in which b is even
  // updated once more. Component a is already disabled and goes straight to OnDestroy.
  EXPECT_FALSE(handle);
  EXPECT_EQ(Calls(), "");
  Frames(1);
  EXPECT_EQ(Calls(), "update-b disable-b destroy-a destroy-b ");
}

struct Castle {
  Bindable<int> level{3};
  Bindable<std::string> name;
  Event<int> attacked;
};

class CastleView : public Component {
 public:
  Castle* castle = nullptr;
  int shown = 0, refreshes = 0, attacks = 0;

 protected:
  void OnEnable() override {
    // Listening to a cell calls the method at once with the present value, so the view needs no
    // separate first update. Listening to two cells together calls Refresh once at the start, not
    // once for each. An event has no value to tell, so it is silent until it is raised.
    Listen(castle->level, &CastleView::ShowLevel);
    Listen(std::tie(castle->level, castle->name), &CastleView::Refresh);
    Listen(castle->attacked, [this](int strength) { attacks += strength; });
  }

 private:
  void ShowLevel(int level) { shown = level; }
  void Refresh() { ++refreshes; }
};

TEST_F(ComponentTest, ListensWhileItIsEnabled) {
  Castle castle;
  SceneObject& object = SceneObject::New("view");
  // OnEnable reads the castle, so the object stays inactive until that pointer has been set.
  object.SetActive(false);
  auto& view = object.Add<CastleView>();
  view.castle = &castle;
  for (int round = 1; round <= 2; ++round) {
    object.SetActive(true);
    EXPECT_EQ(view.shown, castle.level);
    // Enabling and the one change of level add a refresh each. In the first round that makes 1,
    // then 2, and in the second 3, then 4. The level set to 0 in between goes unheard.
    EXPECT_EQ(view.refreshes, 2 * round - 1);
    castle.level = 3 + round;
    castle.attacked(10);
    EXPECT_EQ(view.shown, 3 + round);
    EXPECT_EQ(view.refreshes, 2 * round);
    object.SetActive(false);
    castle.attacked(5);
    castle.level = 0;
    EXPECT_EQ(view.attacks, 10 * round);
    EXPECT_EQ(view.shown, 3 + round);
  }
  // Disabling has removed the view's listeners from the cell, so they don't pile up over the
  // rounds.
  EXPECT_FALSE(castle.level.Changed.HasListeners());
}

TEST_F(ComponentTest, HearsNothingOnceItOrTheCellIsGone) {
  Ref<Castle> castle = New<Castle>();
  // Added before the view is enabled, so it hears of a change first.
  castle->level.Changed += {kNoOwner, [&] {
                              if (castle->level == 0) castle = nullptr;
                            }};
  SceneObject& object = SceneObject::New("view");
  object.SetActive(false);
  auto& view = object.Add<CastleView>();
  view.castle = castle.get();
  object.SetActive(true);
  castle->level = 0;  // the first listener drops the castle before the view hears of it
  EXPECT_FALSE(castle);
  // The view still shows the 3 it got on enabling: the 0 never reached it, because the cell was
  // gone when its turn came.
  EXPECT_EQ(view.shown, 3);

  Castle next;
  // The view is then disabled while it still has subscriptions to the castle that no longer
  // exists, and must cope with that.
  view.castle = &next;
  object.SetActive(false);
  object.SetActive(true);
  view.Destroy();
  // A destroyed component is deaf at once, although its last hooks run only in the frame below.
  next.level = 8;
  EXPECT_EQ(view.shown, 3);
  Frames(1);
}

/// Hides itself at level 0, and enables itself again as often as it may.
class ShyView : public Component {
 public:
  Castle* castle = nullptr;
  int refreshes = 0, returns = 0;

 protected:
  void OnEnable() override {
    // At level 0 this runs during the call to Listen and disables the component while OnEnable is
    // still under way.
    Listen(castle->level, [this](int level) { Object().SetActive(level > 0); });
    Listen(castle->name, &ShyView::Refresh);
    Listen(castle->attacked, &ShyView::Refresh);
  }
  void OnDisable() override {
    // The counter limits how often it comes back; without a limit it could never be disabled.
    if (returns-- > 0) SetEnabled(true);
  }

 private:
  void Refresh() { ++refreshes; }
};

TEST_F(ComponentTest, MayDisableOrEnableItselfWhereItListens) {
  Castle castle;
  castle.level = 0;
  SceneObject& object = SceneObject::New("view");
  object.SetActive(false);
  auto& view = object.Add<ShyView>();
  view.castle = &castle;
  object.SetActive(true);
  EXPECT_FALSE(object.ActiveSelf());
  castle.attacked(1);
  // The two calls to Listen that follow the disabling have no effect: the name doesn't cause its
  // usual first refresh, and the attack isn't heard.
  EXPECT_EQ(view.refreshes, 0);

  castle.level = 1;
  object.SetActive(true);
  view.returns = 1;
  // OnDisable enables the component again before this call returns, so it ends up enabled.
  view.SetEnabled(false);
  EXPECT_TRUE(view.Enabled());
  view.refreshes = 0;
  castle.attacked(1);
  // Exactly one: the old subscriptions are gone, and those made on coming back exist once.
  EXPECT_EQ(view.refreshes, 1);
  EXPECT_TRUE(logged.empty());
}

class Base : public Component {
 protected:
  // Records that the base's hook has run for this component. If an override leaves out the call to
  // its base, the record is missing and an error is logged.
  void OnEnable() override { BaseHookRuns<Base, "OnEnable">(); }
};
class Careful : public Base {
  void OnEnable() override { Base::OnEnable(); }
};
class Forgetful : public Base {
  // The base's hook does run in here, but for another component. The record must not be credited
  // to this one.
  void OnEnable() override { SceneObject::New("another").Add<Careful>(); }
};

TEST_F(ComponentTest, ForgettingTheHookOfABaseIsAnError) {
  SceneObject::New("one").Add<Careful>();
  EXPECT_TRUE(logged.empty());
  SceneObject::New("two").Add<Forgetful>();
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("Forgetful::OnEnable must call that of"), std::string::npos)
      << logged[0];
}

TEST_F(ComponentTest, AnErrorInAHookIsLoggedWithTheObjectsNameAndTheFrameGoesOn) {
  class Broken : public Component {
    // The handle is empty, so following it throws in the middle of the frame.
    void OnUpdate() override { Handle<Witness>()->Count(1); }
  };
  SceneObject::New("fragile").Add<Broken>();
  Add(SceneObject::New("solid"), "s");
  // Drops what was written on creating and enabling, so that only the frame is compared.
  Calls();
  Frames(1);
  EXPECT_EQ(Calls(), "start-s update-s ");
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("fragile"), std::string::npos);
}

TEST_F(ComponentTest, DestroyingWhileHooksRunIsSafe) {
  class Suicidal : public Component {
    void OnUpdate() override {
      Object().Destroy();
      Object().Destroy();
      Destroy();
    }
    // The children are still there in the last hooks, and destroying one that is already going
    // with its parent has no further effect.
    void OnDestroy() override { GetTransform().Child(0).Object().Destroy(); }
  };
  SceneObject& root = SceneObject::New("root");
  Add(SceneObject::New("child", root.GetTransform()), "c");
  root.Add<Suicidal>();
  Handle<SceneObject> handle = root;
  Calls();
  // A second frame shows that no hook comes twice.
  Frames(2);
  EXPECT_FALSE(handle);
  EXPECT_EQ(Calls(), "start-c update-c disable-c destroy-c ");
  EXPECT_TRUE(logged.empty());
}

TEST_F(ComponentTest, WhatIsDestroyedIsWholeInItsLastHooks) {
  class Leaning : public Component {
   public:
    Handle<Witness> witness;

   private:
    // Both hooks use a neighbour that is going at the same time: this one through a handle, the
    // next through a search on the object. From outside, a handle to the object is already empty
    // by then.
    void OnDisable() override { witness->Count(1); }
    void OnDestroy() override { Object().Get<Witness>()->Count(2); }
  };
  SceneObject& menu = SceneObject::New("menu");
  SceneObject& page = SceneObject::New("page", menu.GetTransform());
  Add(page, "w");
  page.Add<Leaning>().witness = page.Get<Witness>();
  Handle<SceneObject> handle = page;
  page.Destroy();
  menu.SetActive(false);  // it is disabled with its last hooks, not now
  SceneObject& other = SceneObject::New("other");
  Add(other, "o");
  other.Add<Leaning>().witness = other.Get<Witness>();
  other.Get<Leaning>()->Destroy();
  EXPECT_FALSE(handle);
  Calls();
  Frames(1);
  // Only the Leaning of the other object was destroyed, so o is updated and lives on. On the page
  // both components are disabled before either is destroyed, which is why w1 comes before
  // destroy-w. There is no update-w, as the menu is inactive.
  EXPECT_EQ(Calls(), "start-o update-o o1 o2 disable-w w1 destroy-w w2 ");
  EXPECT_FALSE(handle);
  EXPECT_TRUE(logged.empty());
}

TEST_F(ComponentTest, SearchesLeaveOutWhatHangsBelowADestroyedObject) {
  SceneObject& page = SceneObject::New("page");
  SceneObject& list = SceneObject::New("list", page.GetTransform());
  SceneObject& row = SceneObject::New("row", list.GetTransform());
  Add(row, "r");
  row.tag = "chosen";
  EXPECT_TRUE(Scenes::FindByTag("chosen"));
  // No frame runs after this, so the searches have to leave the row out at once, although only the
  // list above it was destroyed. That holds even where inactive objects are included.
  list.Destroy();
  EXPECT_FALSE(Scenes::FindByTag("chosen"));
  EXPECT_FALSE(page.Find("row"));
  EXPECT_FALSE(page.GetInChildren<Witness>());
  EXPECT_TRUE(Scenes::FindAll<Witness>(SceneObject::Inactive::Included).empty());
}

TEST_F(ComponentTest, NothingComesBackToLifeInItsLastHooks) {
  class Stubborn : public Component {
    Task Wait() { co_await NextFrame(); }
    // Tries everything that might revive it: switching itself and all objects above it off and on,
    // starting a task that would go on in the next frame, and adding a component.
    void Resist() {
      SetEnabled(false);
      SetEnabled(true);
      for (SceneObject* object = &Object(); object; object = object->ParentObject()) {
        object->SetActive(false);
        object->SetActive(true);
      }
      StartTask(Wait());
      Object().Add<Witness>();
    }
    void OnDisable() override { Resist(); }
    void OnDestroy() override { Resist(); }
  };
  SceneObject& root = SceneObject::New("root");
  root.Add<Stubborn>();
  SceneObject::New("child", root.GetTransform()).Add<Stubborn>();
  SceneObject& survivor = SceneObject::New("survivor");
  // Only the component goes here. Its object is switched off and on by the last hooks and must be
  // active afterwards.
  survivor.Add<Stubborn>().Destroy();
  root.Destroy();
  Frames(3);
  EXPECT_FALSE(Scenes::FindFirst<Stubborn>());
  EXPECT_TRUE(survivor.ActiveInHierarchy());
}

TEST_F(ComponentTest, AnEventSkipsWiredComponentsThatAreGone) {
  WriteContent("scenes/page.json", R"({ "objects": [
    { "name": "page", "components": {"Witness": {"onCount": ["row:Count"]}},
      "children": [{"name": "row", "components": {"Derived": {"label": "row"}}}] }]})");
  ASSERT_EQ(Load("page"), "");
  // The event is raised before the next frame, so it has to skip the component while its last
  // hooks are still to come.
  Scenes::FindFirst<Derived>()->Destroy();
  Calls();
  Scenes::FindFirst<Witness>()->onCount(1);
  EXPECT_EQ(Calls(), "");
}

TEST_F(ComponentTest, ACloneTakesOverPublishedFieldsAndItsOwnReferences) {
  SceneObject& original = SceneObject::New("row");
  Witness& outside = Add(SceneObject::New("outside"), "o");
  Witness& child = Add(SceneObject::New("child", original.GetTransform()), "c");
  auto& derived = original.Add<Derived>();
  derived.speed = 3;
  derived.label = "d";
  derived.friendly = child;
  // One reference points into the tree that is cloned and one out of it, and the two are treated
  // differently.
  child.friendly = outside;
  derived.SetEnabled(false);
  original.GetTransform().SetLocalPosition({1, 2, 3});

  SceneObject& clone = SceneObject::Clone(original, outside.GetTransform());
  auto copy = clone.Get<Derived>();
  EXPECT_FALSE(copy->Enabled());
  EXPECT_EQ(copy->speed, 3);
  EXPECT_EQ(copy->label, "d");
  // The clone's reference leads to its own child, at the same place in the tree as in the
  // original. The child's reference to something outside the tree is kept as it is.
  EXPECT_EQ(copy->friendly, clone.GetInChildren<Witness>()->friendly == nullptr
                                ? nullptr
                                : clone.GetTransform().Child(0).Object().Get<Witness>());
  EXPECT_NE(copy->friendly, derived.friendly);
  EXPECT_EQ(copy->friendly->friendly, &outside);
  EXPECT_EQ(clone.GetTransform().LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(clone.name, "row");
}

TEST_F(ComponentTest, MembersAreFoundByNameThroughBases) {
  SceneObject& object = SceneObject::New("object");
  auto& derived = object.Add<Derived>();
  // The cast gives the address of the whole object, from which the members of its bases are found
  // as well.
  void* self = dynamic_cast<void*>(&derived);
  FoundMember label = ClassInfo::Find(typeid(Derived), "label");
  const FieldType& text = *label.member->field;
  // The value is first turned into the form the field stores, then assigned. A value of the wrong
  // type is refused in the first step with bad_any_cast, as the last check shows.
  text.assign(label.Address(self), text.inside(std::string("x")));
  ClassInfo::Find(typeid(Derived), "Count").Call(self, 5);
  // The hooks have written to the same text, so the call is searched for instead of compared with
  // the whole.
  EXPECT_NE(Calls().find("x5 "), std::string::npos);
  ClassInfo::Find(typeid(Derived), "SetEnabled").Call(self, false);
  EXPECT_FALSE(derived.Enabled());
  EXPECT_FALSE(ClassInfo::Find(typeid(Derived), "nothing"));
  EXPECT_THROW(text.inside(5), std::bad_any_cast);
}

TEST_F(ComponentTest, ScenesFillInFieldsReferencesTemplatesAndEvents) {
  WriteContent("templates/row.json", R"({
    "name": "row", "rect": {"sizeDelta": [200, 40]},
    "components": {"Witness": {"label": "template", "friendly": "inner:Witness"}},
    "children": [{"name": "inner", "components": {"Derived": {"label": "inner"}}}] })");
  WriteContent("scenes/page.json", R"({ "objects": [  // comments are allowed
    { "name": "page", "components": {"Derived": {
        "speed": 2.5, "label": "page", "friendly": "list/row:Witness",
        "onCount": ["row:Count", {"call": "inner:Witness.Count", "with": 9}]} },
      "children": [
        { "name": "list", "rect": {"fill": [10, 10, 10, 10]}, "children": [
          { "template": "row", "set": {"inner:Witness.label": "changed"} } ] } ] } ] })");
  // The template's own reference asks for a Witness and gets the inner Derived, as a derived class
  // will do. The value under "set" is applied to this copy of the template, replacing "inner" with
  // "changed".
  ASSERT_EQ(Load("page"), "");
  auto page = Scenes::FindFirst<Derived>();
  EXPECT_EQ(page->speed, 2.5f);
  EXPECT_EQ(page->friendly->label, "template");
  EXPECT_EQ(page->friendly->friendly->label, "changed");
  Calls();
  page->onCount(7);
  // The first entry passes on the number of the event, 7, while the second ignores it and passes
  // the 9 from its "with".
  EXPECT_EQ(Calls(), "template7 changed9 ");
}

class Display : public Component {
 public:
  std::string shown;
  void Show(const std::string& text) { shown += text + " "; }
  void Measure(double length) { shown += ToText(length / 2) + " "; }
};
MEMBERS(Display, Show, Measure)

TEST_F(ComponentTest, WiredOperationsTakeNumbersInTheirOwnForm) {
  WriteContent("scenes/page.json", R"({"objects": [{"name": "page", "components": {"Display": {},
      "Witness": {"onCount": ["Display.Show", "Display.Measure", "Witness.Count"]}}}]})");
  ASSERT_EQ(Load("page"), "");
  Scenes::FindFirst<Witness>()->onCount(7);
  // The same int arrives as the text "7" for Show and as the double 7.0 for Measure, which halves
  // it. The third entry takes it unchanged.
  EXPECT_EQ(Scenes::FindFirst<Display>()->shown, "7 3.5 ");
}

// The messages give the path to the field, counting entries of a list from 0. SetActive takes a
// bool, which the event's int can't supply, so it asks for "with". The large number doesn't fit an
// int. The last case leaves its braces open, so the file fails before any object is read.
TEST_F(ComponentTest, AMistakeInASceneNamesTheFileTheObjectAndTheField) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Derived": {"speed": "fast"}})",
       "page/child.components.Derived.speed: expected a number"},
      {R"({"Derived": {"sped": 1}})", "page/child.components.Derived.sped: there is no such field"},
      {R"({"Derivd": {}})", "page/child.components.Derivd: there is no component class"},
      {R"({"Witness": {"friendly": "nobody"}})", "friendly: there is no object \"nobody\""},
      {R"({"Witness": {"onCount": ["page:Shout"]}})",
       "onCount[0]: \"page:Shout\" names no published"},
      {R"({"Witness": {"onCount": ["page:SetActive"]}})",
       "onCount[0]: \"page:SetActive\" needs \"with\": a bool"},
      {R"({"Witness": {"order": 99999999999}})", "order: expected a number from"},
      {R"({"Witness": {)", "parse error at line"},
  };
  for (const auto& [components, message] : cases) {
    WriteContent("scenes/bad.json", std::string(R"({"objects": [{"name": "page", "children": [
      {"name": "child", "components": )") +
                                        components + "}]}]}");
    std::string error = Load("bad");
    EXPECT_NE(error.find(message), std::string::npos) << error;
    EXPECT_NE(error.find("bad.json"), std::string::npos) << error;
    // A scene that failed to load isn't left behind half built.
    EXPECT_FALSE(Scenes::Find("bad"));
  }
}

}  // namespace
