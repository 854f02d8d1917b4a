/*
 * Checks how an effect's definition becomes text, labels and an icon, and which effects a list
 * leaves out. The kind of figure comes from the effect itself or from the global setting it names,
 * so the fixture pushes its settings before a view is made. Names and icons may be borrowed from
 * the resource or entity that the effect is about.
 */
#include "views/entities/EffectView.h"

#include "engine/language/CRCUtils.h"
#include "enums/EffectTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "enums/ValueTypes.h"
#include "model/StateTest.h"
#include "protocol/Definitions.h"

namespace {

using Effect = Server::EffectDefinition;

// These numbers serve as keys for this fixture's own settings: one with a total, one with a
// duration and one without a value.
constexpr auto kTotal = GlobalSettings(1), kTime = GlobalSettings(2), kSilent = GlobalSettings(3);

class EffectViewTest : public StateTest {
 protected:
  EffectViewTest() {
    server.Push(Server::UpdateGameDefinitions{
        .globalSettings = {{.type = kTotal, .value = "20", .valueType = ValueTypes::NumberTotal},
                           {.type = kTime, .value = "60", .valueType = ValueTypes::Duration},
                           {.type = kSilent, .valueType = ValueTypes::NoValue}}});
  }
  static EffectView& ViewOf(const Effect& effect) {
    auto& view = SceneObject::New("effect").Add<EffectView>();
    view.SetItem(effect);
    return view;
  }
};

TEST_F(EffectViewTest, FiguresAreWrittenByTheirKind) {
  struct Case {
    Effect effect;
    const char* shown;
  };
  // A setting of the total kind adds its own value, so 20 + 5 is shown as "25" without a sign. The
  // same kind without a setting has nothing to add to and stays "+5".
  for (const Case& c :
       {Case{{.delta = 5}, "+5"}, Case{{.delta = 5, .valueType = ValueTypes::Percent}, "+5%"},
        Case{{.delta = 5, .settingType = kTotal}, "25"},
        Case{{.delta = 5, .valueType = ValueTypes::NumberTotal}, "+5"},  // there is no total
        Case{{.delta = 5, .settingType = kSilent}, ""}}) {
    EXPECT_EQ(*ViewOf(c.effect).FormattedValue, c.shown);
  }
  // The effect names no kind here; that it is a duration comes from the setting.
  EXPECT_TRUE(ViewOf({.delta = 90, .settingType = kTime}).IsDuration);
}

TEST_F(EffectViewTest, TheSubjectLendsItsWordsAndIcon) {
  using enum LabelTypes;
  EffectView& view = ViewOf(
      {.type = EffectTypes::MaxResourceAmount, .delta = 500, .resourceType = Resources::Wood});
  EXPECT_EQ(*view.Labels[Name], "Wood");
  EXPECT_EQ(view.Images[ImageTypes::Icon].GetCRC(), CRCUtils::GenerateInt("icons/wood"));

  // The effect's own name wins over the borrowed one, which stays readable among the subject's
  // labels. The sentence is filled with the subject's name and the delta, hence "Wood, level 1".
  view.SetItem(Effect{.delta = 1,
                      .resourceType = Resources::Wood,
                      .label = {{.type = Name, .id = Strings::MENU_CITY},
                                {.type = SubDescription, .id = Strings::BUILDING_LEVEL}}});
  EXPECT_NE(*view.Labels[Name], "Wood");
  EXPECT_EQ(*view.SubjectLabels[Name], "Wood");
  EXPECT_EQ(*view.Sentence, "Wood, level 1");

  // Only its sentence tells of wood.
  view.SetItem(Effect{.type = EffectTypes::NoEffectType,
                      .delta = 300,
                      .resourceType = Resources::Wood,
                      .label = {{.type = SubDescription, .id = Strings::BUILDING_LEVEL}},
                      .valueType = ValueTypes::Duration});
  // Neither name nor icon is borrowed here, and the 300 goes into the sentence as a plain number
  // although its kind is a duration.
  EXPECT_EQ(*view.Labels[Name], "");
  EXPECT_EQ(view.Images[ImageTypes::Icon].GetCRC(), CRCUtils::DefaultSprite);
  EXPECT_EQ(*view.Sentence, "Wood, level 300");

  // Whatever the level, the name falls back to that of the entity itself, and the sentence stays
  // empty.
  for (const int level : {0, 4, 99}) {  // without texts of their own, or not there
    view.SetItem(Effect{.delta = 1, .entityType = Entities::Castle, .level = level});
    EXPECT_EQ(*view.Labels[Name], "Castle") << level;
    EXPECT_EQ(*view.Sentence, "");
  }
}

TEST_F(EffectViewTest, ListsLeaveOutWhatPlayersNeedNotSee) {
  SceneObject& row = SceneObject::New("row");
  // The row is a pattern for the list's views, so it is kept inactive itself.
  row.SetActive(false);
  auto& list = SceneObject::New("list").Add<EffectListView>();
  list.ViewPrefab = &row.Add<EffectView>();
  list.effectTypesToIgnore = {EffectTypes::TroopCount};
  // Left out in turn: a negative delta, one hidden by its definition and one of an ignored type. A
  // delta of 0 is not negative and stays.
  list.SetItems({Effect{.delta = -1}, Effect{.delta = 1, .hiddenOnClient = true},
                 Effect{.type = EffectTypes::TroopCount}, Effect{.delta = 0}});
  ASSERT_EQ(list.Items().size(), 1u);
  EXPECT_EQ(list.Items().front().delta, 0);
}

}  // namespace
