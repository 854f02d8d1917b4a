#pragma once

#include <string>
#include <typeinfo>

/// The name of a class as it stands in the source, for messages and logs.
std::string TypeName(const std::type_info& type);
