// Nodes as scenes use them: constants go in by name, and the output is read as text.
#include <gmock/gmock.h>

#include "assets/BindableAsset.h"
#include "core/TimeUtils.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/MemberReference.h"
#include "engine/widgets/Button.h"
#include "enums/GlobalSettings.h"
#include "enums/Resources.h"
#include "enums/StoreItems.h"
#include "protocol/Definitions.h"
#include "protocol/Squads.h"
#include "support/ContentFolder.h"
#include "support/GameTest.h"
#include "support/LoadTexts.h"

namespace {

/// Moments and a march, counted from when it was made.
class Fixed : public Component {
 public:
  // Members are initialised in the order of their declaration, so this has to stand before the
  // ones that count from it.
  const DateTime now = DateTime::UtcNow();
  Bindable<DateTime> Now{now}, Later{now + TimeSpan::FromSeconds(20)};
  // The way leads from x = 10.5 to x = 20 with y unchanged and takes 20,000 milliseconds, the same
  // span as from Now to Later.
  Bindable<Server::Task> March{{.startLocation = Server::FloatCoord{10.5f, 20},
                                .endLocation = Server::Coord{20, 20},
                                .startTime = TimeUtils::ToUnixTime(now),
                                .endTime = TimeUtils::ToUnixTime(now) + 20'000,
                                .taskId = "march"}};
};
MEMBERS(Fixed, Now, Later, March)

class NodesTest : public EngineTest {
 protected:
  /// The inputs are whole numbers, but for "true" and "false", numbers with a point and texts in
  /// quotes; an empty one is not set.
  std::string Output(const std::string& node, const std::vector<std::string>& inputs,
                     const std::vector<std::string>& names, const std::string& output = "Output",
                     std::string fields = "") {
    // Each input becomes an object of its own with a constant component, and the node refers to it
    // by name. An input "5" for "First" gives the object c0 with a ConstantInt and the field
    // "First": "c0:ConstantInt.Output".
    std::string constants;
    for (std::size_t i = 0; i < inputs.size(); ++i) {
      // Skipped entirely, so the node's reference stays unset; this is not the same as an input of
      // 0 or of an empty text in quotes.
      if (inputs[i].empty()) continue;
      const std::string& value = inputs[i];
      // The order of the tests matters: quotes are looked for first, so a text with a point in it
      // stays a text. More than ten characters make a long, so 2147483647 is still an int while
      // 9007199254740992 is not.
      const std::string type = value[0] == '"'                        ? "ConstantString"
                               : value == "true" || value == "false"  ? "ConstantBool"
                               : value.find('.') != std::string::npos ? "ConstantFloat"
                               : value.size() > 10                    ? "ConstantLong"
                                                                      : "ConstantInt";
      // Numbered by the input's place, so c1 remains c1 when the first input is left out.
      const std::string name = "c" + std::to_string(i);
      // The comma at the end can stay, because the node's object always follows the constants.
      constants += R"({"name": ")" + name + R"(", "components": {")" + type + R"(": {"value": )" +
                   value + "}}}, ";
      // Settings handed in by the caller already stand in the fields, so even the first input may
      // need a comma before it.
      fields +=
          (fields.empty() ? "\"" : ", \"") + names[i] + "\": \"" + name + ":" + type + ".Output\"";
    }
    // Each call loads a scene under a new name, so a test can call this many times and still find
    // its own node.
    const std::string scene = "n" + std::to_string(++scenes_);
    WriteContent("scenes/" + scene + ".json", R"({"objects": [)" + constants +
                                                  R"({"name": "node", "components": {")" + node +
                                                  "\": {" + fields + "}}}]}");
    EXPECT_EQ(Load(scene), "");
    // The node was written last, so it is the last root of the scene.
    return MemberReference(*Scenes::Find(scene)->Roots().back(), node + "." + output).GetText();
  }
  void LinkTexts() {
    // Scenes written by the test and the game's texts have to lie under one content folder, so the
    // strings are linked into the test's folder before that becomes the content folder. Loading
    // the texts comes last, as it reads from there.
    std::filesystem::create_symlink(ContentFolder() / "strings", folder / "strings");
    Folders::content = folder;
    LoadTexts();
  }
  std::string Of(const std::string& node, const std::string& first, const std::string& second) {
    return Output(node, {first, second}, {"First", "Second"});
  }

