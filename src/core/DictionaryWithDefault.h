#pragma once

#include "engine/language/Dictionary.h"

/// A Dictionary in which a missing key means that nothing is stored for it: reading one gives the
/// default value, 0, false or an empty reference, and stores nothing.
template <class Key, class Value>
class DictionaryWithDefault : public Dictionary<Key, Value> {
 public:
  using typename Dictionary<Key, Value>::KeyView;
  using Dictionary<Key, Value>::Dictionary;

  const Value& operator[](KeyView key) const {
    const Value* value = this->Find(key);
    return value ? *value : Default();
  }

  /// Adds the entry or replaces its value.
  void Set(KeyView key, Value value) { Dictionary<Key, Value>::operator[](key) = std::move(value); }

  /// The first value that fits, or the default.
  template <class Predicate>
  const Value& FindValue(Predicate fits) const {
    for (auto& [key, value] : *this) {
      if (fits(value)) return value;
    }
    return Default();
  }

 private:
  static const Value& Default() {
    static const Value value{};
    return value;
  }
};
