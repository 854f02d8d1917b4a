/*
 * Fills the text widget on the same object from the string table and does so again when the
 * component is enabled, a property changes or the table is replaced. Compose fetches the text,
 * checks its places against the sources and puts their values in.
 */
#include "texts/LocalisedUIString.h"

#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "texts/OptionallyLocalisedString.h"
#include "texts/StringTable.h"
#include "texts/StringUtils.h"

MEMBERS(LocalisedUIString, identifier, sourceArguments, UpdateString)

void LocalisedUIString::OnEnable() {
  UpdateString();
  Listen(StringTable::StringsTableHandlers, &LocalisedUIString::UpdateString);
}

void LocalisedUIString::OnChanged(const void*) { UpdateString(); }

void LocalisedUIString::UpdateString() {
  if (Handle<Text> target = Object().Get<Text>()) target->text = Compose();
}

std::string LocalisedUIString::Compose() const {
  std::string text = StringTable::GetString(*identifier);
  int places = StringUtils::GetStringArgsUniqueCount(text);
  // Repeated places count once: "{0} of {0}" needs one argument. On a mismatch the text is shown
  // with its places unfilled.
  if (places != int(sourceArguments.size())) {
    VNOutput::LogError(Format(
        "The LocalisedUIString '{0}' on SceneObject '{1}' expects [{2}] arguments, but only [{3}] "
        "has been entered",
        *identifier, Object().Path(), places, sourceArguments.size()));
    return text;
  }
  if (places == 0) return text;
  OptionallyLocalisedString::Parameters values;
  // Sources are read only now, so a later change in one stays unseen until UpdateString runs
  // again.
  for (const MemberReference& source : sourceArguments) values.emplace_back(source.GetText());
  return OptionallyLocalisedString(std::move(text), std::move(values)).ToString();
}
