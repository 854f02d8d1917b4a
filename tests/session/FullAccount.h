#pragma once

#include <filesystem>

/// Writes a content folder for a local world whose player has been there for a year: prices and
/// rewards of eight kinds, large figures, long names, many of everything.
std::filesystem::path FullAccount();
