#pragma once

#include <string>

class InputField;

/// The email address that the player has typed, without the spaces around it: phone keyboards add
/// one behind each word.
std::string TypedEmail(const InputField& field);