 private:
  int scenes_ = 0;
};

TEST_F(NodesTest, WorkOutAndCompare) {
  // Among the edges covered here: adding 1 to the largest int wraps round to the smallest,
  // dividing two ints keeps the fraction, and dividing by an unset input gives 0. Unset ranks
  // below 5 in a comparison, equals another unset input but not 2, and counts as false. The two
  // sixteen-digit numbers differ by 1 but would be the same as doubles, so longs have to be
  // compared as whole numbers. 2 and 2.0 are equal across types.
  const std::string cases[][4] = {
      {"MathAdd", "2147483647", "1", "-2147483648"},
      {"MathSubtractFloat", "1.5", "1", "0.5"},
      {"MathDivide", "1", "4", "0.25"},
      {"MathDivideLong", "5", "", "0"},
      {"MathMaxInt", "3", "7", "7"},
      {"LogicalAnd", "true", "false", "False"},
      {"LogicalOr", "true", "", "True"},
      {"LogicalGreaterThan", "5", "", "True"},
      {"LogicalLessThan", "5", "", "False"},
      {"LogicalGreaterThan", "", "5", "False"},
      {"LogicalLessThan", "1.5", "2", "True"},
      {"LogicalGreaterOrEqual", "2", "2", "True"},
      {"LogicalLessThan", R"("ant")", R"("bee")", "True"},
      {"LogicalLessThan", "9007199254740992", "9007199254740993", "True"},
      {"Equality", "9007199254740992", "9007199254740993", "False"},
      {"Equality", "2", "2.0", "True"},
      {"Equality", "", "", "True"},
      {"Equality", "2", "", "False"},
      {"Equality", R"("a")", R"("a")", "True"}};
  for (const auto& [node, first, second, output] : cases) {
    EXPECT_EQ(Of(node, first, second), output) << node << " of " << first << " and " << second;
  }
  // Rounding down and cutting off differ below zero: -0.5 becomes -1 by the first and 0 by the
  // second.
  EXPECT_EQ(Output("MathFloor", {"-0.5"}, {"Input"}), "-1");
  EXPECT_EQ(Output("SingleToInt", {"-0.5"}, {"Input"}), "0");
  // A zero is a value; only an input that is not set is null.
  EXPECT_EQ(Output("IsNull", {"0"}, {"Input"}), "False");
  EXPECT_EQ(Output("IsNull", {}, {}), "True");
}

TEST_F(NodesTest, PutTextsTogether) {
  LinkTexts();
  struct Case {
    std::string node, input, settings, text;
  };
  // 9999 is written out while 12345 is shortened to 12.3K, and -20000 is not shortened. A delta
  // puts a space after its sign and with "integer" drops the fraction, so -3.7 becomes "- 3". A
  // percentage is rounded unless "floor" is set: 25.6 gives 26%, but 25.9 with "floor" gives 25%.
  // With "multiplyBy100", 0.256 becomes 25.6%.
  const Case cases[] = {
      {"NumberStringFormatter", "9999", "", "9,999"},
      {"NumberStringFormatter", "12345", "", "12.3K"},
      {"NumberStringFormatter", "-20000", "", "-20,000"},
      {"NumberStringFormatter", "12345", R"("abbreviate": false, "commaSeparate": false)", "12345"},
      {"NumberDeltaFormatter", "5", R"("integer": true)", "+ 5"},
      {"NumberDeltaFormatter", "-3.7", R"("integer": true)", "- 3"},
      {"NumberDeltaFormatter", "0", R"("hideIfZero": true)", ""},
      {"NumberDeltaFormatter", "0", R"("prefixOnZero": false)", "0"},
      {"NumberPercentFormatter", "25.6", "", "26%"},
      {"NumberPercentFormatter", "25.9", R"("floor": true)", "25%"},
      {"NumberPercentFormatter", "0.256", R"("multiplyBy100": true, "integer": false)", "25.6%"},
      {"NumberPercentFormatter", "-5.0", R"("prefix": true, "withSpace": true)", "- 5%"},
  };
  for (const Case& one : cases) {
    EXPECT_EQ(Output(one.node, {one.input}, {"Number"}, "Output", one.settings), one.text)
        << one.node << " of " << one.input << " with " << one.settings;
  }
  // The limit itself is still shown as it is; the plus sign begins one above it.
  EXPECT_EQ(Output("NumberCutOffFormatter", {"100"}, {"Input"}, "Output", R"("cutOff": 99)"),
            "99+");
  EXPECT_EQ(Output("NumberCutOffFormatter", {"99"}, {"Input"}, "Output", R"("cutOff": 99)"), "99");
  // 1536 divided by 1024 is 1.5, written with two decimals.
  EXPECT_EQ(Output("MemoryFormatter", {"1536"}, {"Input"}), "1.50KB");
  EXPECT_EQ(Output("StringFormatter", {}, {}), "");
}

