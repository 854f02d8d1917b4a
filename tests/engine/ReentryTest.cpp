// Whatever may happen inside a hook, a listener or a task's step, in any order.
#include <random>

#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "support/EngineTest.h"

namespace {

// Every choice comes from this one generator, so a seed replays the same run.
std::mt19937 dice;
// Acts set off hooks that act again; this shared budget ends the chain. Below zero, Meddle does
// nothing.
int actsLeft = 0;
Global<Event<>> raised;

// The number of sides must be above zero, as it divides.
int Roll(int sides) { return int(dice() % unsigned(sides)); }

/// Does something to a random object whenever it is called.
class Meddler : public Component {
 public:
  Handle<Meddler> friendly;
  SceneEvent<> onMeddle;

  void Meddle() {
    if (--actsLeft < 0) return;
    auto all = Scenes::FindAll<Transform>(SceneObject::Inactive::Included);
    if (all.empty()) return;
    // Handles rather than references, because an act can destroy either object while it runs. Both
    // may be the same one, which asks for an object to hang below itself.
    Handle<Transform> one = all[std::size_t(Roll(int(all.size())))];
    Handle<Transform> other = all[std::size_t(Roll(int(all.size())))];
    try {
      Act(one->Object(), other);
    } catch (const std::exception&) {
      // It can't hang below itself, and the like.
    }
  }

 protected:
  void OnCreate() override { Meddle(); }
  void OnEnable() override {
    // Registered before meddling, since Meddle may switch this component off at once; OnDisable
    // must then find something to take back.
    raised += {this, &Meddler::Meddle};
    Meddle();
  }
  void OnStart() override { Meddle(); }
  void OnUpdate() override { Meddle(); }
  void OnLateUpdate() override { Meddle(); }
  void OnDisable() override {
    raised -= {this, &Meddler::Meddle};
    Meddle();
  }
  void OnDestroy() override { Meddle(); }

 private:
  Task Work() {
    Meddle();
    co_await (Roll(2) ? NextFrame() : EndOfFrame());
    Meddle();
    // The comma runs Meddle at every check and then ends the wait with a chance of one in two.
    co_await Until([this] { return Meddle(), Roll(2) == 0; });
    Meddle();
  }

  void Act(SceneObject& object, Handle<Transform> other) {
    Handle<Meddler> meddler = object.Get<Meddler>();
    // Doubled cases come up twice as often; the default is 14 alone and replaces the page while
    // its own hooks may be running.
    switch (Roll(15)) {
      case 0:
        return object.Destroy();
      case 1:
        return meddler->Destroy();
      case 2:
      case 3:
        return object.SetActive(!object.ActiveSelf());
      case 4:
        return meddler->SetEnabled(!meddler->Enabled());
      case 5:
      case 6:
        return object.GetTransform().SetParent(other);
      case 7:
        return object.GetTransform().SetParent({});
      case 8:
        return object.GetTransform().SetSiblingIndex(Roll(3));
      case 9:
        SceneObject::Clone(object, other);
        return;
      case 10:
        SceneObject::New("new", other).Add<Meddler>().friendly = meddler;
        return;
      case 11:
        meddler->StartTask(meddler->Work());
        return;
      case 12:
        return meddler->StopAllTasks();
      case 13:
        raised();
        return meddler->onMeddle();
      default:
        Scenes::Unload("page");
        Scenes::Load("page");
    }
  }
};
// The scene text below refers to these members by name.
MEMBERS(Meddler, friendly, onMeddle, Meddle)

class ReentryTest : public EngineTest, public testing::WithParamInterface<unsigned> {};

// The sanitizers look for what goes wrong.
TEST_P(ReentryTest, NothingThatHooksDoBreaksTheFrame) {
  WriteContent("scenes/page.json", R"({"objects": [
    {"name": "root", "components": {"Meddler": {"friendly": "child", "onMeddle": ["child:Meddle"]}},
     "children": [{"name": "child", "components": {"Meddler": {}}}]}]})");
  dice.seed(GetParam());
  for (int frame = 0; frame < 150; ++frame) {
    // Keeps the scene from dying out.
    if (Scenes::FindAll<Meddler>().size() < 5) SceneObject::New("fresh").Add<Meddler>();
    // Above 150 objects the hooks are silenced and about half the objects removed; otherwise a
    // frame has 40 acts.
    actsLeft = Scenes::FindAll<Transform>().size() > 150 ? 0 : 40;
    if (actsLeft == 0) {
      for (const auto& one : Scenes::FindAll<Transform>()) {
        if (one && Roll(2)) one->Object().Destroy();
      }
    }
    Frames(1);
  }
  // A fresh budget lets the hooks that run during the teardown meddle as well.
  actsLeft = 1000;
  ResetProcess();
  EXPECT_FALSE(Scenes::FindFirst<Meddler>());
}
INSTANTIATE_TEST_SUITE_P(, ReentryTest, testing::Range(0u, 5u));

}  // namespace
