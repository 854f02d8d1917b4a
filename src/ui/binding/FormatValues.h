#pragma once

#include <string>
#include <vector>

#include "ui/binding/BinderNode.h"

/// Fills in a format text with the values of inputs. Numbers and flags go by the text's patterns,
/// "{0:N0}"; everything else as its own text, and nothing for an input that is not set.
std::string FormatValues(std::string_view format, const std::vector<BindReference>& inputs);
