/*
 * Builds scenes and templates from their content files in two passes. The first makes the whole
 * tree: objects are created or copied from a template, get their transform parts and components at
 * once, and queue the component fields together with their values. The second loads the queued
 * fields when all objects stand, and gathers the mistakes of that pass into one error. One builder
 * serves one file, and its queue is shared by the whole recursion.
 */
#include "engine/objects/SceneFile.h"

#include <cctype>

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/content/MemberName.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectPlace.h"
#include "engine/objects/RectTransform.h"
#include "engine/objects/Scene.h"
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

// Constant initialization puts the null in place before any start-up code runs, so a function set
// from another static initializer is not overwritten here.
constinit SceneFile::Show SceneFile::show = nullptr;

/// Builds the objects of one file: first all of them with their components, then the fields, so
/// that references find their targets wherever they stand.
class SceneFile::Builder {
 public:
  explicit Builder(const ContentBytes& file) : file_(file) {}

  std::unique_ptr<::Scene> Scene(std::string name) {
    auto scene = std::make_unique<::Scene>(std::move(name));
    ContentValue objects = file_.Value()["objects"];
    for (std::size_t i = 0; i < objects.Size(); ++i) {
      scene->roots_.push_back(Build(objects.At(i), file_.name + ": ", i, nullptr));
      scene->roots_.back()->scene_ = scene.get();
    }
    Fill();
    return scene;
  }

  // The file's value is the root object itself, and scene_ stays null, by which UpdateActivity
  // takes the root as inactive.
  std::unique_ptr<SceneObject> Template() {
    std::unique_ptr<SceneObject> root = Build(file_.Value(), file_.name + ": ", 0, nullptr);
    Fill();
    return root;
  }

 private:
  struct Field {
    // Stays valid while the queue waits, because components are held by unique_ptr and don't move
    // when an object's list grows.
    Component* component;
    std::string name;
    ContentValue value;
  };

  /// Mistakes name the object by its place in the file: "scenes/city.json: page/rows/row[2]".
  static std::string Place(const ContentValue& value, const std::string& around,
                           std::size_t index) {
    if (value.Has("name")) return around + value["name"].Text();
    if (!value.Has("template")) value.Fail("a scene object needs a name");
    // An entry without a name is told apart by its index in the list: the third one, made from the
    // template "row" below "page/rows/", becomes "page/rows/row[2]".
    return around + value["template"].Text() + "[" + std::to_string(index) + "]";
  }

  std::unique_ptr<SceneObject> Build(const ContentValue& value, const std::string& around,
                                     std::size_t index, SceneObject* parent) {
    const std::string place = Place(value, around, index);
    std::unique_ptr<SceneObject> object = Make(value.Renamed(place));
    if (value.Has("name")) object->name = value["name"].Text();
    if (parent) object->transform_->parent_ = parent->transform_;
    const ContentValue here = value.Renamed(place, object.get());
    // First, as it means what came with the template, and not the children that follow.
    if (here.Has("set")) {
      here["set"].ForEach([&](const std::string& target, const ContentValue& part) {
        Override(*object, target, part);
      });
    }
    here.ForEach([&](const std::string& key, const ContentValue& part) {
      if (key == "name" || key == "template" || key == "in" || key == "set") return;
      if (key == "components") {
        part.ForEach([&](const std::string& type, const ContentValue& fields) {
          FillComponents(*object, type, fields);
        });
      } else if (key == "children") {
        BuildChildren(*object, part, place + "/");
      } else {
        SetPart(*object, key, part);
      }
    });
    return object;
  }

  void BuildChildren(SceneObject& object, const ContentValue& children, const std::string& around) {
    // All parents are looked up before the first child is built. So "in" finds what came with the
    // template, and a new sibling of the same name can't be taken for it, whatever the order in
    // the list.
    std::vector<SceneObject*> parents;
    for (std::size_t i = 0; i < children.Size(); ++i) {
      const ContentValue child = children.At(i);
      parents.push_back(child.Has("in") ? &Inner(object, child["in"].Text(), child["in"])
                                        : &object);
    }
    for (std::size_t i = 0; i < parents.size(); ++i) {
      parents[i]->transform_->children_.push_back(Build(children.At(i), around, i, parents[i]));
    }
  }

  static std::unique_ptr<SceneObject> Make(const ContentValue& value) {
    if (value.Has("template")) {
      Handle<::Template> found = Assets::Find<::Template>(value["template"].Text());
      if (!found)
        value["template"].Fail("there is no template \"" + value["template"].Text() + "\"");
      return SceneObject::Copy(found->Root());
    }
    // The class of the transform is fixed when the object is made, so "rect" has to be seen here,
    // before SetPart comes to that key.
    std::unique_ptr<Transform> transform =
        value.Has("rect") ? std::make_unique<RectTransform>() : std::make_unique<Transform>();
    return std::unique_ptr<SceneObject>(new SceneObject("", std::move(transform)));
  }

