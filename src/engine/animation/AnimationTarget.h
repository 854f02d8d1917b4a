#pragma once

#include "engine/objects/Members.h"

class SceneObject;

/// A field that an animation writes or an operation that it calls, named as in scene files from the
/// animated object down: "Text.text", "box:Image.colour", "panel/box:Image.colour". Components can
/// be switched with "Image.enabled"; an object itself has "active", "position", "rotation" and
/// "scale".
class AnimationTarget {
 public:
  /// The component or object that has the member.
  struct Owner {
    Handle<Trackable> life;
    void* address = nullptr;

    explicit operator bool() const { return bool(life); }
    bool operator==(const Owner& other) const {
      return life && other.life && address == other.address;
    }
  };

  /// The name stands at a place in a file, for the text of mistakes.
  AnimationTarget(std::string name, const ContentValue& place);

  const std::string& Name() const { return name_; }

  /// Missing where the animated object has no such thing.
  Owner Below(SceneObject& animated) const;

  /// The same member, if that of the same owner.
  bool IsLike(const AnimationTarget& other) const { return member_.member == other.member_.member; }
  /// What it takes; null for an operation without argument.
  const FieldType* Type() const;
  /// Whether it can be read, and so put back.
  bool IsField() const { return read_ || member_.member->field; }
  std::any Read(const Owner& owner) const;
  void Write(const Owner& owner, const std::any& value) const;

 private:
  std::string name_, object_;
  const std::type_info* type_;  // of the owner
  FoundMember member_;
  FoundMember read_;  // where operations stand for a field
};
