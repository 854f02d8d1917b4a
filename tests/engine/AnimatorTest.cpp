/*
 * Tests how animators place, advance and leave their states, by watching the fields of a small
 * component. Make writes a controller as JSON and builds an object with a Lamp and an Animator,
 * and a child with a Lantern; a test then plays states and moves time with Advance or with whole
 * frames. Play and PlayAt choose the next state, the first step after them shows it at its
 * starting time, and later steps move it on. Step drives an animator as a timeline entry does,
 * leaving its speed at 0 between its own steps.
 */
#include "engine/animation/Animator.h"

#include <gmock/gmock.h>

#include <limits>

#include "engine/content/Assets.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/values/EnumInfo.h"
#include "support/EngineTest.h"

namespace {

/// What the animations of these tests change and call.
class Lamp : public Component {
 public:
  enum class Mood { Calm, Wild };
  // The lamp's own value, which differs from what the tracks write. A state without a brightness
  // track has to bring back this 7.
  float brightness = 7;
  Property<Colour> colour{this};
  Mood mood{};
  // Gathers the calls of events in order, each followed by a space, so that one string shows which
  // came and when.
  std::string heard;

  void Say(const std::string& text) { heard += text + " "; }
  void Ring() { heard += "ring "; }
  void SetMood(Mood next) { mood = next; }
  void Fail() { throw std::runtime_error("burnt out"); }
  void Break() { Object().Destroy(); }
};
MEMBERS(Lamp, brightness, colour, mood, Say, Ring, SetMood, Fail, Break)
ENUM_MEMBERS(Lamp::Mood, Calm, Wild)

struct Hanging {
  virtual ~Hanging() = default;
  // Data in the first base moves the Lamp part away from the start of a Lantern, so a pointer to
  // the one can't simply be taken for the other.
  int height = 3;
};
/// Its lamp lies behind another base, and animations name it by that.
class Lantern : public Hanging, public Lamp {};
MEMBERS(Lantern)

constexpr float kNoNumber = std::numeric_limits<float>::quiet_NaN();

class AnimatorTest : public EngineTest {
 protected:
  /// An animator with those states on an object with a lamp, and another lamp below.
  Animator& Make(const std::string& states, const std::string& triggers = "{}") {
    // The file's name is what Assets::Find asks for below, so it has to be written before the
    // controller is looked up.
    WriteContent("animations/lamp.json",
                 "{\"states\": {" + states + "}, \"triggers\": " + triggers + "}");
    object = &SceneObject::New("object");
    lamp = &object->Add<Lamp>();
    below = &SceneObject::New("below", object->GetTransform());
    below->Add<Lantern>();
    Animator& animator = object->Add<Animator>();
    animator.controller = Assets::Find<AnimatorController>("lamp");
    return animator;
  }
  std::string ErrorOf(const std::string& states) {
    WriteContent("animations/bad.json", "{\"states\": {" + states + "}}");
    try {
      Assets::Find<AnimatorController>("bad");
    } catch (const ContentError& error) {
      return error.what();
    }
    // An empty text means that the file loaded without complaint, which fails a test that looks
    // for a mistake in it.
    return "";
  }

  // These three are null until Make has run.
  SceneObject* object = nullptr;
  SceneObject* below = nullptr;
  Lamp* lamp = nullptr;
};

// The first state, dark, has no tracks and is the one an animator begins in. Brightness rises by
// 100 a second in glow and blink, so a value tells the time. The speed of -2 makes fade run glow
// backwards in half its time: it lasts 0.5 seconds and falls from 100 to 0.
constexpr const char* kStates = R"(
  "dark": {},
  "glow": {"tracks": {"Lamp.brightness": [[0, 0], [1, 100]]}},
  "blink": {"loops": true, "length": 2, "tracks": {"Lamp.brightness": [[0, 0], [2, 200]]}},
  "fade": {"like": "glow", "speed": -2})";

