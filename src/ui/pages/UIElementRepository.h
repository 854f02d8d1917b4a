#pragma once

#include <string>
#include <string_view>

#include "engine/objects/SceneObject.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

/// Finds elements of the interface by the names that scenes give them with a UIElementIdentifier:
/// the tutorial points at them. Of several with one name, the one that was enabled last counts, and
/// before all those that the player can touch; inactive ones are found, too.
class UIElementRepository {
 public:
  /// Missing where nothing has that name.
  static Handle<SceneObject> GetNamedElement(std::string_view name);

  /// Its middle is in sight, and it isn't disabled.
  static bool CanBeTouched(const SceneObject& element);

  static void AddElement(const std::string& name, SceneObject& element);
  static void RemoveElement(std::string_view name, const SceneObject& element);

  /// An element of that name comes: it is found from the next frame on.
  static Global<Event<const std::string&>> _repositoryUpdated;
};
