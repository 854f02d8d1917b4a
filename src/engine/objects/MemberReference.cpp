/*
 * Resolves a member's name once into an access and the types it gives and takes, then binds that
 * to the owner's address, so that later reads and writes need no lookup by name. Find has to run
 * before Attach, which relies on the component, key and access that Find settles. Values come from
 * a cell, a plain field or an operation and pass through Convert, which hands them to a callback
 * because a converted value lives only during that call.
 */
#include "engine/objects/MemberReference.h"

#include "engine/content/MemberName.h"
#include "engine/values/TypeName.h"

namespace {

/// Names that scene files use for what operations change.
struct Alias {
  std::string_view name, read, write;
};
constexpr Alias kAliases[] = {
    {"active", "ActiveSelf", "SetActive"},
    {"enabled", "Enabled", "SetEnabled"},
    {"position", "LocalPosition", "SetLocalPosition"},
    {"rotation", "LocalRotation", "SetLocalRotation"},
    {"scale", "LocalScale", "SetLocalScale"},
};

}  // namespace

MemberAccess MemberAccess::Find(const std::type_info& type, std::string_view name) {
  // A published member of that very name wins over an alias and serves both directions.
  if (FoundMember found = ClassInfo::Find(type, name)) return {found, found};
  for (const Alias& alias : kAliases) {
    if (alias.name != name) continue;
    // Both halves are looked up separately, so a type that publishes only one of the two
    // operations gives an access that only reads or only writes.
    return {ClassInfo::Find(type, alias.read), ClassInfo::Find(type, alias.write)};
  }
  return {};
}

const FieldType* MemberAccess::Reads() const {
  if (!read) return nullptr;
  // An operation that takes an argument can't be read; one without gives its result type, which is
  // null for void.
  return read.member->field      ? read.member->field
         : read.member->argument ? nullptr
                                 : read.member->yields;
}

const FieldType* MemberAccess::Takes() const {
  if (!write) return nullptr;
  return write.member->field ? write.member->field : write.member->argument;
}

MemberReference::MemberReference(SceneObject& object, std::string_view name) : object_(object) {
  // The first dot ends the component's class name: "BuildingView.Labels.Name" looks for a
  // BuildingView and leaves "Labels.Name" to Find, which splits off the key "Name". Without a dot
  // the member is sought on the object itself.
  const std::size_t dot = name.find('.');
  const std::string_view component = dot == name.npos ? std::string_view() : name.substr(0, dot);
  if (!component.empty()) {
    const ClassInfo* info = ClassInfo::ByName(component);
    for (const auto& one : object.Components()) {
      // Takes the first component, in the object's order, that is of the class or derives from it.
      // An unknown class name leaves info null and so ends in the exception below.
      if (info && !component_ && ClassInfo::IsA(typeid(*one), info->type)) component_ = one.get();
    }
    if (!component_) {
      throw std::invalid_argument("\"" + object.name + "\" has no " + std::string(component));
    }
  }
  Find(dot == name.npos ? name : name.substr(dot + 1));
  Attach();
}

MemberReference MemberReference::Of(Component& component, std::string_view member) {
  MemberReference reference;
  reference.object_ = component.Object();
  reference.component_ = component;
  // With the component given, the first dot already parts member and key.
  reference.Find(member);
  reference.Attach();
  return reference;
}

void MemberReference::Find(std::string_view member) {
  const std::size_t dot = member.find('.');
  member_ = member.substr(0, dot);
  if (dot != member.npos) key_ = member.substr(dot + 1);
  if (component_) {
    access_ = MemberAccess::Find(typeid(*component_), member_);
  } else {
    access_ = MemberAccess::Find(typeid(SceneObject), member_);
    if (!access_) {
      // What the object doesn't publish is tried on its transform, which then becomes the
      // component and, in Attach, the owner.
      Transform& transform = object_->GetTransform();
      component_ = &transform;
      access_ = MemberAccess::Find(typeid(transform), member_);
    }
  }
  if (!access_) throw std::invalid_argument("there is no published \"" + member_ + "\"");
  const FieldType* field = access_.read ? access_.read.member->field : nullptr;
  if (!key_.empty() && (!field || !field->cellAt)) {
    throw std::invalid_argument("\"" + member_ + "\" has no values by their keys");
  }
  // For an observable value or a keyed cell both types are those of the value held, not of the
  // cell or the map.
  const bool isCell = field && (field->bindable || !key_.empty());
  reads_ = isCell ? field->inCell : access_.Reads();
  takes_ = isCell ? field->inCell : access_.Takes();
}

void MemberReference::Attach() {
  owner_ = component_ ? Handle<Trackable>(component_) : Handle<Trackable>(object_);
  // Member offsets count from the start of the complete object, because Find looked them up by its
  // dynamic type. The cast to void* yields just that address, even where Component is not the
  // first base.
  address_ = component_ ? dynamic_cast<void*>(component_.get()) : object_.get();
  const FieldType* field = access_.read ? access_.read.member->field : nullptr;
  if (!key_.empty()) {
    // Asking for a key makes its cell if the map has none yet, so a reference can be bound before
    // code has filled in the value.
    cell_ = field->cellAt(access_.read.Address(address_), key_);
  } else {
    cell_ = field && field->bindable ? field->bindable(access_.read.Address(address_)) : nullptr;
  }
}