TEST_F(AnimatorTest, StatesWriteTheFieldsThatTheyName) {
  Animator& animator = Make(R"("all": {"tracks": {
    "Lamp.colour": [[0, "#000000"], [1, "#ff0000"]],
    "Lamp.mood": [[0, "Calm"], [0.5, "Wild"]],
    "position": [[0, [0, 0, 0], "Flat"], [1, [8, 0, 0], "Flat"]],
    "rotation": [[0, [0, 0, 0]], [1, [0, 0, 720]]],
    "below:active": [[0, true], [0.5, false]],
    "below:Lamp.enabled": [[0, false]],
    "below:Lamp.brightness": [[0, 1]],
    "missing:Lamp.brightness": [[0, 1]]}})");
  // A step of 0 is enough to place the state and write the first keys. The track for the missing
  // object is passed over without a line in the log.
  animator.Advance(0);
  EXPECT_TRUE(below->ActiveSelf());
  EXPECT_FALSE(below->Get<Lamp>()->Enabled());
  EXPECT_EQ(below->Get<Lamp>()->brightness, 1);
  // An eighth of the way, colours and angles are in proportion: red is 0.125 and the angle 720 *
  // 0.125 = 90. The mood can't be mixed, so it stays Calm until its key at 0.5. The flat keys hold
  // x below 0.5, where a straight line would give 8 * 0.125 = 1.
  animator.Advance(0.125f);
  EXPECT_EQ(lamp->colour->r, 0.125f);
  EXPECT_EQ(lamp->mood, Lamp::Mood::Calm);
  EXPECT_LT(object->GetTransform().LocalPosition().x, 0.5f) << "it starts slowly";
  EXPECT_NEAR(object->GetTransform().LocalRotation().EulerAngles().z, 90, 0.01f) << "two turns";
  animator.Advance(0.375f);
  // An eased curve between flat keys is symmetric, so halfway in time is halfway from 0 to 8.
  EXPECT_FLOAT_EQ(object->GetTransform().LocalPosition().x, 4);
  EXPECT_EQ(lamp->mood, Lamp::Mood::Wild);
  EXPECT_FALSE(below->ActiveSelf());
  EXPECT_TRUE(logged.empty());
}

// The ways in which a replay places, freezes and moves on animators, all within one frame.
TEST_F(AnimatorTest, ItCanBePlacedAtOnceAnywhere) {
  Animator& animator = Make(kStates);
  // Times are in lengths of the state, not in seconds: 0.25 of blink is 0.5 seconds and gives 50,
  // and 2.25 shows the same pose but keeps its count of rounds. At 0.25, fade has run backwards to
  // 0.75 of glow, hence 75. Times below 0, NaN and infinity begin at 0.
  struct Case {
    const char* state;
    float at, advance;
    float brightness, time;
  } cases[] = {
      {"glow", 0.4f, 0, 40, 0.4f},
      {"glow", 0.4f, 0.4f, 40, 0.4f},  // the first step only places it
      {"glow", 1, 0, 100, 1},
      {"glow", 3, 5, 100, 3},
      {"glow", -0.03f, -0.03f, 0, 0},
      {"glow", kNoNumber, kNoNumber, 0, 0},
      {"glow", std::numeric_limits<float>::infinity(), -1, 0, 0},
      {"blink", 0.25f, 0, 50, 0.25f},
      {"blink", 2.25f, 0, 50, 2.25f},
      {"fade", 0.25f, 0, 75, 0.25f},
      {"dark", 0.5f, 0, 7, 0.5f},  // what the others changed is as it was
  };
  for (const Case& c : cases) {
    animator.speed = 1;
    animator.PlayAt(AnimatorState::Hash(c.state), c.at);
    // PlayAt has only chosen the state so far; the step that follows shows it and ends the
    // transition.
    EXPECT_TRUE(animator.InTransition());
    animator.Advance(c.advance);
    animator.speed = 0;
    EXPECT_FALSE(animator.InTransition());
    EXPECT_EQ(animator.State().name, c.state);
    EXPECT_FLOAT_EQ(lamp->brightness, c.brightness) << c.state << c.at;
    EXPECT_FLOAT_EQ(animator.NormalisedTime(), c.time) << c.state << c.at;
  }
}

