#pragma once

#include <optional>
#include <span>

#include "engine/language/DateTime.h"
#include "engine/language/FormatError.h"
#include "engine/language/NumberText.h"
#include "engine/values/EnumInfo.h"

/// One thing to write into a text. Refers to it: for use within the call that it is made for.
///
/// Texts stand for themselves, an absent one for nothing; enumerations give their member's name;
/// everything else is written by the function ToText for its type, which may take a pattern.
class FormatArgument {
 public:
  template <class T>
  FormatArgument(const T& value) : value_(&value), write_(&Write<T>) {}

  std::string Write(std::string_view pattern) const { return write_(value_, pattern); }

 private:
  template <class T>
  static std::string Text(const T& value, std::string_view pattern) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      return std::string(std::string_view(value));
    } else if constexpr (std::is_same_v<T, char>) {
      return {value};
    } else if constexpr (std::is_enum_v<T>) {
      return EnumName(value);
    } else if constexpr (requires { ToText(value, pattern); }) {
      return ToText(value, pattern);
    } else if constexpr (requires { value.has_value(); }) {
      return value ? Text(*value, pattern) : std::string();
    } else {
      return ToText(value);
    }
  }
  template <class T>
  static std::string Write(const void* value, std::string_view pattern) {
    return Text(*static_cast<const T*>(value), pattern);
  }

  const void* value_;
  std::string (*write_)(const void* value, std::string_view pattern);
};

/// Fills in a format text: "{0}" is the first argument, "{1,-10}" the second in 10 places, from the
/// left, "{0:N0}" one with a pattern, "{{" a brace. Throws FormatError where the text is malformed
/// or asks for an argument that isn't there.
std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  if constexpr (sizeof...(args) == 0) {
    return FormatWith(format, {});
  } else {
    const FormatArgument arguments[] = {args...};
    return FormatWith(format, arguments);
  }
}
