#include "engine/content/ContentValue.h"

#include <cmath>
#include <nlohmann/json.hpp>

ContentValue::ContentValue(const Json& json, std::string place, SceneObject* object)
    : json_(&json), place_(std::move(place)), object_(object) {}

bool ContentValue::IsText() const { return json_->is_string(); }
bool ContentValue::IsNumber() const { return json_->is_number(); }
bool ContentValue::IsList() const { return json_->is_array(); }
bool ContentValue::IsRecord() const { return json_->is_object(); }
bool ContentValue::IsNull() const { return json_->is_null(); }

void ContentValue::Fail(const std::string& why) const { throw ContentError(place_ + ": " + why); }

bool ContentValue::Flag() const {
  if (!json_->is_boolean()) Fail("expected true or false");
  return json_->get<bool>();
}

double ContentValue::Number() const {
  if (!IsNumber()) Fail("expected a number");
  return json_->get<double>();
}

long long ContentValue::Whole(long long least, long long greatest) const {
  if (!json_->is_number_integer()) Fail("expected a whole number");
  if (json_->is_number_unsigned() && json_->get<unsigned long long>() > (1ull << 63) - 1) {
    Fail("the number is too large");
  }
  auto number = json_->get<long long>();
  if (number < least || number > greatest) {
    Fail("expected a number from " + std::to_string(least) + " to " + std::to_string(greatest));
  }
  return number;
}

const std::string& ContentValue::Text() const {
  if (!IsText()) Fail("expected a text");
  return json_->get_ref<const std::string&>();
}

std::size_t ContentValue::Size() const {
  if (!IsList()) Fail("expected a list");
  return json_->size();
}

ContentValue ContentValue::At(std::size_t index) const {
  if (!IsList()) Fail("expected a list");
  if (index >= json_->size())
    Fail("the list has only " + std::to_string(json_->size()) + " values");
  return {(*json_)[index], place_ + "[" + std::to_string(index) + "]", object_};
}

bool ContentValue::Has(std::string_view name) const {
  return IsRecord() && json_->find(std::string(name)) != json_->end();
}

ContentValue ContentValue::operator[](std::string_view name) const {
  if (!IsRecord()) Fail("expected { }");
  auto found = json_->find(std::string(name));
  if (found == json_->end()) Fail("there is no \"" + std::string(name) + "\"");
  return {*found, place_ + "." + std::string(name), object_};
}

void ContentValue::ForEach(
    const std::function<void(const std::string& name, const ContentValue&)>& visit) const {
  if (!IsRecord()) Fail("expected { }");
  for (const auto& [name, value] : json_->items()) {
    visit(name, {value, place_ + "." + name, object_});
  }
}

ContentValue ContentValue::Renamed(std::string place, SceneObject* object) const {
  return {*json_, std::move(place), object};
}
