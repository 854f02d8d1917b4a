/*
 * Writes both names into error on a mismatch, and leaves error untouched otherwise.
 */
#include "assets/BundleContentValidator.h"

#include "engine/language/Format.h"

bool BundleContentValidator::ValidateName(std::string& error) const {
  if (ValidateName()) return true;
  error = Format("Current Name: {1}\nCorrect Name: {0}", GetCorrectName(), Name());
  return false;
}
