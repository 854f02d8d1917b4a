/*
 * Parses a content file into JSON that its values then point into, and refuses it when a record
 * names a field twice.
 */
#include "engine/content/ContentFile.h"

#include <unordered_set>

#include "engine/language/JsonValue.h"

namespace {

/// Of fields that stand twice in one { }, one would be lost without a word.
void RefuseTwins(const JsonValue& value, std::string place) {
  if (auto* list = value.As<JsonValue::List>()) {
    for (const JsonValue& one : *list) RefuseTwins(one, place);
  }
  auto* record = value.As<JsonValue::Record>();
  if (!record) return;
  // Starting from "a.json: ", a record named Menu that holds one named Ok gives "a.json: Menu/Ok".
  if (auto name = value.TextOf("name")) place += (place.ends_with(' ') ? "" : "/") + *name;
  std::unordered_set<std::string_view> names;
  for (const auto& [name, field] : *record) {
    if (!names.insert(name).second) {
      throw ContentError(place + ": \"" + name + "\" stands twice in one { }");
    }
    RefuseTwins(field, place);
  }
}

}  // namespace

ContentFile::ContentFile(const ContentBytes& file) : name(file.path.string()) {
  try {
    json_ = std::make_unique<JsonValue>(JsonValue::Parse(file.bytes));
  } catch (const JsonError& error) {
    throw ContentError(name + ": " + error.what());
  }
  RefuseTwins(*json_, name + ": ");
}

// Defined here, where JsonValue is a complete type, as unique_ptr needs it for the deletion.
ContentFile::~ContentFile() = default;