/// One entry of a timeline that plays an animator's state, as a replay steps it.
struct Step {
  Animator& animator;
  int state;
  float length;
  int before = 0;

  void Enter(float elapsed) {
    // Kept for Revert, and therefore read before PlayAt puts another state in its place.
    before = animator.State().hash;
    animator.speed = 1;
    // Turns seconds into a share of the length, at most 1: 0.375 of 0.5 seconds becomes 0.75. With
    // a length of 0 this is 0 times infinity, which is NaN, and PlayAt takes that as the
    // beginning.
    animator.PlayAt(state, std::min(elapsed, length) * (1 / std::max(0.f, length)));
    // The first step after PlayAt places the state and adds no time, so elapsed isn't counted
    // twice.
    animator.Advance(elapsed);
    animator.speed = 0;
  }
  bool Update(float seconds) {
    animator.speed = 1;
    animator.Advance(seconds);
    animator.speed = 0;
    // A looping state never reports its end, however many rounds it has made.
    return !animator.State().loops && animator.NormalisedTime() >= 1;
  }
  void Apply() { Freeze(state, 1); }
  void Revert() { Freeze(before, 0); }
  void Freeze(int at, float normalisedTime) {
    animator.speed = 0;
    animator.PlayAt(at, normalisedTime);
    // Without this step PlayAt would leave the old pose standing; with 0 seconds it shows the
    // chosen one exactly.
    animator.Advance(0);
  }
};

TEST_F(AnimatorTest, SeekingATimelineShowsWhatPlayingItShows) {
  Animator& animator = Make(kStates);
  // Lets the animator settle in dark first, so that the first entry has that state to go back to.
  Frames(1);
  std::vector<Step> steps;
  for (const char* state : {"glow", "fade", "glow"}) {
    int hash = AnimatorState::Hash(state);
    steps.push_back({animator, hash, animator.controller->get()->Find(hash)->length});
  }
  std::vector<float> played;
  for (Step& step : steps) {
    step.Enter(0);
    do {
      played.push_back(lamp->brightness);
      // Whole frames pass between the steps, but at speed 0 they must not move the animator;
      // otherwise the entries would end early and the count below would differ.
      Frames(2);
    } while (!step.Update(0.125f));
    step.Apply();
  }
  // Steps of 0.125 seconds give 8 moments for glow, 4 for fade and 8 for the second glow.
  ASSERT_EQ(played.size(), 20u);

  for (std::size_t moment : {3u, 19u, 9u, 0u, 10u, 14u}) {
    // Backwards, so that the last state restored is the one from before the first entry.
    for (std::size_t i = steps.size(); i-- > 0;) steps[i].Revert();
    EXPECT_EQ(lamp->brightness, 7) << "as it was before the first step";
    float target = float(moment) * 0.125f;
    // Moment 9 lies at 1.125 seconds: the first entry is entered at its end and applied, which
    // leaves 0.125 for fade. That is a quarter of its 0.5 seconds, so the brightness is 75, as it
    // was when played.
    for (Step& step : steps) {
      step.Enter(target);
      if (target < step.length) break;
      step.Apply();
      target -= step.length;
    }
    EXPECT_FLOAT_EQ(lamp->brightness, played[moment]) << moment;
  }
}

TEST_F(AnimatorTest, FrozenItStandsStillAcrossFrames) {
  Animator& animator = Make(kStates);
  animator.PlayAt(AnimatorState::Hash("blink"), 0);
  animator.Advance(0);
  for (int step = 1; step <= 3; ++step) {
    animator.speed = 1;
    animator.Advance(0.5f);
    animator.speed = 0;
    Frames(5);
    // Half a second of blink adds 50; the five frames at speed 0 add nothing.
    EXPECT_EQ(lamp->brightness, float(step) * 50);
  }
}

