#pragma once

// Asio picks its allocator by whether a standard header came before it: here one always does.
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
