#pragma once

#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"

/// How a named member is read and written: a field by itself, what others call "active" by
/// ActiveSelf and SetActive.
struct MemberAccess {
  FoundMember read, write;

  /// Of an object of exactly that type. Empty where it has no such member.
  static MemberAccess Find(const std::type_info& type, std::string_view name);

  explicit operator bool() const { return read || write; }
  const FieldType* Reads() const;  // null for what can't be read
  const FieldType* Takes() const;  // null for what can't be written
};

/// A member of a component or object in a scene, found by name and ready for use:
/// "title:Text.text", "BuildingView.Labels.Name" for the cell of that key, "icon:active". A
/// component may be named by a base class.
///
/// Values are converted: everything with a text form to texts, numbers, flags and enumerations to
/// one another. Others are given as they are.
class MemberReference {
 public:
  MemberReference() = default;
  /// Throws std::invalid_argument where there is no such member.
  MemberReference(SceneObject& object, std::string_view name);
  /// "Name" or "Labels.Name" of that component. Throws alike.
  static MemberReference Of(Component& component, std::string_view member);
  static MemberReference Load(const ContentValue& value) { return Load(value, value.Text()); }
  /// By a name that stands beside the value in its file.
  static MemberReference Load(const ContentValue& value, const std::string& name);
  /// The same member of the copy, while objects are cloned.
  MemberReference OfTwin() const;

  /// There is one, its owner lives, and the map that it is in still has it.
  explicit operator bool() const { return owner_ && (key_.empty() || cell_); }
  /// The same member of the same thing.
  friend bool operator==(const MemberReference& a, const MemberReference& b) {
    return a.owner_ == b.owner_ && a.member_ == b.member_ && a.key_ == b.key_;
  }
  /// The observable value that it is; null for others.
  BindableBase* Cell() const { return cell_.get(); }
  /// Whose member it is; missing for those of the object itself.
  Handle<Component> Owner() const { return component_; }
  /// What it gives and takes; null where it doesn't.
  const FieldType* Reads() const { return reads_; }
  const FieldType* Takes() const { return takes_; }
  /// Throws std::invalid_argument that names both types where the one can't take the other's value.
  void CheckTakes(const MemberReference& source) const;

  /// Whether both have the same value, numbers and enumerations by their number. Two without a
  /// value are the same.
  static bool AreSame(const MemberReference& a, const MemberReference& b);
  /// There is no value, or a reference that leads nowhere.
  bool IsNull() const;
  /// Of a list; nothing for others.
  std::optional<int> Length() const;

  /// The text form of its value; empty where there is none.
  std::string GetText() const;
  /// Nothing where it has no value of that type, or that can become one.
  template <class T>
  std::optional<T> Get() const {
    std::optional<T> result;
    auto keep = [&](const void* value) { result = *static_cast<const T*>(value); };
    ReadAs(members::FieldTypeOf<T>(), keep);
    return result;
  }
  template <class T>
  void Set(const T& value) const {
    Write(members::FieldTypeOf<T>(), &value);
  }
  /// Takes over the present value of another.
  void SetFrom(const MemberReference& source) const;

 private:
  /// Calls a lambda without the memory that std::function may take.
  class Use {
   public:
    template <class F>
    Use(F& use)
        : use_(&use), call_([](void* f, const void* value) { (*static_cast<F*>(f))(value); }) {}
    void operator()(const void* value) const { call_(use_, value); }

   private:
    void* use_;
    void (*call_)(void* use, const void* value);
  };
  static bool CanConvert(const FieldType& from, const FieldType& to);
  static bool Convert(const FieldType& from, const void* value, const FieldType& to, Use use);
  /// False where it has no value that can become one of that type.
  bool ReadAs(const FieldType& type, Use use) const;
  void Write(const FieldType& type, const void* value) const;
  void Find(std::string_view member);
  void Attach();

  Handle<SceneObject> object_;
  Handle<Component> component_;  // empty for a member of the object itself
  std::string member_, key_;

  Handle<Trackable> owner_;
  void* address_ = nullptr;  // of the owner
  MemberAccess access_;
  Handle<BindableBase> cell_;
  const FieldType* reads_ = nullptr;
  const FieldType* takes_ = nullptr;
};

template <>
struct Content<MemberReference> {
  static void Load(MemberReference& field, const ContentValue& value) {
    field = value.IsNull() ? MemberReference() : MemberReference::Load(value);
  }
  static void Copy(MemberReference& to, const MemberReference& from) { to = from.OfTwin(); }
};
