#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// Says what is wrong with a JSON text, and where.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// A value of a JSON text, with all that it holds. For those who read what others wrote, everything
/// that is missing or of another kind is simply not there.
class JsonValue {
 public:
  using List = std::vector<JsonValue>;
  /// In the order of the text, with every field that stands there twice.
  using Record = std::vector<std::pair<std::string, JsonValue>>;
  using Texts = std::map<std::string, std::string, std::less<>>;

  /// Comments are allowed. Throws a JsonError for malformed texts.
  static JsonValue Parse(std::string_view text);
  /// Null for malformed texts.
  static JsonValue ParseOrNull(std::string_view text);

  JsonValue() = default;
  JsonValue(std::same_as<bool> auto flag) : value_(flag) {}  // no pointer is one
  JsonValue(std::int64_t number) : value_(number) {}
  JsonValue(double number) : value_(number) {}
  JsonValue(std::string text) : value_(std::move(text)) {}
  JsonValue(List list) : value_(std::move(list)) {}
  JsonValue(Record record) : value_(std::move(record)) {}
  explicit JsonValue(const Texts& texts) : value_(Record(texts.begin(), texts.end())) {}

  /// Null unless the value is a bool, std::int64_t, double, std::string, List or Record.
  template <class T>
  const T* As() const {
    return std::get_if<T>(&value_);
  }
  template <class T>
  T* As() {
    return std::get_if<T>(&value_);
  }
  bool IsNull() const { return value_.index() == 0; }

  /// Empty unless the value is a record.
  const Record& Fields() const;
  /// The field of a record, of two the last. Null where there is none.
  const JsonValue* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  std::optional<std::string> TextOf(std::string_view name) const;
  /// Empty unless the field is a list.
  const List& ListOf(std::string_view name) const;

  /// A record that holds nothing but texts. Throws a JsonError for any other value.
  Texts AllTexts() const;

  /// In one line, or with every value in its own, indented by so many blanks.
  std::string Write(int indent = -1) const;

 private:
  std::variant<std::nullptr_t, bool, std::int64_t, double, std::string, List, Record> value_;
};
