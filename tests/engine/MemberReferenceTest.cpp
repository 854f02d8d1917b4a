/*
 * Reads, writes and watches members of components through names such as "View.Count", looked up on
 * a scene object. The macros publish the members of each class, and a MemberReference made by Find
 * then converts values between their types. References can outlive what they name, a component or
 * an entry of a dictionary, and must then read as empty instead of failing. A wrong name or type
 * raises std::invalid_argument with a message that tells what is wrong.
 */
#include "engine/objects/MemberReference.h"

#include <gtest/gtest.h>

#include "engine/objects/Bindable.h"
#include "support/EngineTest.h"

namespace {

// The gap before 7 tells a value's number from its position in the list.
enum class Kind { Name, Title = 7 };
ENUM_MEMBERS(Kind, Name, Title)

class View : public Component {
 public:
  Dictionary<Kind, Bindable<std::string>> Labels;
  Bindable<int> Count{3};
  Bindable<Kind> Sort{Kind::Title};
  float share = 2.5f;
  bool open = false;
  std::string text;
  std::vector<int> list;
  Vector2 place{1, 2};
  double Half() const { return Count / 2.0; }
};
// Half is a const method, so it can be read like a field but not written.
MEMBERS(View, Labels, Count, Sort, share, open, text, list, place, Half)
class SmallView : public View {};
// Publishes nothing of its own; what View publishes is found under either class name.
MEMBERS(SmallView)

template <class Item>
class ItemRow : public Component {
  TEMPLATE_MEMBERS(ItemRow, item)
 public:
  Bindable<Item> item;
};
class NumberRow : public ItemRow<int> {};
class TextRow : public ItemRow<std::string> {};
MEMBERS(NumberRow)
MEMBERS(TextRow)

class MemberReferenceTest : public EngineTest {
 protected:
  MemberReference Find(std::string_view name) { return {object, name}; }
  // Must stay above view, whose initializer adds the component to it.
  SceneObject& object = SceneObject::New("row");
  View& view = object.Add<SmallView>();  // named by its base class throughout
};

TEST_F(MemberReferenceTest, GivesWhatItIsAskedFor) {
  view.Labels[Kind::Name] = "Drake";
  // A key may be given by name or by number: "View.Labels.7" means Title, which has no text yet.
  const std::pair<const char*, const char*> texts[] = {
      {"View.Count", "3"},     {"View.share", "2.5"}, {"View.open", "False"},
      {"View.Sort", "Title"},  {"View.Half", "1.5"},  {"View.Labels.Name", "Drake"},
      {"View.Labels.7", ""},   {"active", "True"},    {"View.enabled", "True"},
      {"SmallView.Count", "3"}};
  for (auto [name, text] : texts) EXPECT_EQ(Find(name).GetText(), text) << name;
  EXPECT_EQ(Find("View.Count").Get<float>(), 3);
  EXPECT_EQ(Find("View.share").Get<int>(), 2);
  EXPECT_EQ(Find("View.Sort").Get<std::int64_t>(), 7);
  // A number that no enumerator has is still handed over as it is.
  EXPECT_EQ(Find("View.Count").Get<Kind>(), Kind(3));
  EXPECT_EQ(Find("View.place").Get<Vector2>(), (Vector2{1, 2}));
  // A type that the value can't be turned into gives an empty result, not an exception.
  EXPECT_FALSE(Find("View.place").Get<int>());
}

TEST_F(MemberReferenceTest, MakesTheCellThatNobodyHasAskedForYet) {
  MemberReference title = Find("View.Labels.Title");
  int heard = 0;
  // Asking for the cell creates the entry, so the listener hears the later assignment through the
  // dictionary.
  title.Cell()->Changed += {kNoOwner, [&] { ++heard; }};
  view.Labels[Kind::Title] = "King";
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(title.GetText(), "King");
}

TEST_F(MemberReferenceTest, ReadsNothingFromACellThatTheMapHasDropped) {
  view.Labels[Kind::Name] = "Drake";
  MemberReference name = Find("View.Labels.Name");
  view.Labels.Remove(Kind::Name);
  EXPECT_FALSE(name);
  EXPECT_EQ(name.GetText(), "");
}

TEST_F(MemberReferenceTest, TakesOverValuesInItsOwnForm) {
  Find("View.text").SetFrom(Find("View.Count"));
  EXPECT_EQ(view.text, "3");
  Find("View.share").SetFrom(Find("View.Count"));
  EXPECT_EQ(view.share, 3);
  Find("View.open").SetFrom(Find("View.Count"));
  EXPECT_TRUE(view.open);
  Find("active").Set(0);
  EXPECT_FALSE(object.ActiveSelf());
  Find("position").Set(Vector3{1, 2, 3});
  EXPECT_EQ(object.GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
}

TEST_F(MemberReferenceTest, SaysWhatIsWrong) {
  // Each lookup is wrapped in a function, so that it throws inside the try below and not while the
  // table is built.
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { Find("Vew.Count"); }, "\"row\" has no Vew"},
      {[&] { Find("View.Cont"); }, "there is no published \"Cont\""},
      {[&] { Find("View.Labels.Nme"); }, "Kind \"Nme\""},
      {[&] { Find("View.Count.Name"); }, "has no values by their keys"},
      {[&] { Find("View.share").CheckTakes(Find("View.place")); }, "\"share\" takes a float, not"},
      {[&] { Find("View.Half").CheckTakes(Find("View.Count")); }, "can't be written"},
      {[&] { Find("View.list").Set(5); }, "not a int"}};
  for (const auto& [act, message] : cases) {
    try {
      act();
      // Reached only if nothing was thrown.
      ADD_FAILURE() << message;
    } catch (const std::invalid_argument& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
    }
  }
}

TEST_F(MemberReferenceTest, FindsWhatAClassTemplateHas) {
  // Both rows inherit the same member name from one template, but with different types.
  object.Add<NumberRow>().item = 5;
  object.Add<TextRow>().item = "five";
  EXPECT_EQ(Find("NumberRow.item").GetText() + Find("TextRow.item").GetText(), "5five");
}

TEST_F(MemberReferenceTest, IsForgottenWithItsOwner) {
  MemberReference count = Find("View.Count");
  view.Destroy();
  EXPECT_FALSE(count);
  EXPECT_EQ(count.GetText(), "");
  // Writing to a reference whose owner is gone must pass without effect or exception.
  count.Set(5);
}

}  // namespace
