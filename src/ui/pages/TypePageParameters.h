#pragma once

#include <string>

/// For pages that need to be told one value.
template <class T>
struct TypePageParameters {
  T value{};
  bool operator==(const TypePageParameters&) const = default;
};
using BooleanPageParameters = TypePageParameters<bool>;
using IntegerPageParameters = TypePageParameters<int>;
using StringPageParameters = TypePageParameters<std::string>;
