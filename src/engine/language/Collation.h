#pragma once

#include <string_view>

/// Less than, equal to or greater than 0, as people expect names to be ordered: letters before
/// their case and accents, in every script. StableSort(names, Collate) sorts by it.
int Collate(std::string_view a, std::string_view b);
