#include "engine/objects/SceneFile.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/content/MemberName.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Template.h"

namespace {

template <class T>
T Read(const ContentValue& value) {
  T read{};
  Content<T>::Load(read, value);
  return read;
}

const Assets::Kind kTemplates(typeid(Template), "templates", {".json"},
                              [](const ContentBytes& file) {
                                return std::make_unique<Template>(SceneFile::LoadTemplate(file));
                              });

}  // namespace

/// Builds the objects of one file: first all of them with their components, then the fields, so
/// that references find their targets wherever they stand.
class SceneFile::Builder {
 public:
  explicit Builder(const ContentBytes& file) : file_(file) {}

  Transform::Children Scene() {
    Transform::Children roots;
    ContentValue objects = file_.Value()["objects"];
    for (std::size_t i = 0; i < objects.Size(); ++i) roots.push_back(Build(objects.At(i), nullptr));
    Fill();
    return roots;
  }

  std::unique_ptr<SceneObject> Template() {
    std::unique_ptr<SceneObject> root = Build(file_.Value(), nullptr);
    Fill();
    return root;
  }

 private:
  using Fields = std::vector<std::pair<SceneObject*, ContentValue>>;

  std::unique_ptr<SceneObject> Build(const ContentValue& value, SceneObject* parent) {
    std::unique_ptr<SceneObject> object = Make(value);
    if (value.Has("name")) object->name = value["name"].Text();
    if (parent) object->transform_->parent_ = parent->transform_;
    // From here on, mistakes name the object's path.
    const ContentValue here = value.Renamed(file_.name + ": " + object->Path(), *object);
    here.ForEach([&](const std::string& key, const ContentValue& part) {
      if (key == "name" || key == "template" || key == "in") return;
      if (key == "tag") {
        object->tag = part.Text();
      } else if (key == "layer") {
        object->layer = int(part.Whole(0, 31));
      } else if (key == "active") {
        object->activeSelf_ = part.Flag();
      } else if (key == "position") {
        object->transform_->SetLocalPosition(Read<Vector3>(part));
      } else if (key == "rotation") {
        object->transform_->SetLocalRotation(Read<Quaternion>(part));
      } else if (key == "scale") {
        object->transform_->SetLocalScale(Read<Vector3>(part));
      } else if (key == "rect") {
        FillRect(*object, part);
      } else if (key == "components") {
        part.ForEach([&](const std::string& type, const ContentValue& fields) {
          AddComponents(*object, type, fields);
        });
      } else if (key == "set") {
        overrides_.push_back({object.get(), part});
      } else if (key == "children") {
        BuildChildren(*object, part);
      } else {
        part.Fail("scene objects have no \"" + key + "\"");
      }
    });
    return object;
  }

  void BuildChildren(SceneObject& object, const ContentValue& children) {
    for (std::size_t i = 0; i < children.Size(); ++i) {
      const ContentValue child = children.At(i);
      SceneObject& parent = child.Has("in") ? content::FindObject(child["in"]) : object;
      parent.transform_->children_.push_back(Build(child, &parent));
    }
  }

  std::unique_ptr<SceneObject> Make(const ContentValue& value) {
    if (value.Has("template")) {
      Handle<::Template> found = Assets::Find<::Template>(value["template"].Text());
      if (!found) value["template"].Fail("there is no such template");
      return SceneObject::Copy(found->Root());
    }
    if (!value.Has("name")) value.Fail("a scene object needs a name");
    std::unique_ptr<Transform> transform =
        value.Has("rect") ? std::make_unique<RectTransform>() : std::make_unique<Transform>();
    return std::unique_ptr<SceneObject>(new SceneObject("", std::move(transform)));
  }

  /// The fields of a RectTransform; "fill": [left, bottom, right, top] spans the parent but for
  /// these margins.
  static void FillRect(SceneObject& object, const ContentValue& value) {
    auto* rect = dynamic_cast<RectTransform*>(object.transform_);
    if (!rect) value.Fail("the template has no rectangle");
    value.ForEach([&](const std::string& name, const ContentValue& field) {
      if (name != "fill") {
        FoundMember found = ClassInfo::Find(typeid(RectTransform), name);
        if (!found || !found.member->field) field.Fail("rectangles have no such field");
        found.member->field->load(found.Address(rect), field);
        return;
      }
      for (std::size_t i = 0; i < 4; ++i) field.At(i).Number();
      auto margin = [&](std::size_t i) { return float(field.At(i).Number()); };
      rect->anchorMin = {0, 0};
      rect->anchorMax = {1, 1};
      rect->SetOffsets({margin(0), margin(1)}, {-margin(2), -margin(3)});
    });
  }

  /// Several components of one class stand in a list.
  void AddComponents(SceneObject& object, const std::string& type, const ContentValue& value) {
    const ClassInfo* info = ClassInfo::ByName(type);
    if (!info || !info->create) value.Fail("there is no component class of that name");
    std::size_t count = value.IsList() ? value.Size() : 1;
    for (std::size_t i = 0; i < count; ++i) {
      fields_.push_back({&object.Add(*info), value.IsList() ? value.At(i) : value});
    }
  }

  void Fill() {
    for (const auto& [component, value] : fields_) {
      value.ForEach([&, component = component](const std::string& name, const ContentValue& field) {
        SetField(*component, name, field);
      });
    }
    for (const auto& [object, value] : overrides_) {
      value.ForEach(
          [&](const std::string& target, const ContentValue& field) { Override(target, field); });
    }
  }

  static void SetField(Component& component, const std::string& name, const ContentValue& value) {
    if (name == "enabled") return component.SetEnabled(value.Flag());
    FoundMember found = ClassInfo::Find(typeid(component), name);
    if (!found || !found.member->field) value.Fail("there is no such field");
    found.member->field->load(found.Address(dynamic_cast<void*>(&component)), value);
  }

  /// "object:Component.field" of something that came with a template.
  static void Override(const std::string& target, const ContentValue& value) {
    const MemberName name(target);
    if (name.component.empty()) {
      value.Fail("expected \"object:Component.field\" or \"Component.field\"");
    }
    SceneObject& object = content::FindObject(value, name.object);
    const ClassInfo* info = ClassInfo::ByName(name.component);
    for (const auto& component : object.Components()) {
      if (info && typeid(*component) == info->type) {
        return SetField(*component, name.member, value);
      }
    }
    value.Fail("\"" + object.Path() + "\" has no such component");
  }

  ContentFile file_;
  std::vector<std::pair<Component*, ContentValue>> fields_;
  Fields overrides_;
};

Transform::Children SceneFile::LoadScene(const ContentBytes& file) { return Builder(file).Scene(); }

std::unique_ptr<SceneObject> SceneFile::LoadTemplate(const ContentBytes& file) {
  return Builder(file).Template();
}
