#include <map>

#include "engine/assets/Sprite.h"
#include "enums/FlagTypes.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// An entry that the scene describes, by the keys under which views publish their values:
/// { "Labels": { "Name": "Ysolde" }, "Images": { "Icon": "monsters/ram" } }
struct ExampleItem {
  std::map<std::string, std::string> Labels;
  std::map<std::string, Handle<Sprite>> Images;
  std::map<std::string, float> Stats;
  std::map<std::string, bool> Flags;
};

class ExampleItemView : public ItemView<Ref<ExampleItem>> {
 public:
  void Refresh() override;
};

/// A list of such entries, for pages that show how lists look.
class ExampleListView : public DynamicListView<ExampleItemView> {
 public:
  std::vector<ExampleItem> examples;

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(ExampleItem, Labels, Images, Stats, Flags)
MEMBERS(ExampleItemView)
MEMBERS(ExampleListView, examples)

namespace {

template <class Key, class Cell, class Value>
void Fill(DictionaryWithNew<Key, Cell>& cells, const std::map<std::string, Value>& values) {
  BindingUtils::ClearValues(cells);
  for (const auto& [name, value] : values) cells[Key(FindEnumKey(typeid(Key), name))] = value;
}

}  // namespace

void ExampleItemView::Refresh() {
  ItemView::Refresh();
  if (!Item()) return;
  Fill(Labels, Item()->Labels);
  Fill(Images, Item()->Images);
  Fill(Stats, Item()->Stats);
  Fill(Flags, Item()->Flags);
}

void ExampleListView::OnEnable() {
  DynamicListView::OnEnable();
  std::vector<Ref<ExampleItem>> items;
  for (const ExampleItem& example : examples) items.push_back(New<ExampleItem>(example));
  SetItems(items);
}
