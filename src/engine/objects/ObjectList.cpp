/*
 * Keeps every object's index in its place_, so that finding or removing one needs no search.
 */
#include "engine/objects/ObjectList.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

ObjectList::ObjectList() = default;
ObjectList::~ObjectList() = default;

void ObjectList::push_back(Item object) {
  object->place_ = all_.size();
  all_.push_back(std::move(object));
}

// Leaves a null behind, so the other indices stay right. It reads all_ directly, since All would
// close the gaps at each removal.
ObjectList::Item ObjectList::TakeOut(const SceneObject& object) {
  ++gaps_;
  return std::move(all_.at(object.place_));
}

std::size_t ObjectList::IndexOf(const SceneObject& object) const {
  All();
  return object.place_;
}

void ObjectList::Move(const SceneObject& object, std::size_t to) {
  const std::size_t from = IndexOf(object);
  auto at = [&](std::size_t index) { return all_.begin() + std::ptrdiff_t(index); };
  if (from < to) {
    // Moving the first of a, b, c, d to 2 rotates the range [0, 3) and gives b, c, a, d.
    std::rotate(at(from), at(from + 1), at(to + 1));
  } else {
    std::rotate(at(to), at(from), at(from + 1));
  }
  Number(std::min(from, to), std::max(from, to) + 1);
}

void ObjectList::CloseGaps() const {
  std::erase(all_, nullptr);
  gaps_ = 0;
  Number(0, all_.size());
}

void ObjectList::Number(std::size_t first, std::size_t end) const {
  for (std::size_t i = first; i < end; ++i) all_[i]->place_ = i;
}