TEST_F(NodesTest, ShowNoDateForToday) {
  LinkTexts();
  // In this notation the sign is turned round: minus 13 lies 13 hours ahead of UTC. Noon on 6 May
  // in UTC is therefore 01:00 on 7 May here.
  setenv("TZ", "Far-13", 1);  // a day ahead of the server's date from 11 o'clock
  // The C library takes over a changed TZ only when told to.
  tzset();
  DateTime::SetUtcNow(DateTime::Of(2030, 5, 6, 12, 0, 0, DateTime::Kind::Utc));
  WriteContent("scenes/date.json", R"({"objects": [{"name": "node", "components": {
      "Fixed": {}, "DateTimeSeparator": {"DateTime": "Fixed.Now", "excludeDateIfToday": true}}}]})");
  EXPECT_EQ(Load("date"), "");
  SceneObject& node = *Scenes::Find("date")->Roots().back();
  const MemberReference shown(node, "DateTimeSeparator.Output");
  // The moment and the clock both fall on 7 May in local time, so the date is left out. The hour
  // shows that local time is used.
  EXPECT_EQ(shown.GetText(), "01:00");
  // The clock moves on by a day while the moment shown stays, so the date has to appear although
  // the node's input has not changed.
  DateTime::SetUtcNow(DateTime::Of(2030, 5, 7, 12, 0, 0, DateTime::Kind::Utc));
  // Eleven seconds of frames give the node time to notice the new day by itself.
  Frames(110, 0.1);
  // Position 0 would mean that the text still begins with the hour, with no date before it.
  EXPECT_NE(shown.GetText().find("01:00"), 0u) << "yesterday has its date";
  // The time zone belongs to the whole process, so it is set back for the tests that follow.
  setenv("TZ", "UTC", 1);
  tzset();
}

