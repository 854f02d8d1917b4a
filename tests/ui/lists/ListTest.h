#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/VerticalLayout.h"
#include "enums/LabelTypes.h"
#include "support/EngineTest.h"
#include "ui/lists/DynamicListView.h"

/// An item with a name, and a place in the order if it has one.
struct Acrobat : NetworkItem {
  explicit Acrobat(std::string name, int rank = 0) : name(std::move(name)), rank(rank) {}
  virtual ~Acrobat() = default;
  int CompareTo(const Acrobat* other) const { return rank - other->rank; }

  std::string name;
  int rank;
  std::function<void()> whenShown;
};

class AcrobatView : public ItemView<Ref<Acrobat>> {
 public:
  void Refresh() override {
    ItemView::Refresh();
    ++refreshes;
    Labels[LabelTypes::Name] = Item() ? Item()->name : "-";
    if (Item() && Item()->whenShown) Item()->whenShown();
  }
  void RunActivation() override { ++activations; }

  int refreshes = 0, activations = 0;
};

/// Lists of acrobats whose rows write their names on a text.
class ListTest : public EngineTest {
 protected:
  using Acrobats = std::vector<Ref<Acrobat>>;

  ListTest() { WriteRow("row", "AcrobatView"); }

  void WriteRow(const std::string& name, const std::string& view) {
    WriteContent("templates/" + name + ".json",
                 R"({"name": ")" + name + R"(", "rect": {}, "components": {")" + view +
                     R"(": {}, "Text": {}, "SimpleBinder": {"Source": ")" + view +
                     R"(.Labels.Name", "Target": "Text.text"}}})");
  }

  /// A scene with one list, whose row is the template above unless the settings say otherwise.
  template <class List>
  List& Open(const std::string& type, const std::string& settings = "",
             const std::string& others = "") {
    WriteContent("scenes/page.json", R"({"objects": [{"name": "list", "rect": {}, "components": {
        "VerticalLayout": {}, )" + others +
                                         "\"" + type + R"(": {"ViewPrefab": {"template": "row"}
        )" + (settings.empty() ? "" : ", ") +
                                         settings + "}}}]}");
    EXPECT_EQ(Load("page"), "");
    return *Scenes::FindFirst<List>();
  }

  static Acrobats Named(const std::string& letters) {
    Acrobats acrobats;
    for (char letter : letters) acrobats.push_back(New<Acrobat>(std::string(1, letter)));
    return acrobats;
  }

  /// What the player reads on the list, from its first row to the last.
  static std::string Texts(const DynamicListViewBase& list) {
    std::string all;
    for (int i = 0; i < list.Container->ChildCount(); ++i) {
      const SceneObject& row = list.Container->Child(i).Object();
      if (row.ActiveInHierarchy() && !row.Destroyed()) all += *row.Get<Text>()->text;
    }
    return all;
  }
};
