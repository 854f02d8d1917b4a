#include "engine/content/ContentFile.h"

#include <nlohmann/json.hpp>

using Json = ContentValue::Json;

ContentFile::ContentFile(const ContentBytes& file) : name(file.path.string()) {
  try {
    json_ =
        std::make_unique<Json>(Json::parse(file.bytes, nullptr, true, /*ignore_comments=*/true));
  } catch (const Json::parse_error& error) {
    std::string why = error.what();
    throw ContentError(name + ": " + why.substr(why.find("] ") + 2));
  }
}

ContentFile::~ContentFile() = default;
