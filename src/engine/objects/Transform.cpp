/*
 * Keeps each object's place in the tree and its placement. An object is owned by its parent's
 * children or, as a root, by its scene's list, and Siblings finds the right one. The local setters
 * store a value and call MarkMoved, which marks everything below as well; LocalToWorld works the
 * matrix out again when it is next asked for. The world setters convert to the parent's space and
 * go through the local ones.
 */
#include "engine/objects/Transform.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"

MEMBERS(Transform, LocalPosition, SetLocalPosition, LocalRotation, SetLocalRotation, LocalScale,
        SetLocalScale, Position, SetPosition)

Transform::Transform() = default;
Transform::~Transform() = default;

Transform::Children& Transform::Siblings() const {
  if (parent_) return parent_->children_;
  if (!Object().scene_) throw std::logic_error(Name() + " is a template and has no siblings");
  return Object().scene_->roots_;
}

void Transform::SetParent(Handle<Transform> parent, Keep keep) {
  Transform *before = parent_, *next = parent.get();
  if (next && next->object_->removed_) next = nullptr;  // it is as good as gone
  if (next == before || object_->removed_) return;
  // Hanging an object below itself would close a ring, cut off from every root.
  if (next && (next == this || next->IsBelow(*this))) {
    throw std::invalid_argument(Name() + " can't hang below itself");
  }
  Vector3 position, scale;
  Quaternion rotation;
  if (keep == Keep::World) {
    // Read now, as all three depend on the old parent.
    position = Position();
    scale = WorldScale();
    rotation = Rotation();
  }

  std::unique_ptr<SceneObject> self = Siblings().TakeOut(*object_);
  if (!next) {
    // parent_ is still the old one and can't be null, since null to null has returned above. If
    // that parent lies in no scene, the active one is taken.
    object_->scene_ = parent_->Object().GetScene().get();
    if (!object_->scene_) object_->scene_ = Scenes::Active().get();
  } else {
    object_->scene_ = nullptr;
  }
  // Siblings goes by parent_ and scene_, so this must stand after TakeOut and before push_back. In
  // between, self alone owns the object.
  parent_ = next;
  Siblings().push_back(std::move(self));

  MarkMoved();
  if (keep == Keep::World) {
    SetRotation(rotation);
    Vector3 now = parent_ ? parent_->WorldScale() : Vector3{1, 1, 1};
    // A world scale of 6 below a parent of scale 2 gives a local 3. Below a parent of scale 0 it
    // becomes 0 instead of dividing by it.
    auto ratio = [](float a, float b) { return b == 0 ? 0 : a / b; };
    SetLocalScale({ratio(scale.x, now.x), ratio(scale.y, now.y), ratio(scale.z, now.z)});
    SetPosition(position);
  }
  object_->UpdateActivity();
  if (before) before->OnChildrenChanged();
  if (parent_) parent_->OnChildrenChanged();
}

bool Transform::IsBelow(const Transform& ancestor) const {
  for (const Transform* t = parent_; t; t = t->parent_) {
    if (t == &ancestor) return true;
  }
  return false;
}

Transform& Transform::Child(int index) const {
  return children_.at(std::size_t(index))->GetTransform();
}

int Transform::SiblingIndex() const { return int(Siblings().IndexOf(*object_)); }

void Transform::SetSiblingIndex(int index) {
  Children& all = Siblings();
  // Out of range means the nearest end: among 4 siblings, 9 becomes 3 and -2 becomes 0.
  all.Move(*object_, std::size_t(std::clamp(index, 0, int(all.size()) - 1)));
  if (parent_) parent_->OnChildrenChanged();
}

void Transform::SetAsLast() { SetSiblingIndex(int(Siblings().size()) - 1); }

void Transform::SetLocalPosition(Vector3 position) {
  // An equal value leaves version_ alone, so those who watch it do no needless work.
  if (position_ == position) return;
  position_ = position;
  MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  if (rotation == Quaternion{0, 0, 0, 0}) rotation = {};  // it would swallow those of the children
  if (rotation_ == rotation) return;
  rotation_ = rotation;
  MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale) {
  if (scale_ == scale) return;
  scale_ = scale;
  MarkMoved();
}

void Transform::SetPosition(Vector3 position) {
  SetLocalPosition(parent_ ? parent_->LocalToWorld().Inverse().Point(position) : position);
}

Quaternion Transform::Rotation() const {
  return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}

void Transform::SetRotation(Quaternion rotation) {
  SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}

// Multiplied up through the parents; their rotations play no part in it.
Vector3 Transform::WorldScale() const { return parent_ ? parent_->WorldScale() * scale_ : scale_; }

const Matrix4& Transform::LocalToWorld() const {
  if (moved_) {
    // Asks the virtual LocalPosition rather than position_, so a subclass may work out its own.
    toWorld_ = Matrix4::Placement(LocalPosition(), rotation_, scale_);
    if (parent_) toWorld_ = parent_->LocalToWorld() * toWorld_;
    moved_ = false;
  }
  return toWorld_;
}

void Transform::MarkMoved() {
  moved_ = true;
  ++version_;
  // Goes all the way down even if a child is marked already, because its version_ has to change
  // with every move.
  for (const auto& child : children_) child->GetTransform().MarkMoved();
}

void Transform::CopyPlacement(const Transform& from) {
  // Writes the fields directly, so neither moved_ nor version_ changes here. A matrix already
  // worked out would stay as it was.
  position_ = from.position_;
  rotation_ = from.rotation_;
  scale_ = from.scale_;
}
