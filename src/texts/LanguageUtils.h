#pragma once

#include "engine/language/NumberText.h"

/// Numbers as people of the interface's language write them.
namespace LanguageUtils {

/// "1,234.50"
std::string FormatNumber(Number value, int decimalPlaces = 0);
/// In thousands, millions or billions: "1.25M". Cut off after so many decimals, without zeros at
/// the end; rounded where there are to be none.
std::string FormatAbbreviated(double value, int decimalPlaces = 0);

}  // namespace LanguageUtils
