#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

/// What a Dictionary does whatever its types are: it hands out slots, the one freed last first, and
/// finds them again by hash. What lies in a slot never moves.
class SlotTable {
 public:
  static constexpr std::uint32_t kNone = ~0u;

  SlotTable() = default;
  SlotTable(SlotTable&& other) noexcept { Swap(other); }
  void Swap(SlotTable& other) noexcept;

  std::uint32_t Count() const { return count_; }
  std::uint32_t Used() const { return used_; }

  static std::uint32_t Hash(std::size_t hash) {
    return static_cast<std::uint32_t>(hash * 0x9E3779B97F4A7C15u >> 32) | kFilled;
  }
  /// The slots that share a bucket with this hash; most of them have it.
  std::uint32_t First(std::uint32_t hash) const {
    return buckets_.empty() ? kNone : buckets_[hash >> shift_];
  }
  std::uint32_t Following(std::uint32_t slot) const { return slots_[slot].next; }
  std::uint32_t HashOf(std::uint32_t slot) const { return slots_[slot].hash; }
  void* Place(std::uint32_t slot) const { return slots_[slot].place; }

  /// The first filled slot from here on, below `end`.
  std::uint32_t Next(std::uint32_t slot, std::uint32_t end) const {
    for (end = end < used_ ? end : used_; slot < end; ++slot) {
      if (slots_[slot].hash) return slot;
    }
    return kNone;
  }
  bool Filled(std::uint32_t slot) const { return slot < used_ && slots_[slot].hash; }

  /// A slot to construct in. It counts as filled from Fill to Empty, and is given back by Free.
  std::uint32_t Take(std::size_t size);
  void Fill(std::uint32_t slot, std::uint32_t hash);
  void Empty(std::uint32_t slot);
  void Free(std::uint32_t slot, std::size_t size);
  /// Starts the order afresh if every slot has been given back.
  void Restart();

  [[noreturn]] static void ThrowNoEntry(std::string_view key);
  [[noreturn]] static void ThrowDuplicate(std::string_view key);

 private:
  static constexpr std::uint32_t kFilled = 1;
  struct Slot {
    void* place = nullptr;
    std::uint32_t hash = 0;  // 0 when nothing is in it
    std::uint32_t next = kNone;
  };

  void Grow(std::size_t size);

  std::vector<Slot> slots_;
  std::vector<std::uint32_t> buckets_;
  std::vector<std::vector<std::byte>> blocks_;
  std::uint32_t used_ = 0;   // slots that were ever taken
  std::uint32_t taken_ = 0;  // and not given back
  std::uint32_t count_ = 0;
  std::uint32_t free_ = kNone;
  std::uint32_t shift_ = 0;
};
