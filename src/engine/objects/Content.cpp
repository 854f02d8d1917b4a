/*
 * Turns content values into fields, records, enums and references to objects, components and
 * assets. LoadRecord looks up each named field in ClassInfo and hands it to that field's own
 * loader; the ContentOfValue specialisations here do this for the basic value types. References
 * are resolved by name, searching outwards from the object that the value belongs to. What doesn't
 * fit is reported through ContentValue::Fail, and the code after such a call relies on it not
 * returning.
 */
#include "engine/objects/Content.h"

#include "engine/content/Assets.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scene.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/TypeName.h"

namespace {

float At(const ContentValue& value, std::size_t index) { return float(value.At(index).Number()); }

void ExpectSize(const ContentValue& value, std::size_t size) {
  if (value.Size() != size) value.Fail("expected " + std::to_string(size) + " numbers");
}

}  // namespace

template <>
void ContentOfValue<std::string>::Load(std::string& field, const ContentValue& value) {
  field = value.Text();
}
template <>
void ContentOfValue<Vector2>::Load(Vector2& field, const ContentValue& value) {
  ExpectSize(value, 2);
  field = {At(value, 0), At(value, 1)};
}
template <>
void ContentOfValue<Vector3>::Load(Vector3& field, const ContentValue& value) {
  ExpectSize(value, 3);
  field = {At(value, 0), At(value, 1), At(value, 2)};
}
template <>
void ContentOfValue<Quaternion>::Load(Quaternion& field, const ContentValue& value) {
  // A rotation is written as three Euler angles, not as the four components of the quaternion.
  ExpectSize(value, 3);
  field = Quaternion::Euler({At(value, 0), At(value, 1), At(value, 2)});
}
template <>
void ContentOfValue<Rect>::Load(Rect& field, const ContentValue& value) {
  ExpectSize(value, 4);
  field = {At(value, 0), At(value, 1), At(value, 2), At(value, 3)};
}
template <>
void ContentOfValue<Colour>::Load(Colour& field, const ContentValue& value) {
  const std::string& text = value.Text();
  // All characters are checked first because std::stoul would accept a sign or stop quietly at the
  // first character that is no digit.
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
      text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos) {
    value.Fail("expected a colour as \"#rrggbb\" or \"#rrggbbaa\"");
  }
  unsigned long rgba = std::stoul(text.substr(1), nullptr, 16);
  // Without alpha the colour is opaque: "#ff8000" becomes 0xff8000ff, which gives red 1, green
  // 128/255, blue 0 and alpha 1.
  if (text.size() == 7) rgba = rgba << 8 | 255;
  auto part = [&](int shift) { return float(rgba >> shift & 255) / 255; };
  field = {part(24), part(16), part(8), part(0)};
}

bool content::IsPublished(const std::type_info& type) { return ClassInfo::Of(type) != nullptr; }

void content::LoadRecord(void* record, const std::type_info& type, const ContentValue& value) {
  if (!IsPublished(type)) value.Fail("a " + TypeName(type) + " is not set by content");
  // Goes through the fields that the content names, so the others keep the value they had. A
  // member that is published without a field, such as one with only other uses, is refused like an
  // unknown name.
  value.ForEach([&](const std::string& name, const ContentValue& field) {
    FoundMember found = ClassInfo::Find(type, name);
    if (!found || !found.member->field) field.Fail(TypeName(type) + " has no such field");
    found.member->field->load(found.Address(record), field);
  });
}

void content::CopyRecord(void* to, const void* from, const std::type_info& type) {
  for (const FoundMember& field : ClassInfo::Fields(type)) {
    field.member->field->copy(field.Address(to), field.Address(const_cast<void*>(from)));
  }
}

long long content::LoadEnum(const std::type_info& type, const ContentValue& value) {
  // A number is taken as it is, without a check that the enum has a member of that value; only
  // names are looked up.
  if (value.IsNumber()) return value.Whole(INT64_MIN, INT64_MAX);
  const EnumInfo* info = EnumInfo::Of(type);
  const EnumInfo::Member* member = info ? info->Find(value.Text()) : nullptr;
  if (!member) value.Fail("\"" + value.Text() + "\" is no member of " + TypeName(type));
  return member->value;
}

