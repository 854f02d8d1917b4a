/*
 * Looks up an enumeration's published names and turns text into values for the templates in the
 * header. FindValue works on 64-bit numbers; TryParse then checks that the result fits the
 * enumeration's type.
 */
#include "core/EnumUtils.h"

#include <stdexcept>

#include "engine/language/NumberText.h"
#include "engine/language/Trim.h"
#include "engine/values/TypeName.h"

const EnumInfo& EnumUtils::InfoOf(const std::type_info& type) {
  const EnumInfo* info = EnumInfo::Of(type);
  if (!info) throw std::logic_error(TypeName(type) + " has published no member names");
  return *info;
}

std::optional<std::int64_t> EnumUtils::FindValue(const EnumInfo& info, std::string_view text) {
  text = Trim(text);
  if (const EnumInfo::Member* member = info.Find(text)) return member->value;
  // Without a comma, what is no member name can only be a number.
  if (text.find(',') == text.npos) return ::Parse<long>(text);

  std::int64_t value = 0;
  // Members are joined bit by bit: names for 1 and 2 give 3. One unknown part voids the whole
  // text. The <= lets a trailing comma yield an empty last part, which is looked up too.
  for (std::size_t start = 0; start <= text.size();) {
    std::size_t end = std::min(text.find(',', start), text.size());
    const EnumInfo::Member* member = info.Find(Trim(text.substr(start, end - start)));
    if (!member) return {};
    value |= member->value;
    start = end + 1;
  }
  return value;
}

void EnumUtils::ThrowNoMember(const EnumInfo& info, std::string_view text) {
  throw std::invalid_argument(std::string(info.name) + " has no member \"" + std::string(text) +
                              '"');
}
