/*
 * Reads and writes bundles, single files that pack many content files behind an index. Pack writes
 * the head, the index line and the bytes; the constructor reads the first two back and turns the
 * sizes into positions, so that Read can fetch one part on demand from the stream that stays open.
 * One list owns the loaded bundles until Unload takes them out.
 */
#include "engine/content/Bundle.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/JsonValue.h"
#include "engine/values/Global.h"

namespace {

Global<std::vector<std::unique_ptr<Bundle>>> loaded;

constexpr std::string_view kMark = "bundle ";
constexpr std::size_t kHeadSize = kMark.size() + 32 + 1;  // with the end of the line

// None when the file is shorter than 40 bytes, or the mark or line end is not in place.
Hash128 ReadHead(std::istream& in) {
  std::string head(kHeadSize, 0);
  if (!in.read(head.data(), kHeadSize) || !head.starts_with(kMark) || head.back() != '\n')
    return {};
  return Hash128::Parse(std::string_view(head).substr(kMark.size(), 32));
}

std::string Head(Hash128 version) { return std::string(kMark) + version.ToText() + "\n"; }

Hash128 ChecksumOf(std::string_view bytes) {
  return Hash128::Parse(CRCUtils::GenerateHashFromData(bytes));
}

}  // namespace

Handle<Bundle> Bundle::Load(const std::filesystem::path& file) {
  // When the constructor throws, the list stays as it was.
  loaded.push_back(std::unique_ptr<Bundle>(new Bundle(file)));
  return loaded.back().get();
}

const std::vector<std::unique_ptr<Bundle>>& Bundle::Loaded() { return loaded; }

Bundle::Bundle(const std::filesystem::path& file) : file_(file), in_(file, std::ios::binary) {
  std::string index;
  if (!ReadHead(in_) || !std::getline(in_, index)) {
    throw ContentError(file.string() + ": not a bundle");
  }
  std::int64_t start = in_.tellg(), whole = std::int64_t(std::filesystem::file_size(file));
  const ContentFile parts({file, std::move(index)});
  const ContentValue list = parts.Value();
  for (std::size_t i = 0; i < list.Size(); ++i) {
    const ContentValue part = list.At(i);
    // A size may be at most what is left of the file. With 100 bytes in all and parts from 60 on,
    // sizes 25 and 15 give the starts 60 and 85 and end at 100.
    std::int64_t size = part.At(1).Whole(0, whole - start);
    // Of a path that is listed twice, the later entry counts.
    parts_[part.At(0).Text()] = {start, size, std::uint32_t(part.At(2).Whole(0, UINT32_MAX))};
    start += size;
  }
  if (start != whole) throw ContentError(file.string() + ": has another size than it says");
}

// Destroys this bundle, so nothing may use it afterwards. Its assets are forgotten first, as they
// are recognised by its address.
void Bundle::Unload(Assets assets) {
  ::Assets::Forget(*this, assets == Assets::Go);
  std::erase_if(loaded, [this](const auto& bundle) { return bundle.get() == this; });
}

std::string Bundle::Read(const std::string& path) const {
  // Throws std::out_of_range for a path that Holds denies.
  const Part& part = parts_.at(path);
  std::string bytes(std::size_t(part.size), 0);
  // A failed read leaves the stream in an error state, in which seekg would not move it.
  in_.clear();
  in_.seekg(part.start);
  if (!in_.read(bytes.data(), part.size) || CRCUtils::GenerateFromBytes(bytes) != part.checksum) {
    std::error_code ignored;
    std::filesystem::remove(file_, ignored);
    throw ContentError(path + " is damaged in " + file_.string());
  }
  return bytes;
}

Hash128 Bundle::VersionOf(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  return ReadHead(in);
}

bool Bundle::IsIntact(std::string_view bytes, Hash128 version) {
  // The matching head also ensures that there are enough bytes for substr.
  return version && bytes.starts_with(Head(version)) &&
         ChecksumOf(bytes.substr(kHeadSize)) == version;
}

Bundle::Packed Bundle::Pack(const std::map<std::string, std::string>& files) {
  JsonValue::List index;
  std::string bytes;
  // The map's order fixes that of index and bytes alike, so the same files give the same version,
  // and the constructor can add up sizes to find the starts.
  for (const auto& [path, content] : files) {
    index.push_back(JsonValue::List{path, std::int64_t(content.size()),
                                    std::int64_t(CRCUtils::GenerateFromBytes(content))});
    bytes += content;
  }
  // The index must stay on one line, as the constructor reads it with getline.
  bytes = JsonValue(std::move(index)).Write() + "\n" + bytes;
  Hash128 version = ChecksumOf(bytes);
  return {Head(version) + bytes, version};
}