TEST_F(NodesTest, CountTime) {
  EXPECT_EQ(Output("TimeSpanToSeconds", {}, {}), "0");
  // The input counts milliseconds since 1970: 86,400,000 of them are one day, which leads to 2
  // January.
  EXPECT_EQ(Output("TimeStampToDateTime", {"86400000"}, {"Input"}),
            ToText(DateTime::Of(1970, 1, 2, 0, 0, 0, DateTime::Kind::Utc)));

  // The clock is set before the scene is loaded, because Fixed takes its moments from it when it
  // is made.
  DateTime::SetUtcNow(DateTime::Of(2030, 5, 6, 12, 0, 0, DateTime::Kind::Utc));
  // CurrentTime drives both kinds of progress on "march", which take start and end from Fixed. The
  // child "endless" has a Progress without an end, to show that elapsed time is counted even so.
  WriteContent("scenes/clock.json", R"({"objects": [
      {"name": "fixed", "components": {"Fixed": {}}}, {"name": "march", "components": {
      "CurrentTime": {"secondsBetweenRefreshes": 1},
      "DateOffset": {"Input": "CurrentTime.Now", "Offset": "IntToTimeSpan.Output"},
      "IntToTimeSpan": {"Input": "ConstantInt.Output"}, "ConstantInt": {"value": 10},
      "ConditionalDateTime": {"IfFalse": "DateOffset.Output"},
      "Progress": {"StartTime": "fixed:Fixed.Now", "CurrentTime": "CurrentTime.Now",
                   "EndTime": "fixed:Fixed.Later"},
      "TaskProgress": {"ServerTask": "fixed:Fixed.March", "CurrentTime": "CurrentTime.Now"}},
      "children": [{"name": "endless", "components": {
        "CurrentTime": {}, "Progress": {"StartTime": "fixed:Fixed.Now",
                                        "CurrentTime": "CurrentTime.Now"}}}]}]})");
  ASSERT_EQ(Load("clock"), "");
  SceneObject& march = *Scenes::Find("clock")->Roots().back();
  auto text = [&](const char* member) { return MemberReference(march, member).GetText(); };
  EXPECT_EQ(text("Progress.ProgressAmount"), "0");
  // Ten frames of one second are half of the 20 seconds, so 0.5 is done and ten seconds remain.
  Frames(10, 1);
  EXPECT_EQ(text("Progress.ProgressAmount"), "0.5");
  EXPECT_EQ(text("Progress.RemainingTime"), "00:00:10");
  // Halfway is 10.5 + (20 - 10.5) / 2 = 15.25. The fraction also proves that the start was not cut
  // to a whole coordinate.
  EXPECT_EQ(*MemberReference(march, "TaskProgress.CurrentPosition").Get<Vector3>(),
            Vector3(15.25f, 20, 0));
  // Now 70 seconds have passed, 50 more than the march takes. The progress has to stop at 1 and
  // the remaining time at zero instead of going below it.
  Frames(60, 1);
  EXPECT_EQ(text("Progress.ProgressAmount"), "1");
  EXPECT_EQ(text("TaskProgress.RemainingTime"), "00:00:00");
  SceneObject& endless = *march.Find("endless");
  // All 70 seconds are counted, since there is no end to stop at.
  EXPECT_EQ(MemberReference(endless, "Progress.ElapsedTime").GetText(), "00:01:10");

  // The reference leads back to the component that owns the member, which is then switched off.
  // Its last time has to stay while frames go on.
  MemberReference(march, "CurrentTime.Now").Owner()->SetEnabled(false);
  const std::string stopped = text("CurrentTime.Now");
  Frames(5, 1);
  EXPECT_EQ(text("CurrentTime.Now"), stopped);
}

TEST_F(NodesTest, BlendOverTime) {
  WriteContent("scenes/blend.json", R"({"objects": [{"name": "bar", "components": {
      "ConstantInt": {"value": 10}, "Button": {"onClick": ["BlendInt.StartBlend"]},
      "BlendInt": {"End": "ConstantInt.Output", "blendTime": 1}}}]})");
  ASSERT_EQ(Load("blend"), "");
  SceneObject& bar = *Scenes::Find("blend")->Roots().back();
  // The second reference is used for writing: it changes the constant, and through it the end of
  // the blend.
  const MemberReference output(bar, "BlendInt.Output"), end(bar, "ConstantInt.value");
  // Loading the scene sets the end to 10 but starts no blend.
  EXPECT_EQ(output.GetText(), "0");
  bar.Get<Button>()->onClick();
  // Five frames of 0.1 are half of the blend time of one second, so the output is halfway from 0
  // to 10.
  Frames(5, 0.1);
  EXPECT_EQ(output.GetText(), "5");
  // This goes half a second past the end of the blend; the output must rest at 10 and not run on.
  Frames(10, 0.1);
  EXPECT_EQ(output.GetText(), "10");

  end.Set(20);
  EXPECT_EQ(output.GetText(), "10") << "it moves when it is told to";
  bar.Get<Button>()->onClick();
  Frames(4, 0.1);
  EXPECT_EQ(output.GetText(), "10");
  // Switching the object off in the middle of a blend has to finish it, so the output is at its
  // end of 20 when the object is seen again.
  bar.SetActive(false);
  bar.SetActive(true);
  EXPECT_EQ(output.GetText(), "20") << "nobody sees the rest of the way";
}

