#pragma once

#include <vector>

/// The texts, pictures or figures of one record by their kind. There are few of each, so they stay
/// the list that the server sent, `Element`s of a key and a value; the last one of a kind counts.
template <class Element, auto keyOf, auto valueOf>
class KindMap {
 public:
  using Key = std::remove_cvref_t<decltype(std::declval<Element>().*keyOf)>;
  using Value = std::remove_cvref_t<decltype(std::declval<Element>().*valueOf)>;
  struct Entry {
    Key key;
    Value value;
  };

  KindMap() = default;
  explicit KindMap(std::vector<Element> list) : list_(std::move(list)) {}

  /// Null for a kind that is not there.
  const Value* Find(Key kind) const {
    for (auto at = list_.rbegin(); at != list_.rend(); ++at) {
      if ((*at).*keyOf == kind) return &((*at).*valueOf);
    }
    return nullptr;
  }
  bool ContainsKey(Key kind) const { return Find(kind) != nullptr; }
  /// 0 for a kind that is not there.
  Value operator[](Key kind) const {
    const Value* found = Find(kind);
    return found ? *found : Value();
  }
  void Set(Key kind, Value to) {
    if (const Value* found = Find(kind)) {
      const_cast<Value&>(*found) = to;
    } else {
      Element& element = list_.emplace_back();
      element.*keyOf = kind;
      element.*valueOf = to;
    }
  }
  void Remove(Key kind) {
    std::erase_if(list_, [&](const Element& element) { return element.*keyOf == kind; });
  }

  bool empty() const { return list_.empty(); }
  class Iterator {
   public:
    explicit Iterator(const Element* at) : at_(at) {}
    Entry operator*() const { return {at_->*keyOf, at_->*valueOf}; }
    Iterator& operator++() { return ++at_, *this; }
    bool operator==(const Iterator&) const = default;

   private:
    const Element* at_;
  };
  Iterator begin() const { return Iterator(list_.data()); }
  Iterator end() const { return Iterator(list_.data() + list_.size()); }

  friend bool operator==(const KindMap&, const KindMap&) = default;

 private:
  std::vector<Element> list_;
};
