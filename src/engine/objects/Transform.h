#pragma once

#include "engine/math/Matrix4.h"
#include "engine/objects/Component.h"
#include "engine/objects/ObjectList.h"

class RectTransform;

/// Where a scene object stands, and its place in the tree of objects. Every object has one.
class Transform : public Component {
 public:
  /// What stays as it is when the parent changes.
  enum class Keep { World, Local };
  using Children = ObjectList;

  Transform();
  ~Transform() override;

  /// Null for what has no rectangle.
  virtual RectTransform* AsRect() const { return nullptr; }

  Handle<Transform> Parent() const { return parent_; }
  /// Without a parent the object becomes a root of its scene.
  void SetParent(Handle<Transform> parent, Keep keep = Keep::World);
  bool IsBelow(const Transform& ancestor) const;

  /// Destroyed children count until the end of the frame.
  int ChildCount() const { return int(children_.size()); }
  Transform& Child(int index) const;
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirst() { SetSiblingIndex(0); }
  void SetAsLast();

  virtual Vector3 LocalPosition() const { return position_; }
  virtual void SetLocalPosition(Vector3 position);
  Quaternion LocalRotation() const { return rotation_; }
  void SetLocalRotation(Quaternion rotation);
  Vector3 LocalScale() const { return scale_; }
  void SetLocalScale(Vector3 scale);

  Vector3 Position() const { return LocalToWorld().origin; }
  void SetPosition(Vector3 position);
  Quaternion Rotation() const;
  void SetRotation(Quaternion rotation);
  Vector3 WorldScale() const;
  Vector3 Forward() const { return Rotation() * Vector3{0, 0, 1}; }

  const Matrix4& LocalToWorld() const;
  /// Changes whenever the placement in the world may have changed.
  std::uint32_t Version() const { return version_; }

 protected:
  /// The placement of this and all below is worked out again when it is next asked for.
  void MarkMoved();
  virtual void CopyPlacement(const Transform& from);
  /// Children came, were destroyed, changed places or were switched on or off.
  virtual void OnChildrenChanged() {}

 private:
  friend class SceneObject;
  friend class SceneCloner;
  friend class SceneFile;
  friend class Scenes;

  Children& Siblings() const;

  Transform* parent_ = nullptr;
  Children children_;
  Vector3 position_, scale_{1, 1, 1};
  Quaternion rotation_;
  mutable Matrix4 toWorld_;
  mutable bool moved_ = true;
  std::uint32_t version_ = 0;
};