TEST_F(NodesTest, ChooseBetweenValues) {
  const std::vector<std::string> names{"Input", "IfTrue", "IfFalse"};
  EXPECT_EQ(Output("ConditionalString", {"true", R"("yes")", R"("no")"}, names), "yes");
  // An unset condition chooses as false does.
  EXPECT_EQ(Output("ConditionalString", {"", R"("yes")", R"("no")"}, names), "no");
  // The chosen side is itself unset here, which gives the type's default of 0 and not the value of
  // the other side.
  EXPECT_EQ(Output("ConditionalInt", {"false", "1", ""}, names), "0");
}

TEST_F(NodesTest, LookAtSeveralValues) {
  // "no" leaves out its value and relies on a ConstantBool being false by default. The third
  // option of LogicalToggle repeats the second on purpose, to see which of two equal options is
  // reported.
  WriteContent("scenes/several.json", R"({"objects": [
      {"name": "one", "components": {"ConstantInt": {"value": 1}}},
      {"name": "two", "components": {"ConstantInt": {"value": 2}}},
      {"name": "yes", "components": {"ConstantBool": {"value": true}}},
      {"name": "no", "components": {"ConstantBool": {}}},
      {"name": "node", "components": {
        "LogicalNot": {"Input": "no:ConstantBool.Output"},
        "LogicalAnyOf": {"Inputs": ["no:ConstantBool.Output", "yes:ConstantBool.Output"]},
        "LogicalAndMultiple": {"Inputs": ["yes:ConstantBool.Output", "no:ConstantBool.Output"]},
        "LogicalInSet": {"Item": "two:ConstantInt.Output",
                         "Inputs": ["one:ConstantInt.Output", "two:ConstantInt.Output"]},
        "LogicalToggle": {"Input": "two:ConstantInt.Output",
          "Options": ["one:ConstantInt.Output", "two:ConstantInt.Output", "two:ConstantInt.Output"]},
        "NumberConditionalColour": {"InputOne": "one:ConstantInt.Output",
          "InputTwo": "two:ConstantInt.Output", "IfLessThan": "ConstantColour.Output"},
        "ConstantColour": {"value": "#ff0000"}}}]})");
  ASSERT_EQ(Load("several"), "");
  SceneObject& node = *Scenes::Find("several")->Roots().back();
  // With 2 as input, the second and third options both fit, but only the first fit is reported:
  // MatchSecond is true and MatchThird false.
  const std::pair<const char*, const char*> cases[] = {
      {"LogicalNot.Output", "True"},          {"LogicalAnyOf.Output", "True"},
      {"LogicalAndMultiple.Output", "False"}, {"LogicalInSet.Output", "True"},
      {"LogicalToggle.AnyMatch", "True"},     {"LogicalToggle.MatchFirst", "False"},
      {"LogicalToggle.MatchSecond", "True"},  {"LogicalToggle.MatchThird", "False"}};
  for (const auto& [member, value] : cases) {
    EXPECT_EQ(MemberReference(node, member).GetText(), value) << member;
  }
  // 1 is less than 2, so the colour comes from IfLessThan, where "#ff0000" is read as full red
  // with an alpha of 1.
  EXPECT_EQ(MemberReference(node, "NumberConditionalColour.Output").Get<Colour>(),
            Colour(1, 0, 0, 1));
}

// These nodes ask for definitions, settings and the player's language, so they need the game's
// data and not only the engine.
class GameNodesTest : public GameTest {};