TEST_F(AnimatorTest, ItRunsByItselfAndCountsOn) {
  Animator& animator = Make(kStates);
  animator.Play("glow");
  Frames(1, 0.5);
  EXPECT_EQ(lamp->brightness, 0) << "the first frame shows the beginning";
  Frames(1, 0.5);
  EXPECT_EQ(lamp->brightness, 50);
  Frames(4, 0.5);
  EXPECT_EQ(lamp->brightness, 100);
  // Six frames of 0.5 seconds have passed, but the first only showed the beginning: 5 * 0.5 = 2.5.
  // The count goes on after the end, although the pose stays at the last key.
  EXPECT_EQ(animator.NormalisedTime(), 2.5f);
  lamp->brightness = 3;
  Frames(1);
  EXPECT_EQ(lamp->brightness, 3) << "what is over changes nothing more";

  animator.Play("blink");
  Frames(6, 0.5);
  EXPECT_EQ(lamp->brightness, 50);
  // Again five of the six frames count: 2.5 seconds are 1.25 rounds of 2 seconds, and a quarter of
  // a round gives 50.
  EXPECT_EQ(animator.NormalisedTime(), 1.25f);
  animator.SetEnabled(false);
  Frames(3);
  animator.SetEnabled(true);
  EXPECT_EQ(lamp->brightness, 50) << "it keeps its pose";
  animator.Stop();
  Frames(3);
  EXPECT_EQ(lamp->brightness, 50);
  // Even with time standing still, a state that was just played is shown at its beginning.
  Clock::timeScale = 0;
  animator.Play("blink");
  Frames(3);
  EXPECT_EQ(lamp->brightness, 0);
}

TEST_F(AnimatorTest, LengthsCanBeMeasuredOnObjectsThatStartInactive) {
  Make(kStates);
  SceneObject& parent = SceneObject::New("parent");
  SceneObject& sleeper = SceneObject::Clone(*object, parent.GetTransform());
  sleeper.SetActive(false);
  // A copy of an inactive object, so its animator has not been active before it is measured.
  SceneObject& late = SceneObject::Clone(sleeper, parent.GetTransform());
  Animator& animator = *late.Get<Animator>();
  // Switches the object on, places the state to read its length, then goes back to the earlier
  // state before switching it off. Each PlayAt needs its own step of 0 to take effect.
  auto measure = [&] {
    late.SetActive(true);
    int before = animator.State().hash;
    animator.PlayAt(AnimatorState::Hash("fade"), kNoNumber);
    animator.Advance(0);
    float length = animator.State().length;
    animator.PlayAt(before, 0);
    animator.Advance(0);
    late.SetActive(false);
    return length;
  };
  EXPECT_EQ(measure(), 0.5f);
  EXPECT_EQ(late.Get<Lamp>()->brightness, 7);

  parent.SetActive(false);
  SceneObject& lower = SceneObject::Clone(late, parent.GetTransform());
  // Its own switch is on, but the parent keeps it inactive, so the state played next doesn't take
  // hold.
  lower.SetActive(true);
  lower.Get<Animator>()->Play("fade");
  EXPECT_EQ(lower.Get<Animator>()->State().length, 0) << "below an inactive parent";
}

TEST_F(AnimatorTest, ItBeginsAgainWheneverItsObjectBecomesActive) {
  Animator& animator = Make(kStates);
  std::string entered;
  animator.StateEntered +=
      {kNoOwner, [&](const AnimatorState& state) { entered += state.name + " "; }};
  animator.Play("glow");
  Frames(2);
  object->SetActive(false);
  EXPECT_EQ(animator.State().name, "glow") << "others may ask while they are disabled";
  // Played while the object is inactive, so it is lost: blink is missing from what was entered,
  // and dark comes next.
  animator.Play("blink");
  object->SetActive(true);
  EXPECT_EQ(animator.State().name, "dark");
  Frames(1);
  EXPECT_EQ(entered, "glow dark ");
  EXPECT_EQ(lamp->brightness, 7);

  animator.Play("glow");
  // The animator is already off when its object goes inactive, so beginning again can't depend on
  // both being switched off together.
  animator.SetEnabled(false);
  object->SetActive(false);
  Frames(1);
  object->SetActive(true);
  animator.SetEnabled(true);
  EXPECT_EQ(animator.State().name, "dark") << "also if it was switched off before";
}

