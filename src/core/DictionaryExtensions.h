#pragma once

#include <vector>

#include "core/DictionaryWithDefault.h"
#include "engine/language/Format.h"

/// The value of a key, or another one where the key is missing.
template <class Key, class Value>
Value TryGetWithDefault(const Dictionary<Key, Value>& dictionary,
                        typename Dictionary<Key, Value>::KeyView key, Value fallback) {
  const Value* value = dictionary.Find(key);
  return value ? *value : fallback;
}

/// A map with defaults has a value for every key.
template <class Key, class Value>
Value TryGetWithDefault(const DictionaryWithDefault<Key, Value>& dictionary,
                        typename Dictionary<Key, Value>::KeyView key, Value) {
  return dictionary[key];
}

/// The values in their order, in a list of their own.
template <class Key, class Value>
std::vector<Value> GetValues(const Dictionary<Key, Value>& dictionary) {
  std::vector<Value> values;
  values.reserve(dictionary.size());
  for (auto& [key, value] : dictionary) values.push_back(value);
  return values;
}

/// "{ a=1  b=2 }", for logs.
template <class Key, class Value>
std::string ToDebugString(const Dictionary<Key, Value>& dictionary) {
  std::string text = "{";
  for (auto& [key, value] : dictionary) text += Format(" {0}={1} ", key, value);
  return text + "}";
}