TEST_F(GameNodesTest, GiveWhatTheGameKnows) {
  // From here on scenes are looked for in the test's own folder. This happens in the test and so
  // after GameTest has been set up.
  Folders::content = folder;
  WriteContent("scenes/facts.json", R"({"objects": [{"name": "node", "components": {
      "ConstantInt": {"value": 4}, "VipBadgeIcon": {"Level": "ConstantInt.Output"},
      "LanguageIcon": {}, "GlobalSettingInt": {"settingType": "SacrificeCaptureDurationSeconds"},
      "ConstantEnum": {"enumValue": "Monster"}, "IsCardType": {"First": "ConstantEnum.Output"},
      "SpecificEmittableResource": {"resourceType": "Stone"},
      "ResourceAmountNode": {"ResourceAmount": "SpecificEmittableResource.EmitterResourceAmount"},
      "ConstantVector3": {"value": [12.7, 40.2, 5]},
      "LocationFormatter": {"Location": "ConstantVector3.Output"},
      "IntToTimeSpan": {"Input": "ConstantInt.Output"},
      "DurationFormatter": {"Duration": "IntToTimeSpan.Output", "dynamicDuration": true}}}]})");
  ASSERT_EQ(Load("facts"), "");
  SceneObject& node = *Scenes::Find("facts")->Roots().back();
  // The position drops the fractions of 12.7 and 40.2 and leaves out the third coordinate. Four
  // seconds are written as minutes and seconds, 00:04.
  const std::pair<const char*, std::string> cases[] = {{"IsCardType.Output", "True"},
                                                       {"ResourceAmountNode.ResourceType", "Stone"},
                                                       {"LocationFormatter.Output", "[12,40]"},
                                                       {"DurationFormatter.Formatted", "00:04"},
                                                       {"GlobalSettingInt.Setting", "21600"}};
  for (const auto& [member, value] : cases) {
    EXPECT_EQ(MemberReference(node, member).GetText(), value) << member;
  }

  auto picture = [&](const char* member) {
    // A picture has no useful text, so its cell is taken as a sprite asset and its CRC compared.
    // The cast is to a reference and throws if the member is of another kind.
    return dynamic_cast<BindableAsset<Sprite>&>(*MemberReference(node, member).Cell()).GetCRC();
  };
  // Level 4 is shown by the picture "vip_lv3", so the number in the name is not the level itself.
  EXPECT_EQ(picture("VipBadgeIcon.Sprite"), CRCUtils::GenerateInt("vip_lv3"));
  EXPECT_EQ(picture("LanguageIcon.Output"), CRCUtils::GenerateInt("icon_flag_world"));
}

TEST_F(GameNodesTest, AQuickReleaseCostsMoreWithEachStepOfTime) {
  Folders::content = folder;
  // Pushed before the scenes are loaded, so that the prices below follow from these three numbers
  // alone: 300 free seconds, steps of 600 seconds and 10 gold a step.
  server.Push(Server::UpdateGameDefinitions{
      .globalSettings = {{.type = GlobalSettings::QuickReleaseFreeTimeSeconds, .value = "300"},
                         {.type = GlobalSettings::QuickReleaseTimeStepSeconds, .value = "600"}},
      .storeItems = {{.type = StoreItems::QuickRelease, .currency = Resources::Gold, .cost = 10}}});
  // Up to and including 300 seconds the release is free. Beyond that each step begun is paid for,
  // and the free time is not taken off: 301 and 600 lie within the first step and cost 10, while
  // 1500 / 600 = 2.5 is rounded up to 3 steps and costs 30.
  const std::pair<int, std::string> cases[] = {
      {0, "0 True"}, {300, "0 True"}, {301, "10 False"}, {600, "10 False"}, {1500, "30 False"}};
  for (const auto& [seconds, price] : cases) {
    // The seconds make the name unique, so each case loads a scene of its own.
    const std::string scene = "release" + std::to_string(seconds);
    WriteContent("scenes/" + scene + ".json",
                 R"({"objects": [{"name": "node", "components": {
                   "ConstantInt": {"value": )" +
                     std::to_string(seconds) + R"(},
                   "IntToTimeSpan": {"Input": "ConstantInt.Output"},
                   "QuickReleaseCost": {"TimeRemaining": "IntToTimeSpan.Output"},
                   "ResourceAmountNode": {"ResourceAmount": "QuickReleaseCost.Cost"}}}]})");
    ASSERT_EQ(Load(scene), "");
    SceneObject& node = *Scenes::Find(scene)->Roots().back();
    // Amount and freedom from cost are joined into one text, so that a single comparison checks
    // that the two agree.
    EXPECT_EQ(MemberReference(node, "ResourceAmountNode.Amount").GetText() + " " +
                  MemberReference(node, "QuickReleaseCost.IsFree").GetText(),
              price)
        << seconds;
  }
}

}  // namespace
