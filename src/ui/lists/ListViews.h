#pragma once

#include "ui/lists/ItemView.h"

/// The views of a list, as what they are. It follows the list: whoever walks over it may change it.
///
///   for (QuestView& view : quests->Views()) view.Highlight();
template <class View>
class ListViews {
 public:
  class Walk {
   public:
    Walk(const ListViews& views, std::size_t at) : views_(views), at_(at) {}
    View& operator*() const { return views_[at_]; }
    Walk& operator++() { return ++at_, *this; }
    bool operator!=(const Walk&) const { return at_ < views_.size(); }

   private:
    const ListViews& views_;
    std::size_t at_;
  };

  explicit ListViews(const std::vector<Handle<ItemViewBase>>& views) : views_(views) {}

  std::size_t size() const { return views_.size(); }
  bool empty() const { return views_.empty(); }
  View& operator[](std::size_t index) const { return static_cast<View&>(*views_.at(index)); }
  Walk begin() const { return {*this, 0}; }
  Walk end() const { return {*this, size()}; }

 private:
  const std::vector<Handle<ItemViewBase>>& views_;
};
