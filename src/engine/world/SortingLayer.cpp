/*
 * Gives each sorting layer its place in the list of names, for code that knows the name and for
 * content that holds it.
 */
#include "engine/world/SortingLayer.h"

#include "engine/content/ContentFile.h"
#include "engine/values/Global.h"

namespace {

Global<std::vector<std::string>> names;

const std::vector<std::string>& Names() {
  // An empty list counts as not yet read, so the file is read when a name is first looked up.
  if (names.empty()) {
    Content<std::vector<std::string>>::Load(
        names, ContentFile(ContentBytes::Read("sorting_layers.json")).Value());
  }
  return names;
}

}  // namespace

SortingLayer SortingLayer::Named(std::string_view name) {
  const auto& all = Names();
  auto found = std::find(all.begin(), all.end(), name);
  if (found == all.end()) {
    throw ContentError("there is no sorting layer \"" + std::string(name) + "\"");
  }
  return {int(found - all.begin())};
}

template <>
void ContentOfValue<SortingLayer>::Load(SortingLayer& field, const ContentValue& value) {
  try {
    field = SortingLayer::Named(value.Text());
  } catch (const ContentError& error) {
    value.Fail(error.what());
  }
}
