/*
 * Turns names into keys and values into text; storing, removing and finding all go through KeyOf,
 * so they agree on the key. Names with equal hashes share one entry.
 */
#include "saving/PropertyList.h"

#include <algorithm>

#include "engine/language/CRCUtils.h"

namespace {
std::uint32_t KeyOf(std::string_view name) {
  return CRCUtils::Generate(name, CRCUtils::Case::Lower);
}
}  // namespace

void PropertyList::AddProperty(std::string_view name, const FormatArgument& value) {
  // An empty name stores nothing and raises no error.
  if (name.empty()) return;
  std::string text = value.Write({});
  // The save file keeps each value on one line.
  std::replace_if(
      text.begin(), text.end(), [](char c) { return c == '\n' || c == '\r'; }, ' ');
  // A value "a\r\nb" is stored with two spaces, so its length stays the same.
  properties[KeyOf(name)] = std::move(text);
}

bool PropertyList::RemoveProperty(std::string_view name) { return properties.Remove(KeyOf(name)); }

std::string PropertyList::AsString(std::string_view name, std::string_view fallback) const {
  const std::string* text = Find(name);
  return text ? *text : std::string(fallback);
}

const std::string* PropertyList::Find(std::string_view name) const {
  return properties.Find(KeyOf(name));
}
