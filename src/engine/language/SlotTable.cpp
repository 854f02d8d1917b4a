/*
 * Runs hash chains and a list of free slots through the same `next` links, over memory in blocks
 * that stay put while the table grows. A slot passes through Take, Fill, Empty and Free in that
 * order. Take prefers a freed slot, then an unused one, and calls Grow when there is neither.
 */
#include "engine/language/SlotTable.h"

#include <sanitizer/asan_interface.h>

#include <bit>
#include <stdexcept>
#include <string>

void SlotTable::Swap(SlotTable& other) noexcept {
  slots_.swap(other.slots_);
  buckets_.swap(other.buckets_);
  blocks_.swap(other.blocks_);
  std::swap(used_, other.used_);
  std::swap(taken_, other.taken_);
  std::swap(count_, other.count_);
  std::swap(free_, other.free_);
  std::swap(shift_, other.shift_);
}

std::uint32_t SlotTable::Take(std::size_t size) {
  if (free_ == kNone && used_ == slots_.size()) Grow(size);
  std::uint32_t slot = free_;
  if (slot == kNone) {
    slot = used_++;
  } else {
    free_ = slots_[slot].next;
  }
  ++taken_;
  ASAN_UNPOISON_MEMORY_REGION(slots_[slot].place, size);
  return slot;
}

void SlotTable::Fill(std::uint32_t slot, std::uint32_t hash) {
  std::uint32_t& first = buckets_[hash >> shift_];
  slots_[slot].hash = hash;
  slots_[slot].next = first;
  first = slot;
  ++count_;
}

void SlotTable::Empty(std::uint32_t slot) {
  // Walks the links themselves, so that taking out the first slot of a chain is no special case.
  // The slot must be filled, or the walk would not find it.
  std::uint32_t* link = &buckets_[slots_[slot].hash >> shift_];
  while (*link != slot) link = &slots_[*link].next;
  *link = slots_[slot].next;
  slots_[slot].hash = 0;
  --count_;
}

void SlotTable::Free(std::uint32_t slot, std::size_t size) {
  ASAN_POISON_MEMORY_REGION(slots_[slot].place, size);
  slots_[slot].next = free_;
  free_ = slot;
  --taken_;
}

void SlotTable::Restart() {
  if (taken_ > 0) return;
  // A filled slot is also a taken one, so the chains are empty by now.
  used_ = 0;
  free_ = kNone;
}

void SlotTable::Grow(std::size_t size) {
  std::size_t old = slots_.size();
  std::size_t capacity = old ? old * 2 : 4;
  if (capacity > kNone / 2) throw std::length_error("A dictionary holds too many entries");

  // What can run out of memory comes before the table changes, so a failed Grow leaves its entries
  // intact.
  std::vector<std::byte> block((capacity - old) * size);
  blocks_.reserve(blocks_.size() + 1);
  buckets_.reserve(capacity);
  slots_.resize(capacity);
  for (std::size_t i = old; i < capacity; ++i) slots_[i].place = block.data() + (i - old) * size;
  // Moving the vector hands over its buffer, so the places stored above stay right.
  blocks_.push_back(std::move(block));

  buckets_.assign(capacity, kNone);
  // The upper bits of the hash choose the bucket: 8 slots give a shift of 29, which leaves 0 to 7.
  shift_ = 32 - std::countr_zero(capacity);
  count_ = 0;
  for (std::uint32_t i = 0; i < used_; ++i) {
    if (slots_[i].hash) Fill(i, slots_[i].hash);
  }
}

void SlotTable::ThrowNoEntry(std::string_view key) {
  throw std::out_of_range("The dictionary has no entry " + std::string(key));
}

void SlotTable::ThrowDuplicate(std::string_view key) {
  throw std::invalid_argument("The dictionary already has an entry " + std::string(key));
}
