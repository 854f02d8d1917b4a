#include "ui/binding/SimpleBinder.h"

#include "enums/Strings.h"
#include "texts/StringTable.h"
#include "ui/binding/FormatValues.h"

MEMBERS(SimpleBinder, Source, Target, invertIfBool)
MEMBERS(SimpleStringFormatBinder, identifier, Arguments, Target)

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
  if (Target) Target.Set(FormatValues(StringTable::GetString(identifier), Arguments));
}