// Each step of the path may skip levels that the visit passes through. For "Panel/Title", a Panel
// without a Title leaves the result null, and the visit goes on to the next Panel. `from` itself
// never matches, and inactive objects do.
SceneObject* content::FindBelow(const SceneObject& from, std::string_view path) {
  std::size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash);
  SceneObject* result = nullptr;
  from.Visit(SceneObject::Inactive::Included, [&](SceneObject& object) {
    if (&object == &from || object.name != first) return false;
    result = slash == path.npos ? &object : FindBelow(object, path.substr(slash + 1));
    return result != nullptr;
  });
  return result;
}

/// The path may begin with the name of that object itself.
static SceneObject* FindAtOrBelow(SceneObject& from, std::string_view path) {
  if (path == from.name) return &from;
  const std::size_t slash = path.find('/');
  // If the rest isn't found after the object's own name, the whole path is tried below it, where a
  // child may bear the same name.
  if (slash != path.npos && path.substr(0, slash) == from.name) {
    if (SceneObject* found = content::FindBelow(from, path.substr(slash + 1))) return found;
  }
  return content::FindBelow(from, path);
}

// An empty path means the value's own object. Otherwise the search starts there and widens to one
// ancestor after another, so the nearest match wins over one of the same name further out. The
// roots of the scene come last; the loop leaves the topmost ancestor in `root` to find that scene.
SceneObject& content::FindObject(const ContentValue& value, std::string_view path) {
  if (path.empty() && value.Object()) return *value.Object();
  SceneObject* root = nullptr;
  for (SceneObject* from = value.Object(); from; from = from->ParentObject()) {
    if (SceneObject* found = FindAtOrBelow(*from, path)) return *found;
    root = from;
  }
  if (Handle<Scene> scene = root ? root->GetScene() : nullptr) {
    for (const auto& other : scene->Roots()) {
      if (SceneObject* found = FindAtOrBelow(*other, path)) return *found;
    }
  }
  value.Fail("there is no object \"" + std::string(path) + "\" here");
}

// A record refers to a template by name and yields its root object; a text is a path.
SceneObject& content::FindObject(const ContentValue& value) {
  if (!value.IsRecord()) return FindObject(value, value.Text());
  Handle<Template> found = Assets::Find<Template>(value["template"].Text());
  if (!found) value.Fail("there is no template \"" + value["template"].Text() + "\"");
  return found->Root();
}

Component* content::FindComponent(const ContentValue& value,
                                  const std::function<bool(Component&)>& fits,
                                  const std::type_info& wanted) {
  std::string path = value.IsRecord() ? "" : value.Text();
  std::string type;
  // "Door:Lock" splits into the path "Door" and the class "Lock", while ":Lock" leaves the path
  // empty and so means the value's own object.
  if (std::size_t colon = path.find(':'); colon != path.npos) {
    type = path.substr(colon + 1);
    path.resize(colon);
  }
  SceneObject& object = value.IsRecord() ? FindObject(value) : FindObject(value, path);
  const ClassInfo* info = ClassInfo::ByName(type);
  for (const auto& component : object.Components()) {
    // A derived class matches the name of its base. A class name that ClassInfo doesn't know
    // matches nothing and ends in the failure below. Without a name, the first component that fits
    // is taken.
    const bool isNamed = type.empty() || (info && ClassInfo::IsA(typeid(*component), info->type));
    if (isNamed && fits(*component)) return component.get();
  }
  value.Fail("\"" + object.Path() + "\" has no " + (type.empty() ? TypeName(wanted) : type));
}

Handle<Asset> content::FindAsset(const ContentValue& value, const std::type_info& kind) {
  Handle<Asset> asset = Assets::Find(kind, value.Text());
  if (!asset) value.Fail("there is no " + TypeName(kind) + " \"" + value.Text() + "\"");
  return asset;
}
