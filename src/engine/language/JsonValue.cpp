/*
 * Turns JSON text into a tree of JsonValue and back, with nlohmann's library doing the parsing and
 * the writing. On the way in, the parser calls Builder for what it meets, and Builder puts each
 * value straight into its place in the tree. On the way out, ToLibrary copies the tree into the
 * library's own type, which is then dumped. The lookups in between answer a missing or unfitting
 * field with nothing, while AllTexts throws.
 */
#include "engine/language/JsonValue.h"

#include <limits>
#include <nlohmann/json.hpp>
#include <ranges>

namespace {

using Library = nlohmann::ordered_json;
using List = JsonValue::List;
using Record = JsonValue::Record;

/// Puts a value together from what the parser finds.
class Builder : public nlohmann::json_sax<Library> {
 public:
  JsonValue result;

  bool null() override { return Add({}); }
  bool boolean(bool flag) override { return Add(flag); }
  bool number_integer(std::int64_t number) override { return Add(number); }
  // What fits goes in as std::int64_t, so that readers have one whole type to ask for. From
  // 9223372036854775808 on it becomes a double, which may lose the last digits.
  bool number_unsigned(std::uint64_t number) override {
    if (number > std::uint64_t(std::numeric_limits<std::int64_t>::max())) {
      return Add(double(number));
    }
    return Add(std::int64_t(number));
  }
  bool number_float(double number, const std::string&) override { return Add(number); }
  bool string(std::string& text) override { return Add(std::move(text)); }
  bool binary(Library::binary_t&) override { return false; }

  bool start_object(std::size_t) override { return Open(Record()); }
  bool key(std::string& name) override {
    // The field starts as null, and the value that follows is written over it by way of Place. A
    // name that comes twice gets two entries.
    open_.back()->As<Record>()->emplace_back(std::move(name), JsonValue());
    return true;
  }
  bool end_object() override { return Close(); }
  bool start_array(std::size_t) override { return Open(List()); }
  bool end_array() override { return Close(); }

  bool parse_error(std::size_t, const std::string&, const Library::exception& error) override {
    std::string why = error.what();
    throw JsonError(why.substr(why.find("] ") + 2));  // without the library's number
  }

 private:
  /// Those who read a value go down into it by recursion.
  static constexpr std::size_t kDeepest = 100;

  // Where the next value belongs: the root while nothing is open, the field that key() has just
  // added, or a new element at the end of the list.
  JsonValue& Place() {
    if (open_.empty()) return result;
    if (auto* record = open_.back()->As<Record>()) return record->back().second;
    return open_.back()->As<List>()->emplace_back();
  }
  bool Add(JsonValue value) {
    Place() = std::move(value);
    return true;
  }
  bool Open(JsonValue value) {
    // A hundred brackets may be open at once; the next one throws.
    if (open_.size() == kDeepest) throw JsonError("the brackets are nested too deep");
    JsonValue& place = Place();
    // The value has to be in the tree before its address is kept, since the parameter is gone
    // after the call.
    place = std::move(value);
    open_.push_back(&place);
    return true;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }

  // The open lists and records, outermost first. Only the innermost one grows, so a vector that
  // moves its elements never moves one that is pointed to from here.
  std::vector<JsonValue*> open_;
};

Library ToLibrary(const JsonValue& value) {
  if (auto* flag = value.As<bool>()) return *flag;
  if (auto* whole = value.As<std::int64_t>()) return *whole;
  if (auto* number = value.As<double>()) return *number;
  if (auto* text = value.As<std::string>()) return *text;
  if (auto* list = value.As<List>()) {
    Library all = Library::array();
    for (const JsonValue& one : *list) all.push_back(ToLibrary(one));
    return all;
  }
  if (auto* record = value.As<Record>()) {
    Library all = Library::object();
    // Of two fields with the same name the later value wins, as in Find.
    for (const auto& [name, field] : *record) all[name] = ToLibrary(field);
    return all;
  }
  return nullptr;
}

}  // namespace

JsonValue JsonValue::Parse(std::string_view text) {
  Builder builder;
  // The result needs no check, because parse_error leaves by an exception. Being strict, the
  // parser also refuses text that follows the value.
  Library::sax_parse(text, &builder, Library::input_format_t::json, /*strict=*/true,
                     /*ignore_comments=*/true);
  return std::move(builder.result);
}

JsonValue JsonValue::ParseOrNull(std::string_view text) try {
  return Parse(text);
} catch (const JsonError&) {
  // The same result as for the valid text "null", so callers can't tell the two apart.
  return {};
}

const JsonValue::Record& JsonValue::Fields() const {
  static const Record none;
  const auto* record = As<Record>();
  return record ? *record : none;
}

const JsonValue* JsonValue::Find(std::string_view name) const {
  // Walks from the back, so the last of several equal names is found first. The pointer leads into
  // this value and is good only while the record stays unchanged.
  for (const auto& [field, value] : Fields() | std::views::reverse) {
    if (field == name) return &value;
  }
  return nullptr;
}

std::optional<std::string> JsonValue::TextOf(std::string_view name) const {
  const JsonValue* field = Find(name);
  const std::string* text = field ? field->As<std::string>() : nullptr;
  return text ? std::optional(*text) : std::nullopt;
}

const JsonValue::List& JsonValue::ListOf(std::string_view name) const {
  static const List none;
  const JsonValue* field = Find(name);
  const List* list = field ? field->As<List>() : nullptr;
  return list ? *list : none;
}

JsonValue::Texts JsonValue::AllTexts() const {
  const auto* record = As<Record>();
  if (!record) throw JsonError("expected { }");
  Texts texts;
  for (const auto& [name, value] : *record) {
    const auto* text = value.As<std::string>();
    if (!text) throw JsonError("\"" + name + "\" is no text");
    texts[name] = *text;
  }
  return texts;
}

std::string JsonValue::Write(int indent) const {
  // Signs outside ASCII are written as they are, and bytes that are not valid UTF-8 are replaced
  // instead of throwing.
  return ToLibrary(*this).dump(indent, ' ', false, Library::error_handler_t::replace);
}
