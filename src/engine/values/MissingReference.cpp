/*
 * Words and throws the error that Handle and Ref raise when used while empty.
 */
#include "engine/values/MissingReference.h"

#include "engine/values/TypeName.h"

MissingReference::MissingReference(const std::type_info& type)
    : std::runtime_error("There is no " + TypeName(type) + " here, or no longer") {}

void ThrowMissing(const std::type_info& type) { throw MissingReference(type); }
