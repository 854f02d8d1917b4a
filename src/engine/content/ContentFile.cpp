#include "engine/content/ContentFile.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <unordered_set>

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

/// Watches the reader for fields that stand twice in one { }: the last would win without a word.
class TwiceNamed {
 public:
  explicit TwiceNamed(std::string file) : file_(std::move(file)) {}

  void Note(Json::parse_event_t event, const Json& value) {
    using Event = Json::parse_event_t;
    if (event == Event::object_start) {
      open_.emplace_back();
    } else if (event == Event::object_end) {
      open_.pop_back();
    } else if (event == Event::key) {
      open_.back().field = value.get<std::string>();
      if (!open_.back().fields.insert(open_.back().field).second) Fail();
    } else if (event == Event::value && !open_.empty() && open_.back().field == "name") {
      if (value.is_string()) open_.back().name = value.get<std::string>();
    }
  }

 private:
  struct Record {
    std::unordered_set<std::string> fields;
    std::string field, name;
  };

  [[noreturn]] void Fail() const {
    std::string place;
    for (const Record& record : open_) {
      if (!record.name.empty()) place += (place.empty() ? "" : "/") + record.name;
    }
    throw ContentError(file_ + ": " + place + ": \"" + open_.back().field +
                       "\" stands twice in one { }");
  }

  const std::string file_;
  std::vector<Record> open_;
};

}  // namespace

ContentFile::ContentFile(const ContentBytes& file) : name(file.path.string()) {
  try {
    TwiceNamed twice(name);
    auto note = [&](int, Json::parse_event_t event, const Json& value) {
      return twice.Note(event, value), true;
    };
    json_ = std::make_unique<Json>(Json::parse(file.bytes, note, true, /*ignore_comments=*/true));
  } catch (const Json::parse_error& error) {
    std::string why = error.what();
    throw ContentError(name + ": " + why.substr(why.find("] ") + 2));
  }
  if (IsDeeper(*json_, kDeepest)) throw ContentError(name + ": the brackets are nested too deep");
}

ContentFile::~ContentFile() = default;