  static void SetPart(SceneObject& object, const std::string& key, const ContentValue& part) {
    if (key == "tag") {
      object.tag = part.Text();
    } else if (key == "layer") {
      object.layer = int(part.Whole(0, 31));
    } else if (key == "active") {
      // Written directly, since SetActive would work out the activity and tell the parent in the
      // middle of building.
      object.activeSelf_ = part.Flag();
    } else if (key == "position") {
      object.transform_->SetLocalPosition(Read<Vector3>(part));
    } else if (key == "rotation") {
      object.transform_->SetLocalRotation(Read<Quaternion>(part));
    } else if (key == "scale") {
      object.transform_->SetLocalScale(Read<Vector3>(part));
    } else if (key == "rect") {
      RectTransform* rect = object.transform_->AsRect();
      if (!rect) part.Fail("the template has no rectangle there");
      PlaceRect(*rect, part);
    } else {
      part.Fail("scene objects have no \"" + key + "\"");
    }
  }

  /// Fills in the components of that class that came with the template, and adds those that are
  /// missing. Several of one class stand in a list.
  void FillComponents(SceneObject& object, const std::string& type, const ContentValue& value) {
    const ClassInfo* info = ClassInfo::ByName(type);
    if (!info || !info->create) value.Fail("there is no component class of that name");
    std::vector<Component*> all;
    for (const auto& component : object.Components()) {
      // Compares the exact class, so a derived component is not filled by the name of its base.
      // With one Text from the template and a list of three, two are added; with a list of one, a
      // second Text that came along is left alone.
      if (typeid(*component) == info->type) all.push_back(component.get());
    }
    const std::size_t count = value.IsList() ? value.Size() : 1;
    while (all.size() < count) all.push_back(&object.Add(*info));
    for (std::size_t i = 0; i < count; ++i) {
      (value.IsList() ? value.At(i) : value)
          .ForEach([&](const std::string& name, const ContentValue& field) {
            fields_.push_back({all[i], name, field});
          });
    }
  }

  /// "inner:Text.size", "inner:Text" or "inner:active", of the object or what came with it.
  void Override(SceneObject& object, const std::string& target, const ContentValue& value) {
    const MemberName name(target);
    SceneObject& inner = name.object.empty() ? object : Inner(object, name.object, value);
    const ContentValue here = value.Seen(inner);
    if (name.component.empty()) {
      // The case of the first letter tells a class from a part of the object: "inner:Text" fills
      // components, "inner:active" goes to SetPart. The cast matters, as isupper is undefined for
      // negative char values.
      const bool isClass = std::isupper((unsigned char)name.member[0]);
      return isClass ? FillComponents(inner, name.member, here) : SetPart(inner, name.member, here);
    }
    const ClassInfo* info = ClassInfo::ByName(name.component);
    for (const auto& component : inner.Components()) {
      // Takes the first component of that class or of one derived from it, and unlike
      // FillComponents never adds one.
      if (info && ClassInfo::IsA(typeid(*component), info->type)) {
        fields_.push_back({component.get(), name.member, here});
        return;
      }
    }
    value.Fail("\"" + inner.Path() + "\" has no such component");
  }

  static SceneObject& Inner(SceneObject& object, const std::string& path,
                            const ContentValue& value) {
    SceneObject* found = content::FindBelow(object, path);
    if (!found) value.Fail("\"" + object.name + "\" has no \"" + path + "\" below it");
    return *found;
  }

  /// Whoever writes a file sees all its wrong fields at once.
  void Fill() {
    std::string mistakes;
    for (const Field& field : fields_) {
      try {
        // Caught field by field, so one mistake doesn't hide the next; other exceptions leave at
        // once. The throw after the loop keeps a half-filled tree from being returned.
        SetField(*field.component, field.name, field.value);
      } catch (const ContentError& error) {
        mistakes += (mistakes.empty() ? "" : "\n") + std::string(error.what());
      }
    }
    if (!mistakes.empty()) throw ContentError(mistakes);
  }

  static void SetField(Component& component, const std::string& name, const ContentValue& value) {
    // "enabled" comes before the published fields, and so does "show" while a handler is set;
    // without one, "show" is looked up like any other name.
    if (name == "enabled") return component.SetEnabled(value.Flag());
    if (name == "show" && show) return show(component, value);
    FoundMember found = ClassInfo::Find(typeid(component), name);
    if (!found || !found.member->field) value.Fail("there is no such field");
    found.member->field->load(found.Address(dynamic_cast<void*>(&component)), value);
  }

  ContentFile file_;
  std::vector<Field> fields_;
};

std::unique_ptr<Scene> SceneFile::LoadScene(std::string name, const ContentBytes& file) {
  return Builder(file).Scene(std::move(name));
}

std::unique_ptr<SceneObject> SceneFile::LoadTemplate(const ContentBytes& file) {
  return Builder(file).Template();
}
