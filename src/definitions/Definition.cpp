/*
 * Turns a label kind into text, with the error text for a missing label.
 */
#include "definitions/Definition.h"

#include "enums/Strings.h"
#include "texts/StringTable.h"

std::string definitions::GetString(const LabelMap& labels, LabelTypes label) {
  const Strings* id = labels.Find(label);
  return StringTable::GetString(id ? *id : Strings::MENU_ERROR);
}
