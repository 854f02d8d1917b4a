#pragma once

#include <vector>

#include "engine/objects/Content.h"

/// A value that changes over time, drawn through keys. It holds the first key's value before it and
/// the last one's after it. Two keys at one time are a jump: from that time on the later one holds.
///
/// In content each key is a time, a value and, if it is no corner, its bend:
/// [[0, 0], [0.2, 1.1, "Smooth"], [0.3, 1, "Flat"]]
struct Curve {
  /// How the curve passes a key: with a corner, without one, or level for a moment.
  enum class Bend { Corner, Smooth, Flat };
  struct Key {
    float time = 0, value = 0;
    Bend bend = Bend::Corner;
  };

  std::vector<Key> keys;  // by time

  static Curve Linear(Key from, Key to) { return {{from, to}}; }
  static Curve EaseInOut(Key from, Key to);

  /// 0 without keys, like the next.
  float At(float time) const;
  /// The time of the last key.
  float Duration() const { return keys.empty() ? 0 : keys.back().time; }

  /// Time and bend of one of the keys that content lists, whatever their values are.
  static Key ReadKey(const ContentValue& keys, std::size_t index);

 private:
  /// What the curve would rise by along a stretch, if it kept its slope at a key.
  float RiseAt(const Key& key, float stretch, float straight) const;
};

template <>
struct Content<Curve> : ContentOfValue<Curve> {};
