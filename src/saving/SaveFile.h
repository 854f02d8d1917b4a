#pragma once

#include <optional>
#include <string>

#include "saving/PropertyList.h"

/// The save file as text: the versions, the number of values and a check of what follows, each on a
/// line, then two lines for each value: its hash and itself.
namespace SaveFile {

std::string Write(const PropertyList::Properties& properties);

/// Nothing where the text is malformed or of another version. Values that don't fit the check are
/// taken as they stand: somebody may have changed them by hand.
std::optional<PropertyList::Properties> Read(std::string_view text);

}  // namespace SaveFile
