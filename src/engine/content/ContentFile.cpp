#include "engine/content/ContentFile.h"

#include <algorithm>
#include <nlohmann/json.hpp>

using Json = ContentValue::Json;

namespace {

/// Those who read a value go down into it by recursion.
constexpr int kDeepest = 100;

bool IsDeeper(const Json& value, int levels) {
  if (levels == 0) return true;
  if (!value.is_structured()) return false;
  return std::any_of(value.begin(), value.end(),
                     [levels](const Json& inner) { return IsDeeper(inner, levels - 1); });
}

}  // namespace

ContentFile::ContentFile(const ContentBytes& file) : name(file.path.string()) {
  try {
    json_ =
        std::make_unique<Json>(Json::parse(file.bytes, nullptr, true, /*ignore_comments=*/true));
  } catch (const Json::parse_error& error) {
    std::string why = error.what();
    throw ContentError(name + ": " + why.substr(why.find("] ") + 2));
  }
  if (IsDeeper(*json_, kDeepest)) throw ContentError(name + ": the brackets are nested too deep");
}

ContentFile::~ContentFile() = default;
