/*
 * Converts the list of values to the text of the save file and back. Both directions build the
 * entries with AddEntry and take the check from that result, so a file whose line ends were
 * changed still fits its check.
 */
#include "saving/SaveFile.h"

#include "engine/language/CRCUtils.h"
#include "engine/platform/Log.h"

namespace {

constexpr int kSaveVersion = 2;
constexpr int kClientVersion = 0;
constexpr std::string_view kByteOrderMark = "\uFEFF";

/// Hands out the lines of a text one by one, whatever ends them.
class Lines {
 public:
  explicit Lines(std::string_view text) : rest_(text) {}

  // An empty line comes back as an empty view, and nothing means the end: "a\r\n\nb" gives "a", ""
  // and "b". The pair "\r\n" counts as one end.
  std::optional<std::string_view> Next() {
    if (rest_.empty()) return {};
    std::size_t end = std::min(rest_.find_first_of("\r\n"), rest_.size());
    std::string_view line = rest_.substr(0, end);
    rest_.remove_prefix(end);
    rest_.remove_prefix(rest_.starts_with("\r\n") ? 2 : std::min<std::size_t>(rest_.size(), 1));
    return line;
  }
  template <class N>
  std::optional<N> NextNumber() {
    auto line = Next();
    return line ? Parse<N>(*line) : std::nullopt;
  }

 private:
  std::string_view rest_;
};

void AddEntry(std::string& content, std::string_view key, std::string_view value) {
  content.append(key).append("\n").append(value).append("\n");
}

std::uint32_t CheckOf(std::string_view content) {
  return CRCUtils::Generate(content, CRCUtils::Case::AsIs);
}

}  // namespace

std::string SaveFile::Write(const PropertyList::Properties& properties) {
  std::string content;
  for (auto& [key, value] : properties) AddEntry(content, ToText(key), value);
  return Format("{0}\n{1}\n{2}\n{3}\n{4}", kSaveVersion, kClientVersion, properties.size(),
                CheckOf(content), content);
}

std::optional<PropertyList::Properties> SaveFile::Read(std::string_view text) {
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
  Lines lines(text);
  // A line that is missing or no number also differs from the version and is refused here.
  if (lines.NextNumber<int>() != kSaveVersion) return {};
  if (lines.NextNumber<int>() != kClientVersion) return {};
  auto count = lines.NextNumber<int>();
  auto check = lines.NextNumber<unsigned>();
  // A count of 0 is valid and gives an empty list, which callers can tell from nothing.
  if (!count || *count < 0 || !check) return {};

  PropertyList::Properties properties;
  std::string content;
  for (int i = 0; i < *count; ++i) {
    auto key = lines.Next(), value = lines.Next();
    auto hash = key ? Parse<unsigned>(*key) : std::nullopt;
    if (!hash || !value) return {};
    AddEntry(content, *key, *value);
    // An entry with hash 0 is dropped, but it has already gone into the content for the check.
    if (*hash != 0) properties[*hash] = *value;
  }
  if (CheckOf(content) != *check) {
    Log::Warning(Format("Save file CRC changed from {0} to {1}", *check, CheckOf(content)));
  }
  return properties;
}
