/*
 * Gives checked access to parsed JSON: a typed read either returns the value or throws a
 * ContentError that names the place. Steps into lists and records yield new ContentValues that
 * point into the same JSON, which has to outlive them. The place grows with each step, and the
 * object is passed on: the field units and then index 2 in a.json make "a.json.units[2]".
 */
#include "engine/content/ContentValue.h"

#include "engine/language/JsonValue.h"

using List = JsonValue::List;
using Record = JsonValue::Record;

ContentValue::ContentValue(const JsonValue& json, std::string place, SceneObject* object)
    : json_(&json), place_(std::move(place)), object_(object) {}

bool ContentValue::IsText() const { return json_->As<std::string>() != nullptr; }
bool ContentValue::IsNumber() const { return json_->As<std::int64_t>() || json_->As<double>(); }
bool ContentValue::IsList() const { return json_->As<List>() != nullptr; }
bool ContentValue::IsRecord() const { return json_->As<Record>() != nullptr; }
bool ContentValue::IsNull() const { return json_->IsNull(); }

// Does not return, so callers may use their pointers right after the check.
void ContentValue::Fail(const std::string& why) const { throw ContentError(place_ + ": " + why); }

bool ContentValue::Flag() const {
  auto* flag = json_->As<bool>();
  if (!flag) Fail("expected true or false");
  return *flag;
}

double ContentValue::Number() const {
  if (!IsNumber()) Fail("expected a number");
  auto* whole = json_->As<std::int64_t>();
  // Whole numbers are held apart from fractions, so both types are tried. Beyond 2^53 a whole one
  // may be rounded.
  return whole ? double(*whole) : *json_->As<double>();
}

long long ContentValue::Whole(long long least, long long greatest) const {
  // A number held as a double is refused, even when it has no fraction. Both limits are included.
  auto* number = json_->As<std::int64_t>();
  if (!number) Fail("expected a whole number");
  if (*number < least || *number > greatest) {
    Fail("expected a number from " + std::to_string(least) + " to " + std::to_string(greatest));
  }
  return *number;
}

// The reference points into the JSON and lasts only as long as that does.
const std::string& ContentValue::Text() const {
  auto* text = json_->As<std::string>();
  if (!text) Fail("expected a text");
  return *text;
}

std::size_t ContentValue::Size() const {
  auto* list = json_->As<List>();
  if (!list) Fail("expected a list");
  return list->size();
}

ContentValue ContentValue::At(std::size_t index) const {
  // Size throws for what is no list, so the access below finds one.
  if (index >= Size()) Fail("the list has only " + std::to_string(Size()) + " values");
  return {(*json_->As<List>())[index], place_ + "[" + std::to_string(index) + "]", object_};
}

bool ContentValue::Has(std::string_view name) const { return json_->Has(name); }

ContentValue ContentValue::operator[](std::string_view name) const {
  if (!IsRecord()) Fail("expected { }");
  const JsonValue* found = json_->Find(name);
  // A missing field is an error; for an optional one, ask Has first.
  if (!found) Fail("there is no \"" + std::string(name) + "\"");
  return {*found, place_ + "." + std::string(name), object_};
}

void ContentValue::ForEach(
    const std::function<void(const std::string& name, const ContentValue&)>& visit) const {
  auto* record = json_->As<Record>();
  if (!record) Fail("expected { }");
  // The ContentValue is gone after each call, so a visitor that keeps it has to copy it.
  for (const auto& [name, value] : *record) visit(name, {value, place_ + "." + name, object_});
}

// An object that is not given becomes null; this value's own is not taken over.
ContentValue ContentValue::Renamed(std::string place, SceneObject* object) const {
  return {*json_, std::move(place), object};
}
