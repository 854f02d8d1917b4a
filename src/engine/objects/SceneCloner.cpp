/*
 * Clones an object with its components and children in three walks over the original tree.
 * CopyObjects builds the new tree and leaves in each original's twin_ a pointer to its copy.
 * CopyFields follows these pointers to copy the published fields, while content::Twin can turn
 * references to originals into references to copies. Forget clears the pointers at the end. As
 * they are kept in the originals, two copies of one tree must not overlap in time.
 */
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/TypeName.h"

/// Copies a tree of objects: first all of them, then their fields, so that references among them
/// find their copies.
class SceneCloner {
 public:
  static std::unique_ptr<SceneObject> Copy(const SceneObject& original) {
    // Runs on every way out, also when CopyType throws halfway; a twin_ left standing would point
    // to a copy that is gone.
    struct ForgetTwins {
      const SceneObject& original;
      ~ForgetTwins() { Forget(original); }
    } forget{original};
    std::unique_ptr<SceneObject> copy = CopyObjects(original);
    CopyFields(original);
    return copy;
  }

  // An object outside the copied tree has no twin, so a reference to it keeps its target; null
  // stays null.
  static SceneObject* Twin(SceneObject* object) {
    return object && object->twin_ ? object->twin_ : object;
  }
  static Component* Twin(Component* component) {
    return component && component->twin_ ? component->twin_ : component;
  }

 private:
  static std::unique_ptr<Component> CopyType(const Component& component) {
    const ClassInfo* info = ClassInfo::Of(typeid(component));
    if (!info || !info->create) {
      throw std::logic_error(TypeName(typeid(component)) + " has published no MEMBERS to clone");
    }
    std::unique_ptr<Component> copy = info->create();
    copy->enabled_ = component.enabled_;
    // Only a note of where the copy is; the returned pointer owns it.
    component.twin_ = copy.get();
    return copy;
  }

  static std::unique_ptr<SceneObject> CopyObjects(const SceneObject& original) {
    std::unique_ptr<Transform> transform(
        static_cast<Transform*>(CopyType(*original.transform_).release()));
    transform->CopyPlacement(*original.transform_);
    std::unique_ptr<SceneObject> copy(new SceneObject(original.name, std::move(transform)));
    original.twin_ = copy.get();
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->activeSelf_ = original.activeSelf_;
    for (const auto& component : original.components_) {
      // The transform already went into the constructor. Destroyed components get no copy and no
      // twin, by which CopyFields knows to pass them over.
      if (component.get() == original.transform_ || component->Destroyed()) continue;
      copy->Add(CopyType(*component));
    }
    for (const auto& child : original.transform_->children_) {
      if (child->Destroyed()) continue;
      std::unique_ptr<SceneObject> below = CopyObjects(*child);
      // push_back only numbers the child, so its parent has to be set by hand.
      below->transform_->parent_ = copy->transform_;
      copy->transform_->children_.push_back(std::move(below));
    }
    return copy;
  }

  static void CopyFields(const SceneObject& original) {
    // No twin means that the object was already destroyed when the tree was copied, so its
    // children have no copies either.
    if (!original.twin_) return;
    for (const auto& component : original.components_) {
      if (!component->twin_) continue;
      // Both casts find the start of the whole component, so that a field's address is reckoned
      // from the same base in original and copy.
      void* from = dynamic_cast<void*>(component.get());
      void* to = dynamic_cast<void*>(component->twin_);
      for (const FoundMember& field : ClassInfo::Fields(typeid(*component))) {
        field.member->field->copy(field.Address(to), field.Address(from));
      }
    }
    for (const auto& child : original.transform_->children_) CopyFields(*child);
  }

  static void Forget(const SceneObject& original) {
    original.twin_ = nullptr;
    for (const auto& component : original.components_) component->twin_ = nullptr;
    for (const auto& child : original.transform_->children_) Forget(*child);
  }
};

SceneObject* content::Twin(SceneObject* object) { return SceneCloner::Twin(object); }
Component* content::Twin(Component* component) { return SceneCloner::Twin(component); }

std::unique_ptr<SceneObject> SceneObject::Copy(const SceneObject& original) {
  return SceneCloner::Copy(original);
}

SceneObject& SceneObject::Clone(const SceneObject& original, Handle<Transform> parent,
                                const std::function<void(SceneObject&)>& prepare) {
  std::unique_ptr<SceneObject> copy = Copy(original);
  // Runs while the copy is complete but not yet placed, so changes made here come before Place.
  // Should it throw, the copy is freed.
  if (prepare) prepare(*copy);
  return Place(std::move(copy), parent);
}
