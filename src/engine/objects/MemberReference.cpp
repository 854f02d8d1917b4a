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
  if (FoundMember found = ClassInfo::Find(type, name)) return {found, found};
  for (const Alias& alias : kAliases) {
    if (alias.name != name) continue;
    return {ClassInfo::Find(type, alias.read), ClassInfo::Find(type, alias.write)};
  }
  return {};
}

const FieldType* MemberAccess::Reads() const {
  if (!read) return nullptr;
  return read.member->field      ? read.member->field
         : read.member->argument ? nullptr
                                 : read.member->yields;
}

const FieldType* MemberAccess::Takes() const {
  if (!write) return nullptr;
  return write.member->field ? write.member->field : write.member->argument;
}

MemberReference::MemberReference(SceneObject& object, std::string_view name) : object_(object) {
  const std::size_t dot = name.find('.');
  const std::string_view component = dot == name.npos ? std::string_view() : name.substr(0, dot);
  std::string_view member = dot == name.npos ? name : name.substr(dot + 1);
  if (std::size_t key = member.find('.'); key != member.npos) {
    key_ = member.substr(key + 1);
    member = member.substr(0, key);
  }
  member_ = member;
  if (!component.empty()) {
    const ClassInfo* info = ClassInfo::ByName(component);
    for (const auto& one : object.Components()) {
      if (info && !component_ && ClassInfo::IsA(typeid(*one), info->type)) component_ = one.get();
    }
    if (!component_) {
      throw std::invalid_argument("\"" + object.name + "\" has no " + std::string(component));
    }
  }
  Resolve();
}

void MemberReference::Resolve() {
  owner_ = component_ ? Handle<Trackable>(component_) : Handle<Trackable>(object_);
  auto find = [&](const std::type_info& type, void* address) {
    address_ = address;
    access_ = MemberAccess::Find(type, member_);
  };
  if (component_) {
    find(typeid(*component_), dynamic_cast<void*>(component_.get()));
  } else {
    find(typeid(SceneObject), object_.get());
    if (!access_) {
      Transform& transform = object_->GetTransform();
      find(typeid(transform), dynamic_cast<void*>(&transform));
    }
  }
  if (!access_) throw std::invalid_argument("there is no published \"" + member_ + "\"");
  const FieldType* field = access_.read ? access_.read.member->field : nullptr;
  cell_ = nullptr;
  if (!key_.empty()) {
    if (!field || !field->cellAt) {
      throw std::invalid_argument("\"" + member_ + "\" has no values by their keys");
    }
    cell_ = field->cellAt(access_.read.Address(address_), key_);
  } else if (field && field->bindable) {
    cell_ = field->bindable(access_.read.Address(address_));
  }
  const FieldType* held = cell_ ? field->inCell : nullptr;
  reads_ = held ? held : access_.Reads();
  takes_ = held ? nullptr : access_.Takes();
}

MemberReference MemberReference::Load(const ContentValue& value) {
  const MemberName name(value.Text());
  SceneObject& object = content::FindObject(value, name.object);
  try {
    return {object, name.component.empty() ? name.member : name.component + "." + name.member};
  } catch (const std::invalid_argument& error) {
    value.Fail("\"" + value.Text() + "\": " + error.what());
  }
}

MemberReference MemberReference::OfTwin() const {
  if (!owner_) return {};
  MemberReference twin = *this;
  twin.object_ = content::Twin(object_.get());
  if (component_) twin.component_ = content::Twin(component_.get());
  twin.Resolve();
  return twin;
}

bool MemberReference::CanConvert(const FieldType& from, const FieldType& to) {
  return from.type == to.type || (to.type == typeid(std::string) && from.text) ||
         (from.number && to.fromNumber);
}

bool MemberReference::Convert(const FieldType& from, const void* value, const FieldType& to,
                              const Use& use) {
  if (from.type == to.type) {
    use(value);
  } else if (to.type == typeid(std::string) && from.text) {
    const std::string text = from.text(value);
    use(&text);
  } else if (from.number && to.fromNumber) {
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

void MemberReference::Read(
    const std::function<void(const FieldType& type, const void* value)>& use) const {
  if (!*this || !reads_) return;
  if (cell_) return use(*reads_, cell_->ValueAddress());
  const Member& member = *access_.read.member;
  if (member.field) return use(*reads_, reads_->value(access_.read.Address(address_)));
  const std::any result = access_.read.Call(address_);
  use(*reads_, reads_->inside(result));
}

void MemberReference::Write(const FieldType& type, const void* value) const {
  if (!*this || !takes_) return;
  const bool written = Convert(type, value, *takes_, [&](const void* converted) {
    if (access_.write.member->field) {
      takes_->assign(access_.write.Address(address_), converted);
    } else {
      access_.write.Call(address_, takes_->box(converted));
    }
  });
  if (written) return;
  throw std::invalid_argument("\"" + member_ + "\" takes a " + TypeName(takes_->type) + ", not a " +
                              TypeName(type.type));
}

std::string MemberReference::GetText() const { return Get<std::string>().value_or(""); }

void MemberReference::SetFrom(const MemberReference& source) const {
  source.Read([&](const FieldType& type, const void* value) { Write(type, value); });
}
