#pragma once

#include <filesystem>

/// The project's `content/`. It is asked for, since a path in the sources' options would keep
/// checkouts from sharing what has been compiled.
std::filesystem::path ContentFolder();