MemberReference MemberReference::Load(const ContentValue& value, const std::string& text) {
  const MemberName name(text);
  SceneObject& object = content::FindObject(value, name.object);
  // Stays outside the try block: only errors about the member are reworded with the full text.
  try {
    return {object, name.component.empty() ? name.member : name.component + "." + name.member};
  } catch (const std::invalid_argument& error) {
    value.Fail("\"" + text + "\": " + error.what());
  }
}

MemberReference MemberReference::OfTwin() const {
  if (!owner_) return {};
  MemberReference twin = *this;
  twin.object_ = content::Twin(object_.get());
  if (component_) twin.component_ = content::Twin(component_.get());
  // The copy keeps the resolved access and types, which depend on the class alone; owner, address
  // and cell must be those of the twin. A cloned map of cells begins empty, so its cell is made
  // here.
  twin.Attach();
  return twin;
}

// Has to accept the same pairs as Convert, since CheckTakes relies on it to foretell whether a
// write will succeed.
bool MemberReference::CanConvert(const FieldType& from, const FieldType& to) {
  return from.type == to.type || (to.type == typeid(std::string) && from.text) ||
         (from.number && to.fromNumber);
}

bool MemberReference::Convert(const FieldType& from, const void* value, const FieldType& to,
                              Use use) {
  if (from.type == to.type) {
    use(value);
  } else if (to.type == typeid(std::string) && from.text) {
    const std::string text = from.text(value);
    use(&text);
  } else if (from.number && to.fromNumber) {
    // The target number is built in place here, so a published numeric type must not be larger
    // than a double.
    alignas(std::max_align_t) char number[sizeof(double)];
    to.fromNumber(number, from.number(value));
    use(number);
  } else {
    return false;
  }
  return true;
}

void MemberReference::CheckTakes(const MemberReference& source) const {
  if (!takes_) throw std::invalid_argument("\"" + member_ + "\" can't be written");
  if (!source.reads_) throw std::invalid_argument("\"" + source.member_ + "\" can't be read");
  if (CanConvert(*source.reads_, *takes_)) return;
  throw std::invalid_argument("\"" + member_ + "\" takes a " + TypeName(takes_->type) +
                              ", not the " + TypeName(source.reads_->type) + " of \"" +
                              source.member_ + "\"");
}

bool MemberReference::ReadAs(const FieldType& type, Use use) const {
  // A non-null reads_ also means that access_.read has a member, which the lines below
  // dereference.
  if (!*this || !reads_) return false;
  if (cell_) return Convert(*reads_, cell_->ValueAddress(), type, use);
  if (access_.read.member->field) {
    return Convert(*reads_, reads_->value(access_.read.Address(address_)), type, use);
  }
  // The result must stay in this variable until Convert returns, as the callback gets an address
  // inside it.
  const std::any result = access_.read.Call(address_);
  return Convert(*reads_, reads_->inside(result), type, use);
}

void MemberReference::Write(const FieldType& type, const void* value) const {
  // A vanished owner or a member that can't be written is passed over silently; only a value of an
  // unsuitable type throws.
  if (!*this || !takes_) return;
  auto write = [&](const void* converted) {
    if (cell_) {
      cell_->Assign(converted);
    } else if (access_.write.member->field) {
      takes_->assign(access_.write.Address(address_), converted);
    } else {
      // The box holds exactly the argument's type, which the operation's any_cast demands.
      access_.write.Call(address_, takes_->box(converted));
    }
  };
  if (Convert(type, value, *takes_, write)) return;
  throw std::invalid_argument("\"" + member_ + "\" takes a " + TypeName(takes_->type) + ", not a " +
                              TypeName(type.type));
}

std::string MemberReference::GetText() const { return Get<std::string>().value_or(""); }

void MemberReference::SetFrom(const MemberReference& source) const {
  if (!*this || !source.reads_) return;
  auto write = [&](const void* value) { Write(*source.reads_, value); };
  // Reading in the source's own type passes the value on unchanged, so it is converted once, in
  // Write. If the source's owner is gone, nothing is written.
  source.ReadAs(*source.reads_, write);
}

bool MemberReference::IsNull() const {
  if (!*this || !reads_) return true;
  bool null = false;
  // Types without a missing function always count as having a value, so 0 and an empty text are
  // not null.
  auto look = [&](const void* value) { null = reads_->missing && reads_->missing(value); };
  ReadAs(*reads_, look);
  return null;
}

std::optional<int> MemberReference::Length() const {
  std::optional<int> length;
  if (!*this || !reads_ || !reads_->length) return length;
  auto look = [&](const void* value) { length = reads_->length(value); };
  ReadAs(*reads_, look);
  return length;
}

bool MemberReference::AreSame(const MemberReference& a, const MemberReference& b) {
  if (a.IsNull() || b.IsNull()) return a.IsNull() && b.IsNull();
  if (a.reads_->number && b.reads_->number) {
    // Large whole numbers may differ only as such.
    return a.Get<double>() == b.Get<double>() && a.Get<std::int64_t>() == b.Get<std::int64_t>();
  }
  if (a.reads_->type != b.reads_->type) return false;
  bool same = false;
  // The second read is nested in the first so that both values, perhaps temporary results of
  // operations, exist while they are compared. Types without a same function, lists among them,
  // leave the result false.
  auto compare = [&](const void* first) {
    auto look = [&](const void* second) { same = a.reads_->same && a.reads_->same(first, second); };
    b.ReadAs(*b.reads_, look);
  };
  a.ReadAs(*a.reads_, compare);
  return same;
}
