/*
 * Compares two UTF-8 texts by ICU's English collation rules, or byte by byte where no collator
 * could be made.
 */
#include "engine/language/Collation.h"

#include <unicode/coll.h>

#include <memory>

int Collate(std::string_view a, std::string_view b) {
  // Made at the first call and kept for later ones, a failure included.
  static const std::unique_ptr<icu::Collator> collator = [] {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> made(
        icu::Collator::createInstance(icu::Locale::getEnglish(), status));
    return U_SUCCESS(status) ? std::move(made) : nullptr;
  }();
  if (!collator) return a.compare(b);  // the rules come with the library and may be missing
  UErrorCode status = U_ZERO_ERROR;
  return collator->compareUTF8({a.data(), int(a.size())}, {b.data(), int(b.size())}, status);
}
