#pragma once

#include <string>

/// Which build this is, for servers, support and players.
namespace ApplicationUtils {

std::string Version();
std::string BuildCode();
/// "1.4.0 (120)"
std::string BuildVersionAndCode();

}  // namespace ApplicationUtils
