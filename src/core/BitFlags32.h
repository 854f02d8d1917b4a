#pragma once

#include "core/EnumUtils.h"
#include "engine/language/Numbers.h"

/// A set of up to 32 small numbers in one whole number: bit i tells whether i is in it. Of an index
/// only the lowest 5 bits count.
struct BitFlags32 {
  std::int32_t m_flags = 0;

  constexpr BitFlags32(std::int32_t flags = 0) : m_flags(flags) {}

  /// Every bit of the mask; any of them; these and no others.
  constexpr bool isSet(std::int32_t mask) const { return (m_flags & mask) == mask; }
  constexpr bool isAnySet(std::int32_t mask = -1) const { return (m_flags & mask) != 0; }
  constexpr bool isAllSet(std::int32_t flags) const { return m_flags == flags; }
  constexpr void set(std::int32_t mask, bool value) {
    m_flags = value ? m_flags | mask : m_flags & ~mask;
  }

  constexpr bool isIndexSet(int index) const { return isSet(ShiftLeft(1, index)); }
  constexpr void setIndex(int index, bool value) { set(ShiftLeft(1, index), value); }
  constexpr void clear() { m_flags = 0; }

  /// All members of an enumeration of masks.
  template <class E>
  static BitFlags32 AllSelected() {
    BitFlags32 all;
    for (E value : EnumUtils::GetValues<E>()) all.set(std::int32_t(value), true);
    return all;
  }
  /// All members of an enumeration that is numbered from 0.
  template <class E>
  static BitFlags32 AllSelectedNonFlags() {
    BitFlags32 all;
    for (E value : EnumUtils::GetValues<E>()) all.setIndex(int(value), true);
    return all;
  }
};
