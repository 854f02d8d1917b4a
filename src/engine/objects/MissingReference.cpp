/*
 * Builds and throws the error for an absent object, naming the wanted type in its text.
 */
#include "engine/objects/MissingReference.h"

#include "engine/language/TypeName.h"

MissingReference::MissingReference(const std::type_info& type)
    : std::runtime_error("There is no " + TypeName(type) + " here, or no longer") {}

void ThrowMissing(const std::type_info& type) { throw MissingReference(type); }
