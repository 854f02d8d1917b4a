/*
 * Checks how bindings carry a value from one component to another: when nodes run, in which order,
 * and what happens on errors, circles and lost targets. Each test writes a small scene around a
 * Building, sets one of its Bindables and looks at the result at once, without letting a frame
 * pass, because a change has to be worked out before the assignment returns. Sum is a node that
 * notes its name in a shared list whenever it runs, so order and number of runs can be read from
 * there. Loading a scene may add to that list too, so it is cleared before a counted change.
 */
#include "ui/binding/BinderNode.h"

#include <gmock/gmock.h>

#include "engine/widgets/Text.h"
#include "support/EngineTest.h"
#include "ui/binding/SimpleBinder.h"

namespace {

enum class Field { Name };
ENUM_MEMBERS(Field, Name)

class Building : public Component {
 public:
  Dictionary<Field, Bindable<std::string>> Labels;
  Bindable<int> Level;
  Bindable<bool> Active;
};
MEMBERS(Building, Labels, Level, Active)

std::vector<std::string> refreshed;

class Sum : public BinderNode {
 public:
  std::string name;
  BindReference First, Second;
  Bindable<int> Output;
  void Refresh() override {
    // Noted before anything is read, so that a run which throws is listed as well.
    refreshed.push_back(name);
    // Gives the tests a way to make a node fail: any negative First will do.
    if (Read<int>(First) < 0) throw std::runtime_error("less than nothing");
    // A reference that the scene leaves out reads as 0, so a Sum with only First passes its value
    // on.
    Output = Read<int>(First) + Read<int>(Second);
  }
};
MEMBERS(Sum, name, First, Second, Output)

class BinderNodeTest : public EngineTest {
 protected:
  // The list is global and outlives a test, so each one starts by emptying it.
  BinderNodeTest() { refreshed.clear(); }
  // The first text continues the components of "row" after a comma and so must not be empty. The
  // second follows the title in the list of children and, if given, has to begin with its own
  // comma.
  void Open(const std::string& components, const std::string& children = "") {
    WriteContent("scenes/page.json", R"({"objects": [{"name": "row", "rect": {}, "components": {
      "Building": {}, )" + components + R"(}, "children": [
      {"name": "title", "rect": {}, "components": {"Text": {}}})" +
                                         children + "]}]}");
    ASSERT_EQ(Load("page"), "");
  }
  // Looks for the first Building in the scenes on each call. A test that makes a second one gets
  // at that by another way.
  Building& building() { return *Scenes::FindFirst<Building>(); }
  Text& title() { return *Scenes::FindFirst<Text>(); }
};

TEST_F(BinderNodeTest, ShowsValuesOnWidgetsWithinTheirChange) {
  Open(R"("SimpleBinder": [{"Source": "Building.Labels.Name", "Target": "title:Text.text"},
       {"Source": "Building.Active", "Target": "title:active", "invertIfBool": true}])");
  // Held from here on, since the copy made below brings a second Text into the scene.
  Text& title = this->title();
  building().Labels[Field::Name] = "Castle";
  EXPECT_EQ(*title.text, "Castle");
  EXPECT_TRUE(title.Object().ActiveSelf());
  building().Active = true;
  EXPECT_FALSE(title.Object().ActiveSelf());

  // The copy's binder has to point at the copy's own label and title. If it kept the old targets,
  // "Farm" would appear on the first title.
  SceneObject& copy = SceneObject::Clone(building().Object());
  copy.Get<Building>()->Labels[Field::Name] = "Farm";
  EXPECT_EQ(*copy.GetInChildren<Text>()->text, "Farm");
  EXPECT_EQ(*title.text, "Castle");

  title.Destroy();
  building().Labels[Field::Name] = "Ruin";  // nobody shows it, and nobody minds
  EXPECT_TRUE(logged.empty());
}

TEST_F(BinderNodeTest, AViewSaysInTheSceneWhatItsWidgetsShow) {
  WriteContent("templates/building.json", R"({"name": "building", "rect": {}, "components": {
      "Building": {"show": {"title:Text.text": "Labels.Name", "title:active": "!Active"}}},
      "children": [{"name": "title", "rect": {}, "components": {"Text": {}}}]})");
  WriteContent("scenes/page.json", R"({"objects": [
      {"template": "building", "name": "one"},
      {"template": "building", "name": "other", "components": {"Building": {"show": {
        "title:Text.text": "one:Building.Level"}}}}]})");
  ASSERT_EQ(Load("page"), "");
  Building& one = *Scenes::Find("page")->Roots().at(0)->Get<Building>();
  Building& other = *Scenes::Find("page")->Roots().back()->Get<Building>();
  const Text& title = *other.Object().GetInChildren<Text>();
  one.Labels[Field::Name] = "Castle";
  EXPECT_EQ(*one.Object().GetInChildren<Text>()->text, "Castle");
  // The other row shows the level of this one, so 7 has to arrive there across two objects.
  one.Level = 7;
  other.Labels[Field::Name] = "Farm";
  EXPECT_EQ(*title.text, "7") << "in place of what the template shows there";
  // The second row replaced only what its title's text shows. The template's entry for
  // "title:active" still holds, so an active building hides the title.
  other.Active = true;
  EXPECT_FALSE(title.Object().ActiveSelf());

  WriteContent("scenes/wrong.json", R"({"objects": [{"name": "row", "components": {
      "Building": {"show": {"active": "Nam", "Building.Active": "Labels.Name"}}}}]})");
  // Load() returns the mistakes as text. The message has to give the path to the entry and the
  // name that was not found.
  const std::string mistakes = Load("wrong");
  EXPECT_NE(mistakes.find("row.components.Building.show.active: there is no published \"Nam\""),
            mistakes.npos)
      << mistakes;
}

