#include "engine/content/ContentFile.h"

#include <fstream>
#include <nlohmann/json.hpp>

using Json = ContentValue::Json;

ContentFile::ContentFile(const std::filesystem::path& file) : name(file.string()) {
  std::ifstream in(file);
  if (!in) throw ContentError(name + ": can't be read");
  try {
    json_ = std::make_unique<Json>(Json::parse(in, nullptr, true, /*ignore_comments=*/true));
  } catch (const Json::parse_error& error) {
    std::string why = error.what();
    throw ContentError(name + ": " + why.substr(why.find("] ") + 2));
  }
}

ContentFile::~ContentFile() = default;
