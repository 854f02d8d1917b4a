#pragma once

#include <functional>

#include "engine/objects/SceneObject.h"

/// What scene objects and transforms can't do by themselves.
namespace ObjectUtils {

/// Copies the object of a component, and answers with the copy's component of that class.
template <class T>
T& SpawnPrefab(const T& prefab, Handle<Transform> parent) {
  return *SceneObject::Clone(prefab.Object(), parent).template Get<T>();
}

void SetLayerRecursively(SceneObject& object, int layer);

/// Of the direct children.
void SetChildrenActive(SceneObject& object, bool active);
void DestroyChildren(SceneObject& object);
void SortChildrenByName(Transform& container);

/// Adds everything below, each object after those below it.
void GetAllChildren_LeafFirst(const Transform& parent, std::vector<Transform*>& all);

/// Visits what lies so many levels below the direct children, and is not below an inactive one.
void ActionForEachChildAtDepth(const Transform& parent, int depth,
                               const std::function<void(SceneObject&)>& visit);

}  // namespace ObjectUtils