TEST_F(BinderNodeTest, RefreshesEachNodeOnceInTheOrderOfTheGraph) {
  // "last" hears of the level directly and by two ways round.
  Open(
      R"("Sum": {"name": "last", "First": "a:Sum.Output", "Second": "b:Sum.Output"})",
      R"(, {"name": "a", "components": {"Sum": {"name": "a", "First": "row:Building.Level", "Second": "b:Sum.Output"}}},
       {"name": "b", "components": {"Sum": {"name": "b", "First": "row:Building.Level"}}})");
  refreshed.clear();
  // With level 2, b gives 2 + 0 = 2, a gives 2 + 2 = 4, and last gives 4 + 2 = 6. Were last to run
  // as soon as one input had changed, it would be listed twice or work with an old value.
  building().Level = 2;
  EXPECT_THAT(refreshed, testing::ElementsAre("b", "a", "last"));
  EXPECT_EQ(*building().Object().Get<Sum>()->Output, 6);
  refreshed.clear();
  Building& building = this->building();
  // Neither step may run a node: the first sets the value that is already there, the second
  // changes it while the object is inactive.
  building.Level = 2;
  building.Object().SetActive(false);
  building.Level = 3;
  EXPECT_TRUE(refreshed.empty());
}

TEST_F(BinderNodeTest, ACircleEnds) {
  Open(R"("Sum": {"name": "a", "First": "b:Sum.Output", "Second": "Building.Level"})",
       R"(, {"name": "b", "components": {"Sum": {"name": "b", "First": "row:Sum.Output"}}})");
  refreshed.clear();
  building().Level = 1;
  // Each runs once although each feeds the other. A circle has no natural beginning, so the order
  // is left open.
  EXPECT_THAT(refreshed, testing::UnorderedElementsAre("a", "b"));
}

TEST_F(BinderNodeTest, ANodeHearsOfWhatFollowsFromTheChange) {
  // The inner view gets its value from the same change, after the sum was worked out.
  Open(R"("Sum": {"First": "Building.Level", "Second": "inner:Building.Level"},
       "SimpleBinder": {"Source": "Building.Level", "Target": "inner:Building.Level"})",
       R"(, {"name": "inner", "components": {"Building": {}}})");
  // The sum must end as 2 + 2 = 4. Had it run only once, before the binder set the inner level, it
  // would have stayed at 2 + 0 = 2.
  building().Level = 2;
  EXPECT_EQ(Scenes::FindFirst<Sum>()->Output, 4);
}

TEST_F(BinderNodeTest, AnErrorStopsNoOtherNodeAndNotWhoeverSetTheValue) {
  Open(R"("Sum": {"name": "a", "First": "Building.Level"},
       "SimpleBinder": {"Source": "Building.Level", "Target": "title:Text.text"})");
  building().Level = -1;
  // That this line is reached shows that the assignment did not throw, and the text shows that the
  // second binder ran despite the failed Sum.
  EXPECT_EQ(*title().text, "-1");
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_THAT(logged[0], testing::StartsWith("Error in binder row [(anonymous namespace)::Sum]"));
}

/// Takes no more than 5, as a slider or an input field does.
class Chooser : public Component {
 public:
  Bindable<int> Amount;
  int shown = 0;
  void Show(int amount) {
    // Stored before the correction. If setting Amount calls Show(5) from within, the outer call
    // with 9 must not overwrite the 5 afterwards.
    shown = amount;
    if (amount > 5) Amount = 5;
  }
};
MEMBERS(Chooser, Amount, Show)

TEST_F(BinderNodeTest, AWidgetThatCorrectsItsValueShowsTheCorrectedOne) {
  Open(R"("Chooser": {}, "SimpleBinder": {"Source": "Chooser.Amount", "Target": "Chooser.Show"})");
  Chooser& chooser = *Scenes::FindFirst<Chooser>();
  // The binder calls Show(9), which sets Amount to 5 while that very binding is still at work. The
  // nested change has to be shown as well, or 9 would remain on view.
  chooser.Amount = 9;
  EXPECT_EQ(*chooser.Amount, 5);
  EXPECT_EQ(chooser.shown, 5);
}

TEST_F(BinderNodeTest, WhatAListenerSetsIsShownWhenItGoesOn) {
  Open(R"("SimpleBinder": {"Source": "Building.Labels.Name", "Target": "title:Text.text"})");
  std::string seen;
  auto name = [&] {
    building().Labels[Field::Name] = "Castle";
    // Read inside the listener, while the change of Level is still being reported. The title has
    // to be up to date here and not only when the outer assignment ends.
    seen = *title().text;
  };
  building().Level.Changed += {kNoOwner, name};
  building().Level = 2;
  EXPECT_EQ(seen, "Castle");
}

}  // namespace
