/*
 * Writes numbers for display, in full or shortened to thousands, millions or billions with a unit
 * text from the string table.
 */
#include "texts/LanguageUtils.h"

#include "engine/language/Format.h"
#include "texts/OptionallyLocalisedString.h"

std::string LanguageUtils::FormatNumber(Number value, int decimalPlaces) {
  return ToText(value, Format("N{0}", decimalPlaces));
}

std::string LanguageUtils::FormatAbbreviated(double value, int decimalPlaces) {
  // Values below 1000 are shown in thousands too: 250 with two decimals becomes 0.25.
  double unit = value < 1e6 ? 1e3 : value < 1e9 ? 1e6 : 1e9;
  Strings format = value < 1e6   ? Strings::CULTURE_NUMBER_THOUSANDS
                   : value < 1e9 ? Strings::CULTURE_NUMBER_MILLIONS
                                 : Strings::CULTURE_NUMBER_BILLIONS;
  double shown = value / unit;
  if (decimalPlaces > 0) {
    double scale = std::pow(10.0, decimalPlaces);
    double digits = std::floor(value * scale / unit);
    shown = digits / scale;
    // 1,500,000 with two decimals gives digits 150, then 15 with one decimal left: "1.5".
    for (; decimalPlaces > 0 && std::fmod(digits, 10) == 0; --decimalPlaces) digits /= 10;
  }
  return OptionallyLocalisedString(format, {FormatNumber(shown, decimalPlaces)}).ToString();
}
