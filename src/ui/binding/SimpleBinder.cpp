/*
 * Connects values with widgets. While a scene loads, Show turns each entry into a SimpleBinder on
 * the component's object and checks that the target takes the source; each refresh then copies the
 * value. The format binder fills a game text with its arguments instead.
 */
#include "ui/binding/SimpleBinder.h"

#include "engine/objects/SceneFile.h"
#include "enums/Strings.h"
#include "texts/StringTable.h"
#include "ui/binding/FormatValues.h"

MEMBERS(SimpleBinder, Source, Target, invertIfBool)
MEMBERS(SimpleStringFormatBinder, identifier, Arguments, Target)

namespace {

/// The binder of that widget, which a template may have brought along.
SimpleBinder& BinderOf(SceneObject& object, const MemberReference& target) {
  // Reusing the binder with the same target lets a new entry replace its source; a second binder
  // would write into the same widget.
  for (const auto& component : object.Components()) {
    auto* binder = dynamic_cast<SimpleBinder*>(component.get());
    if (binder && binder->Target == target) return *binder;
  }
  SimpleBinder& added = object.Add<SimpleBinder>();
  added.Target = target;
  return added;
}

void Show(Component& component, const ContentValue& show) {
  show.ForEach([&](const std::string& target, const ContentValue& value) {
    const bool inverts = value.Text().starts_with('!');
    // The flag counts as 1 or 0 characters to skip: "!Flags.Open" becomes "Flags.Open", while
    // "Labels.Name" stays whole.
    const std::string source = value.Text().substr(inverts);
    SimpleBinder& binder = BinderOf(component.Object(), MemberReference::Load(value, target));
    binder.invertIfBool = inverts;
    try {
      // A colon means that the source names its object; without one it is a member of this
      // component.
      const bool isElsewhere = source.find(':') != source.npos;
      binder.Source = isElsewhere ? MemberReference::Load(value, source)
                                  : MemberReference::Of(component, source);
      binder.Target.CheckTakes(binder.Source);
    } catch (const std::invalid_argument& error) {
      value.Fail(error.what());
    }
  });
}
[[maybe_unused]] const bool kScenesShow = (SceneFile::show = &Show, true);

}  // namespace

void SimpleBinder::OnCreate() {
  if (Source && Target) Target.CheckTakes(Source);
}

void SimpleBinder::Refresh() {
  if (!Source || !Target) return;
  if (invertIfBool && Source.Reads()->type == typeid(bool)) {
    Target.Set(!Read<bool>(Source));
  } else {
    Target.SetFrom(Source);
  }
}

SimpleStringFormatBinder::SimpleStringFormatBinder() : identifier(Strings::NONE) {}

void SimpleStringFormatBinder::Refresh() {
  // The text is looked up at each refresh, so another refresh is enough after the string table has
  // changed.
  if (Target) Target.Set(FormatValues(StringTable::GetString(identifier), Arguments));
}
