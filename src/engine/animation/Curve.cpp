/*
 * Reads the keys of a curve and finds its value between them. ReadKey refuses keys that go back in
 * time, and At depends on that order for its binary search.
 */
#include "engine/animation/Curve.h"

#include <algorithm>

#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(Curve::Bend, Corner, Smooth, Flat)

Curve::Key Curve::ReadKey(const ContentValue& keys, std::size_t index) {
  const ContentValue key = keys.At(index);
  // Equal times pass, as two keys at one time make a jump.
  if (index > 0 && key.At(0).Number() < keys.At(index - 1).At(0).Number()) {
    key.Fail("expected a later time than before");
  }
  Key read{.time = float(key.At(0).Number())};
  if (key.Size() > 2) Content<Bend>::Load(read.bend, key.At(2));
  return read;
}

template <>
void ContentOfValue<Curve>::Load(Curve& field, const ContentValue& value) {
  field.keys.clear();
  for (std::size_t i = 0; i < value.Size(); ++i) {
    Curve::Key& key = field.keys.emplace_back(Curve::ReadKey(value, i));
    key.value = float(value.At(i).At(1).Number());
  }
}

Curve Curve::EaseInOut(Key from, Key to) {
  from.bend = to.bend = Bend::Flat;
  return Linear(from, to);
}

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  // Finds the first key later than the time, so the span below is never 0, and at a jump the later
  // key counts.
  auto next = std::upper_bound(keys.begin(), keys.end(), time,
                               [](float time, const Key& key) { return time < key.time; });
  if (next == keys.begin()) return next->value;
  const Key& from = next[-1];
  if (next == keys.end()) return from.value;

  // A straight line, and what the bends at both ends add to it.
  float span = next->time - from.time, rise = next->value - from.value;
  float part = (time - from.time) / span;
  // Two flat keys from 0 to 1 give -1 for both; a quarter of the way the value is 0.25 + 0.1875 *
  // -0.5 = 0.15625.
  float leaving = RiseAt(from, span, rise) - rise;
  float arriving = RiseAt(*next, span, rise) - rise;
  return from.value + rise * part + part * (1 - part) * (leaving * (1 - part) - arriving * part);
}

/// A smooth key at a peak is level, so that the curve doesn't pass it.
float Curve::RiseAt(const Key& key, float stretch, float straight) const {
  if (key.bend == Bend::Corner) return straight;
  if (key.bend == Bend::Flat) return 0;
  // Compares addresses, so the key must be an element of keys and no copy.
  if (&key == &keys.front() || &key == &keys.back()) return straight;
  const Key &before = (&key)[-1], &after = (&key)[1];
  if (before.time == key.time || after.time == key.time) return straight;
  if ((after.value - key.value) * (key.value - before.value) <= 0) return 0;
  // The slope between the neighbours: for a key (1, 1) between (0, 0) and (3, 4) it is 4/3, which
  // rises by about 2.67 over a stretch of 2.
  return (after.value - before.value) / (after.time - before.time) * stretch;
}