TEST_F(AnimatorTest, UnknownNamesDoNoHarm) {
  Animator& animator = Make(kStates, R"({"Lit": "glow"})");
  animator.Play("glow");
  animator.Play("nothing");
  animator.Play("");
  animator.PlayAt(0, 0);
  animator.SetTrigger("nothing");
  animator.SetFloat("nothing", 1);
  // State already answers with the chosen state, before a step has shown it.
  EXPECT_EQ(animator.State().name, "glow");
  animator.Play("dark");
  animator.SetTrigger("Lit");
  EXPECT_EQ(animator.State().name, "glow");
  Frames(2);
  // A trigger for the state that is already shown doesn't start it again.
  animator.SetTrigger("Lit");
  EXPECT_FALSE(animator.InTransition()) << "it is there already";

  Animator& bare = SceneObject::New("bare").Add<Animator>();
  bare.Play("glow");
  bare.SetTrigger("Lit");
  bare.Advance(1);
  EXPECT_EQ(bare.State().hash, 0);
  EXPECT_EQ(bare.NormalisedTime(), 0);
  // Losing the controller lets go of the pose, so the lamp has its own 7 back after the next
  // frame.
  animator.controller = nullptr;
  Frames(1);
  EXPECT_EQ(lamp->brightness, 7);
  EXPECT_TRUE(logged.empty());
}

TEST_F(AnimatorTest, ParametersSetCopiesOutOfStep) {
  Animator& animator = Make(R"("sway": {"loops": true, "offset": "phase", "tracks": {
    "Lamp.brightness": [[0, 0], [1, 100]]}})");
  // The parameter named as offset shifts the start by 0.75 of a round. Half a second later that
  // makes 1.25, which wraps to 0.25 and gives 25.
  animator.SetFloat("phase", 0.75f);
  Frames(1);
  EXPECT_EQ(lamp->brightness, 75);
  Frames(1, 0.5);
  EXPECT_EQ(lamp->brightness, 25);
}

TEST_F(AnimatorTest, EventsHappenOnceAndInOrder) {
  // The events are listed out of order on purpose; they have to be called by their time, and by
  // their place in the list where times are equal.
  Animator& animator = Make(R"(
    "dark": {},
    "once": {"length": 1, "events": [
      {"at": 1, "call": "Lamp.Say", "with": "end"}, {"at": 0, "call": "Lamp.Say", "with": "start"},
      {"at": 0.5, "call": "Lamp.SetMood", "with": "Wild"}, {"at": 0.5, "call": "Lamp.Ring"},
      {"at": 0.7, "call": "missing:Lamp.Ring"}]},
    "round": {"loops": true, "length": 1, "events": [
      {"at": 0, "call": "Lamp.Say", "with": "a"}, {"at": 0.8, "call": "Lamp.Say", "with": "b"}]})");
  animator.Play("once");
  std::string heard;
  for (int i = 0; i < 6; ++i) {
    Frames(1, 0.25);
    heard += std::exchange(lamp->heard, "") + "| ";
  }
  // One column for each frame of 0.25 seconds. The first only places the state, so the event at 0
  // comes with the second; the one at 1 comes when the fifth frame reaches the end.
  EXPECT_EQ(heard, "| start | ring | | end | | ");
  EXPECT_EQ(lamp->mood, Lamp::Mood::Wild);
  EXPECT_THAT(logged, testing::ElementsAre(testing::HasSubstr("missing:Lamp.Ring")));

  animator.PlayAt(AnimatorState::Hash("round"), 0.5f);
  heard.clear();
  for (double seconds : {0.1, 0.25, 0.5, 7.0, 0.0}) {
    Frames(1, seconds);
    heard += std::exchange(lamp->heard, "") + "| ";
  }
  // From 0.5 the frames lead to 0.5, 0.75, 1.25 and 8.25. The third passes 0.8 and the turn, so b
  // comes before a. The fourth passes seven rounds but calls each event once, and a frame of no
  // time calls none.
  EXPECT_EQ(heard, "| | b a | b a | | ");
}

