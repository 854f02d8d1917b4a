#pragma once

#include <string>
#include <string_view>

namespace StringUtils {

/// How many different places for parameters a format text has.
int GetStringArgsUniqueCount(std::string_view format);

/// So many places for parameters, "{0}, {1}, {2}".
std::string BuildFormat(int number, std::string_view separator);

}  // namespace StringUtils
