#pragma once

#include <initializer_list>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/language/SlotTable.h"

/// A map that lists its entries in the order of insertion; a new entry takes the place that was
/// freed last. Entries keep their address until they are removed.
///
/// It may be changed while it is walked: the walk leaves out what was removed, and what was
/// added behind the entries there were. A body that may remove the entry it works on takes it by
/// value: `for (auto [id, squad] : squads)`.
template <class Key, class Value>
class Dictionary {
  template <class E>
  class Walk;

 public:
  struct Entry {
    const Key key;
    Value value;
    friend bool operator==(const Entry&, const Entry&) = default;
  };
  using KeyView =
      std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;
  using value_type = Entry;
  using iterator = Walk<Entry>;
  using const_iterator = Walk<const Entry>;

  Dictionary() = default;
  Dictionary(std::initializer_list<Entry> entries) { AddAll(entries); }
  Dictionary(const Dictionary& other) { AddAll(other); }
  Dictionary(Dictionary&& other) noexcept = default;
  Dictionary& operator=(Dictionary other) noexcept {
    slots_.Swap(other.slots_);
    return *this;
  }
  ~Dictionary() { Clear(); }

  std::size_t size() const { return slots_.Count(); }
  bool empty() const { return size() == 0; }
  iterator begin() { return {slots_}; }
  iterator end() { return {}; }
  const_iterator begin() const { return {slots_}; }
  const_iterator end() const { return {}; }

  bool ContainsKey(KeyView key) const { return SlotOf(key) != SlotTable::kNone; }

  /// The value, or null when the key is missing.
  Value* Find(KeyView key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
  const Value* Find(KeyView key) const {
    std::uint32_t slot = SlotOf(key);
    return slot == SlotTable::kNone ? nullptr : &EntryIn(slot).value;
  }

  /// The value; a missing key is an error.
  Value& At(KeyView key) { return const_cast<Value&>(std::as_const(*this).At(key)); }
  const Value& At(KeyView key) const {
    const Value* value = Find(key);
    if (!value) SlotTable::ThrowNoEntry(Describe(key));
    return *value;
  }

  /// The value, made and stored when the key is missing.
  Value& operator[](KeyView key) {
    Value* value = Find(key);
    return value ? *value : Insert(key, [] { return Value(); });
  }

  /// Stores the value under a new key; one that is there already is an error.
  Value& Add(KeyView key, Value value) {
    if (ContainsKey(key)) SlotTable::ThrowDuplicate(Describe(key));
    return Insert(key, [&] { return std::move(value); });
  }

  bool Remove(KeyView key) {
    std::uint32_t slot = SlotOf(key);
    if (slot == SlotTable::kNone) return false;
    RemoveSlot(slot);
    return true;
  }

  void Clear() {
    std::uint32_t end = slots_.Used();
    for (std::uint32_t slot = 0; (slot = slots_.Next(slot, end)) != SlotTable::kNone;) {
      RemoveSlot(slot);
    }
    slots_.Restart();
  }

 private:
  Entry& EntryIn(std::uint32_t slot) const { return *static_cast<Entry*>(slots_.Place(slot)); }

  static std::uint32_t HashOf(KeyView key) {
    return SlotTable::Hash(std::hash<std::remove_cvref_t<KeyView>>()(key));
  }

  std::uint32_t SlotOf(KeyView key) const {
    std::uint32_t hash = HashOf(key);
    std::uint32_t slot = slots_.First(hash);
    while (slot != SlotTable::kNone && !(slots_.HashOf(slot) == hash && EntryIn(slot).key == key)) {
      slot = slots_.Following(slot);
    }
    return slot;
  }

  template <class Make>
  Value& Insert(KeyView key, Make make) {
    static_assert(alignof(Entry) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    std::uint32_t slot = slots_.Take(sizeof(Entry));
    void* place = slots_.Place(slot);
    try {
      Entry* entry = new (place) Entry{Key(key), make()};
      slots_.Fill(slot, HashOf(entry->key));
      return entry->value;
    } catch (...) {
      slots_.Free(slot, sizeof(Entry));
      throw;
    }
  }

  /// Out of the table first, then destroyed, then free: the value's end may use the dictionary.
  void RemoveSlot(std::uint32_t slot) {
    slots_.Empty(slot);
    EntryIn(slot).~Entry();
    slots_.Free(slot, sizeof(Entry));
  }

  template <class Entries>
  void AddAll(const Entries& entries) {
    for (const Entry& entry : entries) Add(entry.key, entry.value);
  }

  static std::string Describe(KeyView key) {
    if constexpr (std::is_convertible_v<KeyView, std::string_view>) {
      return '"' + std::string(key) + '"';
    } else if constexpr (std::is_enum_v<Key> || std::is_integral_v<Key>) {
      return std::to_string(static_cast<long long>(key));
    } else {
      return "for this key";
    }
  }

  SlotTable slots_;
};

template <class Key, class Value>
template <class E>
class Dictionary<Key, Value>::Walk {
 public:
  using iterator_category = std::forward_iterator_tag;
  using value_type = Entry;
  using difference_type = std::ptrdiff_t;
  using pointer = E*;
  using reference = E&;

  Walk() = default;
  Walk(const SlotTable& slots) : slots_(&slots), slot_(slots.Next(0, kEnd)), end_(slots.Used()) {}

  E& operator*() const {
    if (!slots_ || !slots_->Filled(slot_)) SlotTable::ThrowNoEntry("here");
    return *static_cast<E*>(slots_->Place(slot_));
  }
  E* operator->() const { return &**this; }
  Walk& operator++() {
    slot_ = slots_->Next(slot_ + 1, end_);
    return *this;
  }
  Walk operator++(int) {
    Walk before = *this;
    ++*this;
    return before;
  }
  bool operator==(const Walk& other) const { return slot_ == other.slot_; }

 private:
  static constexpr std::uint32_t kEnd = SlotTable::kNone;

  const SlotTable* slots_ = nullptr;
  std::uint32_t slot_ = kEnd;
  std::uint32_t end_ = kEnd;
};
