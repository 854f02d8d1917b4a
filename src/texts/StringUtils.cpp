/*
 * Counts the numbered places in a format text and builds formats made of such places.
 */
#include "texts/StringUtils.h"

#include <set>

#include "engine/language/Regex.h"

int StringUtils::GetStringArgsUniqueCount(std::string_view format) {
  // Doubled braces are skipped as escapes: "{{0}}" has no place, while "{{{0}" has one.
  static const Regex place(R"((?<!\{)(?>\{\{)*\{\d)");
  std::set<std::string_view> places;
  for (const Regex::Match& match : place.FindAll(format)) places.insert(match[0]);
  return int(places.size());
}

std::string StringUtils::BuildFormat(int number, std::string_view separator) {
  std::string format;
  for (int i = 0; i < number; ++i) {
    if (i > 0) format += separator;
    format += "{" + std::to_string(i) + "}";
  }
  return format;
}
