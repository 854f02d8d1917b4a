#pragma once

#include <map>

#include "ui/lists/DynamicListView.h"

class Sprite;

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
