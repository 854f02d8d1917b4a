#pragma once

#include <string>

/// Pages by the names of their scenes, for whoever starts the client to look at one.
namespace Pages {

bool IsPage(const std::string& scene);
/// As the game does it. Only some get parameters.
void Open(const std::string& scene);

}  // namespace Pages
