#pragma once

#include "core/EnumUtils.h"
#include "engine/language/Format.h"

/// Small values by name, as the save file keeps them: as text, under the hash of the name, for
/// which upper and lower case are the same. Readers answer with the fallback where nothing is
/// stored, or nothing of that kind.
class PropertyList {
 public:
  using Properties = Dictionary<std::uint32_t, std::string>;

  /// Stores a text, number, flag or enumeration member, in place of an earlier one.
  void AddProperty(std::string_view name, const FormatArgument& value);
  bool RemoveProperty(std::string_view name);
  bool PropertyValid(std::string_view name) const { return Find(name) != nullptr; }

  std::string AsString(std::string_view name, std::string_view fallback = {}) const;
  bool AsBool(std::string_view name, bool fallback) const { return As(name, fallback); }
  int AsInt(std::string_view name, int fallback) const { return As(name, fallback); }
  std::int64_t AsLong(std::string_view name, std::int64_t fallback) const {
    return As(name, fallback);
  }
  float AsFloat(std::string_view name, float fallback) const { return As(name, fallback); }
  double AsDouble(std::string_view name, double fallback) const { return As(name, fallback); }
  template <class E>
  E AsEnum(std::string_view name, E fallback) const {
    const std::string* text = Find(name);
    return text ? EnumUtils::SafeParse(*text, fallback) : fallback;
  }

  /// All of it, by hash.
  Properties properties;

 private:
  const std::string* Find(std::string_view name) const;
  template <class N>
  N As(std::string_view name, N fallback) const {
    const std::string* text = Find(name);
    return text ? Parse<N>(*text).value_or(fallback) : fallback;
  }
};
