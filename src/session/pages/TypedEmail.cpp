/*
 * A field with nothing but spaces gives an empty string.
 */
#include "session/pages/TypedEmail.h"

#include "engine/language/Trim.h"
#include "engine/widgets/InputField.h"

std::string TypedEmail(const InputField& field) { return std::string(Trim(*field.text)); }
