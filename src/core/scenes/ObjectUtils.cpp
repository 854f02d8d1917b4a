/*
 * Helpers that walk the tree below an object. Those that change the children work on a list taken
 * beforehand, so that moving or destroying one doesn't disturb the loop.
 */
#include "core/scenes/ObjectUtils.h"

#include "engine/language/Collation.h"
#include "engine/language/StableSort.h"

namespace {

std::vector<Transform*> ChildrenOf(const Transform& parent) {
  std::vector<Transform*> children;
  for (int i = 0; i < parent.ChildCount(); ++i) children.push_back(&parent.Child(i));
  return children;
}

}  // namespace

void ObjectUtils::SetLayerRecursively(SceneObject& object, int layer) {
  object.Visit(SceneObject::Inactive::Included, [&](SceneObject& below) {
    below.layer = layer;
    return false;
  });
}

void ObjectUtils::SetChildrenActive(SceneObject& object, bool active) {
  for (Transform* child : ChildrenOf(object.GetTransform())) child->Object().SetActive(active);
}

void ObjectUtils::DestroyChildren(SceneObject& object) {
  std::vector<Transform*> children = ChildrenOf(object.GetTransform());
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    (*child)->Object().Destroy();
  }
}

void ObjectUtils::SortChildrenByName(Transform& container) {
  std::vector<Transform*> children = ChildrenOf(container);
  StableSort(children, [](Transform* a, Transform* b) { return Collate(a->Name(), b->Name()); });
  // Indices are given out from the front, so each child placed stays put while the later ones move
  // in behind it.
  for (std::size_t i = 0; i < children.size(); ++i) children[i]->SetSiblingIndex(int(i));
}

// Appends to the list without clearing it, and leaves out the parent itself. For a parent with A,
// which holds a1 and a2, and then B, it adds a1, a2, A, B.
void ObjectUtils::GetAllChildren_LeafFirst(const Transform& parent, std::vector<Transform*>& all) {
  for (int i = 0; i < parent.ChildCount(); ++i) {
    GetAllChildren_LeafFirst(parent.Child(i), all);
    all.push_back(&parent.Child(i));
  }
}

// Depth 0 means the direct children, 1 their children. Inactive objects at the wanted depth are
// visited too; only on the way there do they close off what is below them. A negative depth visits
// nothing.
void ObjectUtils::ActionForEachChildAtDepth(const Transform& parent, int depth,
                                            const std::function<void(SceneObject&)>& visit) {
  for (Transform* child : ChildrenOf(parent)) {
    if (depth == 0) {
      visit(child->Object());
    } else if (child->Object().ActiveSelf()) {
      ActionForEachChildAtDepth(*child, depth - 1, visit);
    }
  }
}
