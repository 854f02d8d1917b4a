#pragma once

#include <memory>

#include "engine/content/ContentBytes.h"
#include "engine/content/ContentValue.h"

/// A text file of the content, kept as long as its values are in use. Comments are allowed in it.
class ContentFile {
 public:
  /// Throws a ContentError that names the file and the place of the mistake.
  explicit ContentFile(const ContentBytes& file);
  ~ContentFile();

  ContentValue Value() const { return ContentValue(*json_, name); }

  const std::string name;

 private:
  std::unique_ptr<const JsonValue> json_;
};
