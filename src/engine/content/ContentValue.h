#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

class JsonValue;
class SceneObject;

/// A mistake in a content file. The text names the file, the place in it and what is wrong.
class ContentError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// One value of a content file that is being read, with the place where it stands. Every read that
/// does not fit the value throws a ContentError that names that place.
class ContentValue {
 public:
  /// `object` is the scene object from which references in the value are looked up, if any.
  ContentValue(const JsonValue& json, std::string place, SceneObject* object = nullptr);

  bool IsText() const;
  bool IsNumber() const;
  bool IsList() const;
  bool IsRecord() const;
  bool IsNull() const;

  bool Flag() const;
  double Number() const;
  /// A whole number within the limits.
  long long Whole(long long least, long long greatest) const;
  const std::string& Text() const;

  /// Of a list.
  std::size_t Size() const;
  ContentValue At(std::size_t index) const;

  /// Of a record, in the order of the file.
  bool Has(std::string_view name) const;
  ContentValue operator[](std::string_view name) const;
  void ForEach(
      const std::function<void(const std::string& name, const ContentValue&)>& visit) const;

  [[noreturn]] void Fail(const std::string& why) const;

  SceneObject* Object() const { return object_; }
  /// The same value, named by another place, with references looked up from an object there.
  ContentValue Renamed(std::string place, SceneObject* object = nullptr) const;
  /// The same value, with references looked up from that object.
  ContentValue Seen(SceneObject& from) const { return Renamed(place_, &from); }

 private:
  const JsonValue* json_;
  std::string place_;
  SceneObject* object_;
};
