#pragma once

#include <string>

/// Empty for who is not known, or not yet: the server is asked for him.
std::string NameOfPlayer(const std::string& playerId);