TEST_F(AnimatorTest, EventsMayDestroyTheirObjectAndFail) {
  Animator& animator = Make(R"("end": {"events": [
    {"at": 0, "call": "Lamp.Fail"}, {"at": 0, "call": "Lamp.Ring"}, {"at": 0, "call": "Lamp.Break"},
    {"at": 0, "call": "Lamp.Say", "with": "too late"}]})");
  Handle<Animator> handle = animator;
  Handle<SceneObject> other = SceneObject::Clone(*object);
  int seen = 0;
  SceneObject::New("last").Add<Animator>();
  other->Get<Animator>()->StateEntered += {kNoOwner, [&] { ++seen; }};
  // This frame only enters the state; its events at 0 wait for the first step that moves on.
  Frames(1);
  EXPECT_EQ(seen, 1);
  // Runs all four events: the failure is logged and the next one still rings, then the object
  // destroys itself and the last is not called.
  animator.Advance(0.01f);
  EXPECT_EQ(lamp->heard, "ring ");
  EXPECT_FALSE(handle);
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_THAT(logged[0], testing::AllOf(testing::HasSubstr("object (Animator)"),
                                        testing::HasSubstr("burnt out")));
  Frames(1);
  EXPECT_FALSE(other) << "the frame went on";
}

/// Shows another state of its animator as soon as it is switched on.
class Starter : public Component {
 protected:
  void OnEnable() override {
    // The animator sits on the object above, and is in the middle of a step when this hook runs.
    Handle<Animator> animator = Object().GetInParents<Animator>();
    animator->Play("calm");
    animator->Advance(0);
  }
};
MEMBERS(Starter)

TEST_F(AnimatorTest, HooksMayChangeTheStateWhileItIsShown) {
  Animator& animator = Make(R"(
    "start": {"tracks": {"below:active": [[0, true]], "Lamp.brightness": [[0, 1]]}},
    "calm": {"tracks": {"Lamp.brightness": [[0, 2]]}})");
  // Inactive before the Starter is added, so that its hook waits until the track switches the
  // object on.
  below->SetActive(false);
  below->Add<Starter>();
  // Showing start switches on the child, whose hook plays calm and steps the same animator again.
  // When the outer step goes on, it must not write the 1 of start over the 2 of calm.
  animator.Advance(0);
  EXPECT_EQ(animator.State().name, "calm");
  EXPECT_EQ(lamp->brightness, 2);
  Frames(1);
  EXPECT_EQ(lamp->brightness, 2);
}

TEST_F(AnimatorTest, MistakesInFilesAreNamed) {
  struct Case {
    const char *states, *mistake;
  } cases[] = {
      {R"("a": {"tracks": {"Lamp.brightness": [[1, 0], [0, 1]]}})", "later time"},
      {R"("a": {"tracks": {"Lamp.brightness": []}})", "expected keys"},
      {R"("a": {"tracks": {"Lamp.brightness": [[0, "#fff"]]}})", "expected a number"},
      {R"("a": {"tracks": {"Lamp.Say": [[0, "x"]]}})", "can't be animated"},
      {R"("a": {"tracks": {"Lamb.brightness": [[0, 0]]}})", "\"Lamb\""},
      {R"("a": {"tracks": {"Lamp.size": [[0, 0]]}})", "Lamp.size"},
      {R"("a": {"events": [{"at": 0, "call": "Lamp.Say"}]})", "\"with\""},
      {R"("a": {"events": [{"at": 0, "call": "Lamp.brightness"}]})", "operation"},
      {R"("a": {"like": "b"})", "no such state"},
      {R"("a": {"speed": 0})", "more or less than 0"},
      {R"("a": {"colour": 0})", "no such field"},
  };
  // Only a telling part of each message is compared, so its other words may change.
  for (const Case& c : cases) EXPECT_THAT(ErrorOf(c.states), testing::HasSubstr(c.mistake));
}

}  // namespace
