#pragma once

#include <memory>
#include <vector>

class SceneObject;

/// The children of an object or the roots of a scene, in their order. Many may be taken out one by
/// one: the gaps that they leave are closed when the list is next looked at.
class ObjectList {
 public:
  using Item = std::unique_ptr<SceneObject>;

  ObjectList();
  ~ObjectList();

  auto begin() const { return All().begin(); }
  auto end() const { return All().end(); }
  std::size_t size() const { return All().size(); }
  bool empty() const { return All().empty(); }
  const Item& at(std::size_t index) const { return All().at(index); }
  const Item& back() const { return All().back(); }

  void push_back(Item object);
  /// These are for objects of the list only.
  Item TakeOut(const SceneObject& object);
  std::size_t IndexOf(const SceneObject& object) const;
  void Move(const SceneObject& object, std::size_t to);

 private:
  const std::vector<Item>& All() const {
    if (gaps_ > 0) CloseGaps();
    return all_;
  }
  void CloseGaps() const;
  void Number(std::size_t first, std::size_t end) const;

  mutable std::vector<Item> all_;
  mutable int gaps_ = 0;
};
